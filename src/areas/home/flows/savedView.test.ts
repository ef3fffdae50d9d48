/*
 * Checks that `readView` takes conditions as an object or as JSON text, and falls back to an empty
 * `deptId` without them.
 */
import { expect, it } from 'vitest'
import { connectEndpoints } from '@/core/endpoint'
import { readView } from './savedView'

it.each([
  [{ deptId: 'd1', deptName: '城西门店' }, 'd1'],
  ['{"deptId":"d1"}', 'd1'],
  [{}, ''],
  [undefined, ''],
])('finds the department of a view that tells its conditions as %j', async (conditionsData, expected) => {
  connectEndpoints(async () => ({ code: 200, data: { id: 'v', conditionsData } }))
  expect((await readView())!.conditions.deptId).toBe(expected)
})
