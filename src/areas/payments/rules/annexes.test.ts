/*
 * Checks which lists of a request come from the files before and after an edit.
 */
import { expect, test } from 'vitest'
import { annexChanges } from './annexes'

const file = (id: string, subBizType: number) => ({ id, origin: id, subBizType })

test('names the files that left a slot, and leaves those alone that never had one', () => {
  // Type 2 has no slot, so `voucher` ends up in neither list.
  const before = [file('slip', 6), file('more', 4), file('voucher', 2)]
  expect(annexChanges([file('more', 4), file('info', 5), file('voucher', 2)], before)).toEqual({
    annexList: [
      { id: 'info', subBizType: 5, bizType: 4 },
      { id: 'more', subBizType: 4, bizType: 4 },
    ],
    rmAnnexIdList: ['slip'],
  })
})
