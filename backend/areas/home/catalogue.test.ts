// @vitest-environment node
import { expect, it } from 'vitest'
import { catalogue } from '../../../src/areas/home/catalogue'
import { roles } from '../accounts/roles'

// An entry counts as closed as soon as one of its marks is missing, so a failure lists the very
// entries concerned.
it('gives the administrator a right for every application of the app', () => {
  const { marks } = roles.administrator
  const closed = catalogue.flatMap(({ entries }) => entries.filter(entry => entry.marks.some(mark => !marks.has(mark))))
  expect(closed).toEqual([])
})
