// A figure that leads to a list is what that list answers when it is opened by the figure's link.
import { applyEndpoints } from '@/areas/afterRent/api/applications'
import { openingArrivals } from '@/areas/afterRent/rules/list'
import { listCcMeInstance, listMySubmitInstance, listMyTask } from '@/areas/approvals/api'
import { ApprovalList } from '@/areas/approvals/codes'
import { openingCriteria as openingApprovals } from '@/areas/approvals/rules/lists'
import { billBizStatNew, billDetailBizStat, billList, type DeskCriteria } from '@/areas/bills/api/desk'
import { billFlowStat } from '@/areas/bills/api/flows'
import { deskQuery, openingFlowCriteria, openingOf } from '@/areas/bills/rules/desk'
import { listCheckIns } from '@/areas/checkIns/api'
import { openingCriteria as openingStays } from '@/areas/checkIns/rules/list'
import { clueApi, enquiryApi } from '@/areas/clues/api'
import { leadPresets } from '@/areas/clues/rules/list'
import { decentralizedStatusStat } from '@/areas/houses/api/houses'
import { centralizedStatusStat } from '@/areas/houses/api/projects'
import { HouseType } from '@/areas/houses/codes'
import { openingCriteria as openingHouses } from '@/areas/houses/rules/openingFilters'
import { listDoorLocks } from '@/areas/locks/api/locks'
import { getMeterListStat } from '@/areas/meters/api/lists'
import { pageOwnerContracts } from '@/areas/ownerContracts/api/list'
import { openingOwnerCriteria } from '@/areas/ownerContracts/rules/list'
import { listReservations } from '@/areas/reservations/api'
import { openingCriteria as openingBooks } from '@/areas/reservations/rules/list'
import { pageRenterContract } from '@/areas/tenantContracts/api/list'
import { openingCriteria as openingContracts, stateChoices, toListQuery } from '@/areas/tenantContracts/rules/list'
import { orderApi } from '@/areas/workOrders/api/orders'
import type { OrderKind } from '@/areas/workOrders/codes'
import { formatDate } from '@/core/date'
import type { Endpoint } from '@/core/endpoint'
import type { Place, Route } from '@/core/navigation'
import type { Context } from '../../context'
import { feeSubjectGroups } from '../../core/dictionaries'
import { applicationHandlers } from '../afterRent/handling'
import { listHandlers as approvalListHandlers } from '../approvals/lists'
import { deskHandlers } from '../bills/desk'
import { flowListHandlers } from '../bills/flowLists'
import { checkInListHandlers } from '../checkIns/lists'
import { clueHandlers } from '../clues/clues'
import { enquiryHandlers } from '../clues/enquiries'
import { boardHandlers } from '../houses/boards'
import { projectBoardHandlers } from '../houses/projectBoard'
import { lockListHandlers } from '../locks/lists'
import { meterSearchHandlers } from '../meters/search'
import { ownerSearchHandlers } from '../ownerContracts/search'
import { reservationListHandlers } from '../reservations/lists'
import { contractSearchHandlers } from '../tenantContracts/search'
import { orderListHandlers } from '../workOrders/lists'

const answers = [
  ...[applicationHandlers, approvalListHandlers, deskHandlers, flowListHandlers, checkInListHandlers],
  ...[clueHandlers, enquiryHandlers, boardHandlers, projectBoardHandlers, lockListHandlers, meterSearchHandlers],
  ...[ownerSearchHandlers, reservationListHandlers, contractSearchHandlers, orderListHandlers],
].flat()

/** Who asks, and about which department; the lists that know departments narrow by it. */
export interface Asker {
  context: Context
  deptId?: string
}

/** With the person's own rights, as if they had opened the list. */
export function ask<Reply>({ context, deptId }: Asker, { path }: Endpoint<never, Reply>, query: object): Reply {
  const { handler } = answers.find(answer => answer.path === path)!
  return handler({ current: 1, size: 1, ...query, deptId } as never, context) as Reply
}

type Given = Place['query']

export const houseFigures = (asker: Asker, query: Given) =>
  ask(
    asker,
    Number(query.houseType) === HouseType.centralized ? centralizedStatusStat : decentralizedStatusStat,
    openingHouses(query),
  )

