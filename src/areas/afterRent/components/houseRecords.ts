/*
 * Describes how a house's records of applications and move-in bookings are fetched, worded and
 * opened. `application` turns the few things in which the kinds differ into a full `RecordKind`,
 * and `applications` holds the results by list number. Bookings have a description of their own,
 * because they show other lines and are asked for differently.
 */
import { open } from '@/core/navigation'
import { stateLook } from '@/core/codes'
import { formatDay, formatMoment } from '@/core/date'
import type { RecordKind, RecordText } from '@/areas/houses/components/recordList'
import { applyEndpoints, type AfterRentApply } from '../api/applications'
import { applyStates } from '../codes'
import { arrivalText } from '../rules/operations'

interface ApplicationLook {
  fetch: RecordKind<AfterRentApply>['fetch']
  line: (apply: AfterRentApply) => RecordText['lines'][number]
  /**
   * The template stands for three paths, such as `pages/contractSubcontract/cancelroom/detail`, so
   * a mistyped route fails to compile.
   */
  route: `pages/contractSubcontract/${'change' | 'cancel' | 'extend'}room/detail` | 'pages/workorder/subletApply/detail'
  emptyText: string
  /** States that are of no interest here. */
  silent?: readonly number[]
}

/**
 * Without `silent` the list is empty and every state gets its tag.
 */
const application = ({ fetch, line, route, emptyText, silent = [] }: ApplicationLook): RecordKind<AfterRentApply> => ({
  fetch,
  // A silent state leaves the tag undefined but keeps the record in the list: with `[4, 5]`,
  // status 4 shows no tag, while 2 is looked up in `applyStates`.
  describe: apply => ({
    roomName: apply.roomName,
    name: apply.name,
    phone: apply.phone,
    tag: silent.includes(apply.status) ? undefined : stateLook(applyStates, apply.status, apply.statusName),
    lines: [line(apply), ['提交时间：', formatMoment(apply.createTime, { dashes: true })]],
  }),
  open: ({ id }) => void open(route, { id }),
  emptyText,
})

/** What tenants apply for, by the number of its list. */
export const applications: Record<number, RecordKind<AfterRentApply>> = {
  1: application({
    fetch: applyEndpoints.change.list,
    // `targetFullAddress` comes first; when it is empty, `fullAddress` is shown, as `wishOf` does
    // for a change.
    line: apply => ['目标地址：', apply.targetFullAddress || apply.fullAddress],
    route: 'pages/contractSubcontract/changeroom/detail',
    emptyText: '无换房信息',
  }),
  2: application({
    fetch: applyEndpoints.quit.list,
    line: apply => ['预计离房日期：', formatDay(apply.quitTime, { dashes: true })],
    route: 'pages/contractSubcontract/cancelroom/detail',
    emptyText: '无退房信息',
  }),
  3: application({
    fetch: applyEndpoints.extend.list,
    line: apply => ['续签时长：', apply.renewalPeriod],
    route: 'pages/contractSubcontract/extendroom/detail',
    emptyText: '无续租信息',
    silent: [4, 5],
  }),
  4: application({
    fetch: applyEndpoints.sublet.list,
    line: apply => ['转租交接日：', formatDay(apply.subletTime, { dashes: true })],
    route: 'pages/workorder/subletApply/detail',
    emptyText: '无转租信息',
    silent: [4, 5],
  }),
}

/**
 * Name and phone are filled by the endpoint's `readArrival`, which copies them from `applyName`
 * and `applyPhone`.
 */
export const appointments: RecordKind<AfterRentApply> = {
  // Bookings are asked for by one id only: the room's if there is one, else the parent's, sent as
  // `houseId`. `housePid` itself is taken out of the query, and paging passes through unchanged.
  fetch: ({ houseId, housePid, ...page }) => applyEndpoints.checkIn.list({ ...page, houseId: houseId || housePid }),
  describe: apply => ({
    gender: apply.gender,
    name: apply.name,
    phone: apply.phone,
    phoneMark: 'mk_room_check_in_apply_cksqrdh',
    tag: stateLook(applyStates, apply.status),
    lines: [
      ['预计入住时间：', arrivalText(apply)],
      ['房源：', apply.fullAddress],
    ],
  }),
  open: ({ id }) => void open('pages/workorder/checkInApply/detail', { id }),
  emptyText: '无预约入住信息',
}
