/*
 * Checks which template `settleMedium` picks when the present one is 'c' and the department's
 * usual one, if set, is 'b'.
 */
import { expect, it } from 'vitest'
import type { Template } from '../api'
import { Medium, settleMedium } from './medium'

const templates = ['a', 'b', 'c'].map(id => ({ id, name: id })) as Template[]
/**
 * An empty `usual` empties the template list too, as in a department that has set nothing.
 */
const settings = (usual: number[]) => ({
  contractMedium_01: { checked: 1 },
  contractMedium_02: { checked: 1, templateList: usual.length ? templates : [], templateDefaultList: usual },
})

// In [1, 1, 0] the last 1 is at index 1, hence 'b'.
it.each([
  ['a new contract', undefined, [1, 1, 0], 'b'],
  ['a renewal', 'medium', [1, 1, 0], 'b'],
  ['a renewal, where none is the usual,', 'medium', [], 'c'],
  ['a contract that is made anew', 'all', [1, 1, 0], 'c'],
] as const)('begins %s with the right template', (_case, keeps, usual, templateId) => {
  const present = { contractMedium: Medium.electronic, templateId: 'c' }
  expect(settleMedium(present, settings([...usual]), templates, keeps).templateId).toBe(templateId)
})
