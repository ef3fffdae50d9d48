/*
 * Presents check-ins as a kind of record in a house's lists: a page is fetched, each entry is
 * turned into texts and a tag, and a tap opens its detail.
 */
import { stateLook } from '@/core/codes'
import { formatDay, formatPeriod } from '@/core/date'
import { Confirmation } from '@/areas/tenantContracts/codes'
import type { RecordKind } from '@/areas/houses/components/recordList'
import { listCheckIns, type CheckInEntry } from '../api'
import { checkInStates, CheckInStatus } from '../codes'
import { lesseeText, openCheckIn } from '../flows/stays'
import { contactOf, isOfContract } from '../rules/record'

/**
 * A contract's stay never counts here, nor does one with a non-zero `quiteSignFlag`; a missing
 * flag passes like 0.
 */
const awaitsCheckOut = (stay: CheckInEntry) =>
  stay.status === CheckInStatus.checkedOut &&
  !isOfContract(stay) &&
  stay.quiteIsSyncTenant === Confirmation.awaited &&
  !stay.quiteSignFlag

export const checkIns: RecordKind<CheckInEntry> = {
  fetch: listCheckIns,
  // A gender is left out where a manager acts for an enterprise. Without a named contract its line
  // gets no text.
  describe: stay => ({
    roomName: stay.roomName,
    gender: stay.managerName ? undefined : stay.gender,
    ...contactOf(stay),
    auditStatus: stay.auditStatus,
    phoneMark: 'mk_house_chec_in_ckrzrdh',
    tag: stateLook(checkInStates, stay.status, awaitsCheckOut(stay) ? `${stay.statusName} 待确认` : stay.statusName),
    lines: [
      ['入住日期：', formatDay(stay.beginTime)],
      ['实际离房日期：', formatDay(stay.actualEndTime)],
      [
        '关联合同：',
        stay.renterContract?.name &&
          `${lesseeText(stay.renterContract)}（${formatPeriod(stay.renterContract.beginTime, stay.renterContract.endTime)}）`,
      ],
    ],
  }),
  open: stay => void openCheckIn(stay),
  emptyText: '暂无入住信息',
}
