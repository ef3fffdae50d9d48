/*
 * Tells a record list how to handle the different records of a house. A kind has a `fetch` that
 * loads entries for the house or room, a `describe` that turns an entry into the texts, tag and
 * phone right of its row, an `open` that leads to its detail, and a text for an empty list. Kinds
 * that depend on where the user came from or on the type of house are made by functions;
 * applications and work orders share one builder each and are looked up by list number. Nothing is
 * kept between calls.
 */
import type { Mark } from '@/core/marks'
import {
  checkInApplyList,
  cleanlistForHouse,
  distributionlistForHouse,
  houseBookList,
  listCheckIns,
  ownerlistContractSimpleForHouse,
  renterContractList,
  repairlistForHouse,
  roomChangeApplyList,
  roomExtendApplyList,
  roomQuitApplyList,
  roomSubletApplyList,
  universallistForHouse,
  type BookEntry,
  type CheckInApply,
  type CheckInEntry,
  type ContractEntry,
  type OwnerContractEntry,
  type RoomApply,
  type WorkOrderEntry,
} from '../api/records'
import { formatDay, formatMoment, formatPeriod, timeTodate, type DateValue } from '@/core/date'
import { formatMoney, formatRent } from '@/core/money'
import { jumpTo, open } from '@/core/navigation'
import { hasMark } from '@/core/session'
import { rentTermsText } from '@/areas/tenantContracts/rules/rentTerms'
import { awaitsQuitSignature } from '@/areas/ownerContracts/rules/ownerQuit'
import type { StateTone } from '@/core/codes'
import { onePage, type RecordKind, type RecordText } from '@/components/list/recordList'

/**
 * Dates in rows use dashes, except where a kind calls `formatDay` itself, as check-ins do.
 */
const day = (time: DateValue | undefined) => formatDay(time, { dashes: true })

type Tones = Partial<Record<number, StateTone>>

/**
 * A status missing from `tones` is shown in `off` and still keeps its text. A reservation with
 * status 4, for instance, is muted, as only 1 to 3 have a tone.
 */
const tagOf = (status: number, text: string, tones: Tones): RecordText['tag'] => ({
  tone: tones[status] ?? 'off',
  text,
})

export const reservations: RecordKind<BookEntry> = {
  // Passes on the two ids but not the paging that the list may ask with; `onePage` adapts such a
  // call to what a list expects.
  fetch: ({ houseId, housePid }) => onePage(houseBookList({ houseId, housePid })),
  describe: ({ roomName, gender, name, phone, auditStatus, bookStatus, bookStatusName, signDate, money: deposit }) => ({
    roomName,
    gender,
    name,
    phone,
    auditStatus,
    phoneMark: 'mk_contract_reserve_zkdh',
    tag: tagOf(bookStatus, bookStatusName, { 1: 'overdue', 2: 'due', 3: 'info' }),
    lines: [['预计入住日期：', day(signDate), formatMoney(deposit, { plain: true, symbol: true, unit: true })]],
  }),
  open: ({ id }) => jumpTo('pages/reserve/detail', { id }),
  emptyText: '无预定信息',
}

/**
 * A function, because the detail page is told the house type, which the contract entry is not
 * asked for.
 */
export const tenantContracts = (houseType: number): RecordKind<ContractEntry> => ({
  fetch: ({ houseId, housePid }) => onePage(renterContractList({ houseId, housePid })),
  // Gender and the contract's own phone are used for customer type 1 alone. For other types the
  // row shows the manager's phone beside the contract's name, and no gender.
  describe: contract => ({
    roomName: contract.roomName,
    gender: contract.customerType === 1 ? contract.gender : undefined,
    name: contract.name,
    phone: contract.customerType === 1 ? contract.phone : contract.managerPhone,
    phoneMark: 'mk_contract_tenant_zkdh',
    auditStatus: contract.auditStatus,
    tag: tagOf(contract.status, contract.statusName, { 1: 'due', 2: 'let', 3: 'let', 4: 'due', 5: 'overdue' }),
    lines: [
      ['租期：', formatPeriod(contract.beginTime, contract.endTime), formatRent(contract.price, { symbol: true })],
      ['付款方式：', rentTermsText(contract)],
    ],
  }),
  open: ({ id }) => jumpTo('pages/contract/tenant/detail', { goType: 'houseFul', id, houseType }),
  emptyText: '无租客合同信息',
})

/** Whoever came from the search for vacant rooms sees the contract's end only with a right of its own. */
export const maySeeOwnerEnd = (fromPage: string | undefined) =>
  fromPage !== 'vacantSearch' || hasMark('mk_house_vacantSearch_ckyzdqr')

/**
 * `fromPage` does two things: it decides whether the end of the contract is shown, and it travels
 * on to the detail page. Leaving it out counts as not coming from the search for vacant rooms.
 */
