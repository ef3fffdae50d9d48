/*
 * Checks how one template's places are read, matched to stored seal values and filled in; the
 * expected results depend on the marker order in `html`.
 */
import { expect, it } from 'vitest'
import { fillPlaces, personalSealOf, readPlaces } from './places'

const html = '@@{用途}@@ @@{}@@ @@{用途}@@ @@{}@@ § @@@手机号@@@ @@@姓名@@@ @@@身份证号@@@'
const seal = ['林小满', '13711112222', '110101199003074477']

it('shares a value between places of one label, and keeps unnamed ones apart', () => {
  expect(readPlaces(html).texts).toEqual([
    { label: '用途', positions: [0, 2] },
    { label: '自定义内容2', positions: [1] },
    { label: '自定义内容4', positions: [3] },
  ])
})

it('finds a seal’s values whether they were kept in its own order or the template’s', () => {
  const { personalOrder } = readPlaces(html)
  // `personalOrder` is [1, 0, 2] here. A phone number standing first fails as a name, so each
  // value is looked up through that order.
  expect(personalSealOf([seal[1]!, seal[0]!, seal[2]!], personalOrder)).toEqual(seal)
  expect(personalSealOf(seal, personalOrder)).toEqual(seal)
})

it('shows what was typed as text, never as markup or as a further marker', () => {
  // `$&` stays literal because the replacement comes from a function.
  expect(fillPlaces(html, ['<i>§$&'], seal).replace(/<\/?span.*?>/g, '')).toBe(
    `&#60;i&#62;§$&#38; 自定义内容2 用途 自定义内容4 自定义盖章(个人) ${seal[1]} ${seal[0]} ${seal[2]}`,
  )
})
