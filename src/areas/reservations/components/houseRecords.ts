/*
 * Tells the record list of a house how to handle reservations: `fetch` loads those of one house,
 * `describe` turns an entry into what its card shows, and `open` leads to the detail by the
 * entry's id. Nothing here keeps state.
 */
import { jumpTo } from '@/core/navigation'
import { stateLook } from '@/core/codes'
import { formatDay } from '@/core/date'
import { formatMoney } from '@/core/money'
import { Sex } from '@/areas/people/codes'
import { onePage, type RecordKind } from '@/areas/houses/components/recordList'
import { houseBookList, type BookEntry } from '../api'
import { bookStates } from '../codes'

export const reservations: RecordKind<BookEntry> = {
  fetch: ({ houseId, housePid }) => onePage(houseBookList({ houseId, housePid })),
  // A missing gender and a 0 both become `Sex.female`, as `||` replaces either.
  describe: ({ roomName, gender, name, phone, auditStatus, bookStatus, bookStatusName, signDate, money: deposit }) => ({
    roomName,
    gender: gender || Sex.female,
    name,
    phone,
    auditStatus,
    phoneMark: 'mk_contract_reserve_zkdh',
    tag: stateLook(bookStates, bookStatus, bookStatusName),
    lines: [
      [
        '预计入住日期：',
        formatDay(signDate, { dashes: true }),
        formatMoney(deposit, { plain: true, symbol: true, unit: true }),
      ],
    ],
  }),
  open: ({ id }) => jumpTo('pages/reserve/detail', { id }),
  emptyText: '无预定信息',
}