export const ownerContracts = (fromPage?: string): RecordKind<OwnerContractEntry> => ({
  // The id of the whole house goes first, and a room's id is used only if that is empty. Compare
  // `appointments`, which prefers them the other way round.
  fetch: ({ houseId, housePid }) => onePage(ownerlistContractSimpleForHouse(housePid || houseId)),
  // Without the right to see it, the end is withheld from `formatPeriod` altogether and `****`
  // takes its place, so the real date never reaches the row. Contracts of mode 2 show 分成 in place
  // of payment terms. The line about leaving is added only while the owner's signature is awaited.
  describe: contract => ({
    name: contract.name || contract.managerName,
    phone: contract.phone || contract.managerPhone,
    phoneMark: 'mk_contract_owner_yzdh',
    auditStatus: contract.auditStatus,
    tag: tagOf(contract.status, contract.statusName, { 1: 'due', 2: 'let', 3: 'let', 4: 'due', 5: 'overdue' }),
    lines: [
      [
        '托管期：',
        maySeeOwnerEnd(fromPage)
          ? formatPeriod(contract.beginTime, contract.ownerEndTime)
          : formatPeriod(contract.beginTime, undefined, { openEnd: '****' }),
        formatRent(contract.price, { symbol: true }),
      ],
      ['付款方式：', contract.ownerContractMode === 2 ? '分成' : rentTermsText(contract)],
      ...(awaitsQuitSignature(contract) ? [['退租：', '待业主签字'] as const] : []),
    ],
  }),
  open: ({ id }) => jumpTo('pages/ownerContract/detail', { goType: 'houseFul', id, fromPage }),
  emptyText: '无业主合同信息',
})

/** A tenant's own stay is shown with the contract. */
const isOfContract = ({ modelType, contractId }: CheckInEntry) => modelType === 1 && !!contractId
/**
 * All four conditions must hold. With status 2, `quiteIsSyncTenant` 1 and no signature, a stay of
 * model type 1 that has a `contractId` gives false, as its contract stands for it; the same stay
 * without a `contractId` gives true, and 待确认 is added to its tag.
 */
const awaitsCheckOut = (stay: CheckInEntry) =>
  stay.status === 2 && !isOfContract(stay) && stay.quiteIsSyncTenant === 1 && !stay.quiteSignFlag

