import { open } from '@/core/navigation'
import { stateLook } from '@/core/codes'
import { formatDay, formatMoment, formatPeriod, timeTodate } from '@/core/date'
import { Confirmation } from '@/areas/tenantContracts/codes'
import type { RecordKind } from '@/areas/houses/components/recordList'
import { checkInApplyList, listCheckIns, type CheckInApply, type CheckInEntry } from '../api'
import { appointmentStates, checkInStates, CheckInStatus } from '../codes'
import { openCheckIn } from '../flows/stays'
import { isOfContract } from '../rules/record'

const awaitsCheckOut = (stay: CheckInEntry) =>
  stay.status === CheckInStatus.checkedOut &&
  !isOfContract(stay) &&
  stay.quiteIsSyncTenant === Confirmation.awaited &&
  !stay.quiteSignFlag

export const checkIns: RecordKind<CheckInEntry> = {
  fetch: listCheckIns,
  describe: stay => ({
    roomName: stay.roomName,
    gender: stay.gender,
    name: stay.name,
    phone: stay.phone,
    auditStatus: stay.auditStatus,
    phoneMark: 'mk_house_chec_in_ckrzrdh',
    tag: stateLook(checkInStates, stay.status, awaitsCheckOut(stay) ? `${stay.statusName} 待确认` : stay.statusName),
    lines: [
      ['入住日期：', formatDay(stay.beginTime)],
      ['实际离房日期：', formatDay(stay.actualEndTime)],
      [
        '关联合同：',
        stay.renterContract &&
          `${stay.renterContract.name}/${stay.renterContract.phone}（${formatPeriod(stay.renterContract.beginTime, stay.renterContract.endTime)}）`,
      ],
    ],
  }),
  open: stay => void openCheckIn(stay),
  emptyText: '暂无入住信息',
}

export const appointments: RecordKind<CheckInApply> = {
  fetch: ({ houseId, housePid, ...page }) => checkInApplyList({ ...page, houseId: houseId || housePid }),
  describe: apply => ({
    gender: apply.gender,
    name: apply.applyName,
    phone: apply.applyPhone,
    phoneMark: 'mk_room_check_in_apply_cksqrdh',
    tag: stateLook(appointmentStates, apply.status),
    lines: [
      ['预计入住时间：', `${formatMoment(apply.beginTime)}-${timeTodate('H:i', apply.endTime)}`],
      ['房源：', apply.fullAddress],
    ],
  }),
  open: ({ id }) => void open('pages/workorder/checkInApply/detail', { id }),
  emptyText: '无预约入住信息',
}