export function billCriteria(query: Given): DeskCriteria {
  const { choice, filters, feeBizType, subjects } = openingOf(query)
  const tags = subjects.defaultFeeChildType?.split(',')
  const feeSubjectIdList = feeSubjectGroups
    .find(({ lable }) => lable === `FEESUBJECT@${subjects.defaultFeeSubType}`)
    ?.metaList.flatMap(({ id, tag = '' }) => (!tags || tags.includes(tag) ? id : []))
  return deskQuery(choice, { ...filters, feeBizType, feeSubjectIdList })
}

type List = (asker: Asker, query: Given, total: string | undefined) => object

const todayOf = ({ context }: Asker) => formatDate(context.store.now())
const applications =
  (kind: keyof typeof applyEndpoints): List =>
  (asker, query) =>
    ask(asker, applyEndpoints[kind].list, query)
const clues =
  (kind: keyof typeof clueApi): List =>
  (asker, query) =>
    ask(asker, clueApi[kind].list, { ...leadPresets(query), clueType: query.type })
const enquiries =
  (kind: keyof typeof enquiryApi): List =>
  (asker, query) =>
    ask(asker, enquiryApi[kind].list, leadPresets(query))

const lists: Partial<Record<Route, List>> = {
  'pages/house/index/index': (asker, query) => ({ total: houseFigures(asker, query).totalRoomQuantity }),
  'pages/bill/index': (asker, query, total) =>
    total
      ? ask(asker, query.billType === '2' ? billDetailBizStat : billBizStatNew, billCriteria(query))
      : ask(asker, billList, billCriteria(query)),
  'pages/bill/billwater/index': (asker, query) => ask(asker, billFlowStat, openingFlowCriteria(query)),
  'pages/contract/tenant/index': (asker, query) =>
    ask(asker, pageRenterContract, toListQuery(openingContracts(query, todayOf(asker)), stateChoices(false))),
  'pages/ownerContract/index': (asker, query) =>
    ask(asker, pageOwnerContracts, toListQuery(openingOwnerCriteria(query, todayOf(asker)), [])),
  'pages/checkin/index': (asker, query) => ask(asker, listCheckIns, openingStays(query)),
  'pages/reserve/index': (asker, query) =>
    ask(asker, listReservations, { ...openingBooks(query), signEmpDeptId: asker.deptId }),
  'pages/source/index': clues('renter'),
  'pages/source/ownerIndex': clues('owner'),
  'pages/source/onlineReservation': enquiries('online'),
  'pages/source/delegateIndex': enquiries('delegate'),
  'pages/contractSubcontract/cancelroom/index': applications('quit'),
  'pages/contractSubcontract/changeroom/index': applications('change'),
  'pages/contractSubcontract/extendroom/index': applications('extend'),
  'pages/workorder/subletApply/index': applications('sublet'),
  'pages/workorder/checkInApply/index': (asker, query) =>
    ask(asker, applyEndpoints.checkIn.list, openingArrivals(query)),
  'pages/workorder/list': (asker, { kind, type }) =>
    ask(asker, orderApi[kind as OrderKind].list, { status: type, searchDeptId: asker.deptId }),
  'pages/smart-meter/index': (asker, { kind }) =>
    ask(asker, getMeterListStat[kind === 'water' ? kind : 'electric'], {}),
  'pages/smartDoorLock/index': (asker, { listType }) => ask(asker, listDoorLocks, { onlineStatusType: listType }),
  'pages/approve/index'(asker, query) {
    const listType = Number(query.listType) as ApprovalList
    const list =
      listType === ApprovalList.submitted
        ? listMySubmitInstance
        : listType === ApprovalList.copied
          ? listCcMeInstance
          : listMyTask
    return ask(asker, list, { listType, ...openingApprovals[listType] })
  },
}

/** The list's total of this name, or the number of its rows. */
export function measure(asker: Asker, { route, query }: Place, total?: string): number {
  const list = lists[route]
  if (!list) throw new Error(`Nothing counts the list at ${route}`)
  return (list(asker, query, total) as Record<string, number>)[total ?? 'total'] ?? 0
}