export const checkIns: RecordKind<CheckInEntry> = {
  fetch: listCheckIns,
  // The line for the linked contract is always listed, but its value is undefined for a stay
  // without one.
  describe: stay => ({
    roomName: stay.roomName,
    gender: stay.gender,
    name: stay.name,
    phone: stay.phone,
    auditStatus: stay.auditStatus,
    phoneMark: 'mk_house_chec_in_ckrzrdh',
    tag: tagOf(stay.status, awaitsCheckOut(stay) ? `${stay.statusName} 待确认` : stay.statusName, {
      1: 'info',
      2: 'overdue',
    }),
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
  // A tenant's own stay opens the contract, other stays their own page. `isOfContract` has already
  // required a `contractId`, which is what makes the `!` valid.
  open: stay =>
    void (isOfContract(stay)
      ? open('pages/contract/tenant/detail', { goType: 'contractFul', id: stay.contractId! })
      : open('pages/checkin/detail', { id: stay.id })),
  emptyText: '暂无入住信息',
}

/**
 * The texts for an application's status are kept here, as `describe` reads no status name from the
 * entry. An unlisted number gives an empty text in the `off` tone.
 */
const appointmentStates: Record<number, string> = { 1: '待处理', 2: '已通过', 3: '已驳回', 9: '无效' }

export const appointments: RecordKind<CheckInApply> = {
  // Sends a single id, the room's if there is one and otherwise the house's. The rest of the
  // query, such as its paging, is passed through, so `onePage` is not needed.
  fetch: ({ houseId, housePid, ...page }) => checkInApplyList({ ...page, houseId: houseId || housePid }),
  // The arrival shows a full moment for its start but only the time for its end, so an end on
  // another day would not be recognisable.
  describe: apply => ({
    gender: apply.gender,
    name: apply.applyName,
    phone: apply.applyPhone,
    phoneMark: 'mk_room_check_in_apply_cksqrdh',
    tag: tagOf(apply.status, appointmentStates[apply.status] ?? '', { 1: 'overdue', 2: 'info' }),
    lines: [
      ['预计入住时间：', `${formatMoment(apply.beginTime)}-${timeTodate('H:i', apply.endTime)}`],
      ['房源：', apply.fullAddress],
    ],
  }),
  open: ({ id }) => void open('pages/workorder/checkInApply/detail', { id }),
  emptyText: '无预约入住信息',
}

/** 1 waits, 2 went well, 3 under way or refused, 4 done, 5 void. */
const orderTones: Tones = { 1: 'overdue', 2: 'let', 3: 'due', 4: 'info' }

/**
 * The parts in which the four kinds of application differ; `application` supplies the rest.
 */
interface ApplicationLook {
  fetch: RecordKind<RoomApply>['fetch']
  line: (apply: RoomApply) => RecordText['lines'][number]
  route: `pages/contractSubcontract/${'change' | 'cancel' | 'extend'}room/detail` | 'pages/workorder/subletApply/detail'
  emptyText: string
  /** States that are of no interest here. */
  silent?: readonly number[]
}

const application = ({ fetch, line, route, emptyText, silent = [] }: ApplicationLook): RecordKind<RoomApply> => ({
  fetch,
  // A silent status drops the whole tag, not just its colour. Status 4 of an extension shows none,
  // while status 4 of a room change gets the `info` tone, since that kind names no silent states.
  describe: apply => ({
    roomName: apply.roomName,
    name: apply.name,
    phone: apply.phone,
    tag: silent.includes(apply.status) ? undefined : tagOf(apply.status, apply.statusName, orderTones),
    lines: [line(apply), ['提交时间：', formatMoment(apply.createTime, { dashes: true })]],
  }),
  open: ({ id }) => void open(route, { id }),
  emptyText,
})

/** What tenants apply for, by the number of its list. */
export const applications: Record<number, RecordKind<RoomApply>> = {
  1: application({
    fetch: roomChangeApplyList,
    line: apply => ['目标地址：', apply.fullAddress],
    route: 'pages/contractSubcontract/changeroom/detail',
    emptyText: '无换房信息',
  }),
  2: application({
    fetch: roomQuitApplyList,
    line: apply => ['预计离房日期：', day(apply.quitTime)],
    route: 'pages/contractSubcontract/cancelroom/detail',
    emptyText: '无退房信息',
  }),
  3: application({
    fetch: roomExtendApplyList,
    line: apply => ['续签时长：', apply.renewalPeriod],
    route: 'pages/contractSubcontract/extendroom/detail',
    emptyText: '无续租信息',
    silent: [4, 5],
  }),
  4: application({
    fetch: roomSubletApplyList,
    line: apply => ['转租交接日：', day(apply.subletTime)],
    route: 'pages/workorder/subletApply/detail',
    emptyText: '无转租信息',
    silent: [4, 5],
  }),
}

type WorkOrderLine = (order: WorkOrderEntry) => RecordText['lines'][number]
/**
 * A missing date becomes `-`, and `trim` removes the space left over when no part of the day is
 * given. With neither, the value is just `-`.
 */
const visit: WorkOrderLine = ({ visitDate, visitTimePart = '' }) => [
  '期望上门时间：',
  `${day(visitDate) || '-'} ${visitTimePart}`.trim(),
]
const completion: WorkOrderLine = ({ expectCompleteDate }) => ['期望完成日期：', day(expectCompleteDate)]

/**
 * Builds the kind for one sort of work order. `phoneMark` is the right tied to the applicant's
 * phone, and differs by sort. `line` is the only detail in the row and defaults to the wished
 * visit; goods to be delivered pass `completion`, as they have a day to be finished by.
 */
const workOrder = (
  fetch: RecordKind<WorkOrderEntry>['fetch'],
  phoneMark: Mark,
  route:
    | 'pages/plugin/repairDetail'
    | 'pages/plugin/cleaningDetail'
    | `pages/workorder/${'distribution' | 'universal'}/detail`,
  emptyText: string,
  line = visit,
): RecordKind<WorkOrderEntry> => ({
  fetch,
  describe: order => ({
    roomName: order.roomName,
    name: order.applyName,
    phone: order.applyPhone,
    phoneMark,
    tag: tagOf(order.status, order.statusName, orderTones),
    lines: [line(order)],
  }),
  open: ({ id }) => void open(route, { goType: 'house', id }),
  emptyText,
})

/** Work that was ordered for a house, by the number of its list. */
export const workOrders: Record<number, RecordKind<WorkOrderEntry>> = {
  1: workOrder(repairlistForHouse, 'mk_workorder_repair_ckbxrdh', 'pages/plugin/repairDetail', '无维修信息'),
  2: workOrder(cleanlistForHouse, 'mk_workorder_clean_cksqrdh', 'pages/plugin/cleaningDetail', '无保洁信息'),
  3: workOrder(
    distributionlistForHouse,
    'mk_workorder_distribution_cksqrdh',
    'pages/workorder/distribution/detail',
    '无配货信息',
    completion,
  ),
  4: workOrder(
    universallistForHouse,
    'mk_workorder_universal_cksqrdh',
    'pages/workorder/universal/detail',
    '无工单信息',
  ),
}
