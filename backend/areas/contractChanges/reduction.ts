// A contract about several houses gives some of them back, and goes on for the others.
import type { ConfirmedPlan, PlanGroup, RentStage } from '@/areas/billPlan/api'
import { GroupName } from '@/areas/billPlan/codes'
import { addDays, later } from '@/areas/billPlan/rules/dates'
import { FeeDirection } from '@/areas/bills/codes'
import { signed, sumOf } from '@/areas/bills/rules/amounts'
import { Handling, QuitType } from '@/areas/endings/codes'
import { TemplateType } from '@/areas/signing/codes'
import * as api from '@/areas/tenantContracts/api/changes'
import { ContractType } from '@/areas/tenantContracts/codes'
import { planRights } from '@/areas/tenantContracts/rules/decisions'
import { formatDate, formatDay } from '@/core/date'
import type { Fen } from '@/core/money'
import { requireAmount, requireRightOver } from '../../checks'
import { answer, fail, type Context } from '../../context'
import { decided } from '../../core/companySettings'
import type { Store } from '../../store'
import { requireCredits, requireRightToTick, requireUnchanged } from '../billPlan/actions'
import { planBills } from '../billPlan/generator'
import { depositSubject, dropBill, logBill, rentSubject } from '../bills/bills'
import { isPaying } from '../bills/state'
import type { Bill, BillLine } from '../bills/model'
import { noteOnContract, recordChange, recordReset } from '../contracts/history'
import { takeRent } from '../contracts/rent'
import {
  billedLines,
  isFee,
  isUntouched,
  leavingDay,
  partOfRent,
  prepaidLines,
  roomLines,
  standingId,
  standingRents,
} from '../endings/lines'
import { clearBalances } from '../endings/meters'
import { reckonStays, billSettlement } from '../endings/settlement'
import { leaverOf } from '../endings/state'
import { placeOf } from '../houses/whereabouts'
import { previewOf } from '../signing/actions'
import { contractPaper } from '../signing/contractFacts'
import { findTemplate } from '../signing/templates'
import { residentsOf, addContractBills, findContract, releaseRoom } from '../tenantContracts/actions'
import { forgetJoinings, joiningOf, rentOfJoining, roomShares } from '../tenantContracts/joining'
import { roomsOf } from '../tenantContracts/view'
import { whyNoChange } from './amending'
import { keepStagesWith } from './billReset'

type Leaving = ReturnType<typeof readLeaving>

/** The houses share rent and deposit by their own prices; the rent of a half-open contract covers whatever it has. */
function readLeaving(context: Context, { id, houseIdList }: Pick<api.Reduction, 'id' | 'houseIdList'>) {
  const { store } = context
  const contract = findContract(context, id)
  const rooms = roomsOf(store, contract)
  const rights = ['mk_contract_tenant_tzbjz', 'mk_contract_tenant_xtzhxjz'] as const
  requireRightOver(context, rights, rooms[0]?.home.maintainerId, '您无权限操作该合同')
  const refusal = whyNoChange(context, contract)
  if (refusal) fail(refusal)
  const roomIds = [...new Set(houseIdList)]
  if (roomIds.some(roomId => !contract.roomIds.includes(roomId))) fail('所选房源已不在合同内，请重新选择')
  const remainingIds = contract.roomIds.filter(roomId => !roomIds.includes(roomId))
  if (!remainingIds.length) fail('合同内的房源至少保留一间！')

  const [joining, ...others] = new Set(roomIds.map(roomId => joiningOf(contract, roomId)))
  if (others.length) fail('所选房源不是同时加入合同的，请分次缩租')
  const partOf = (term: 'price' | 'deposit') =>
    contract.contractType === ContractType.halfOpen
      ? 0
      : sumOf(
          roomShares(store, contract, term).filter((_, index) => roomIds.includes(contract.roomIds[index]!)),
          part => part,
        )
  const [price, deposit] = [partOf('price'), partOf('deposit')]
  const leaver = { ...leaverOf(store, 'tenantContract', contract.id), joining }
  const whole = rentOfJoining(store, contract, joining!)
  const staying = whole - price
  return { contract, leaver, roomIds, remainingIds, price, staying, deposit, share: whole && price / whole }
}

/** Within the term; a contract that is still to begin, or past its end, is reduced today. */
function readDay(store: Store, { contract }: Leaving, time: number): string {
  const day = formatDate(time) || fail('请选择缩租日期')
  const isWithin = day >= formatDate(contract.begin) && day <= formatDate(contract.end)
  return isWithin || day === formatDate(store.now()) ? day : fail('缩租日期须在合同周期内')
}

const feesOf = (store: Store, { leaver }: Leaving, day: string) =>
  billedLines(store, leaver, leavingDay(day)).filter(isFee)

const draftOf = ({ reduceBeginTime, reduceEndTime, stagedList, ...rest }: api.ReductionWithTerms) =>
  ({ ...rest, beginTime: reduceBeginTime, endTime: reduceEndTime, customizeInfoList: stagedList }) as api.ReductionDraft

const readStages = (stagedList: api.ReductionWithTerms['stagedList'] = []): RentStage[] =>
  stagedList.map(stage => ({ ...stage, beginTime: formatDate(stage.beginTime), endTime: formatDate(stage.endTime) }))

/**
 * The bills of the new terms. A period that has begun or was paid keeps its bill, so what that charges for the
 * remaining houses after the day counts towards the new rent.
 */
function planOf(store: Store, leaving: Leaving, request: api.ReductionDraft): PlanGroup[] {
  const { periodMonth, details, begin, end } = leaving.contract
  const day = readDay(store, leaving, request.reduceLeaseDate)
  const term = { beginTime: later(addDays(day, 1), formatDate(begin)), endTime: formatDate(end) }
  if (formatDate(request.beginTime) !== term.beginTime || formatDate(request.endTime) !== term.endTime)
    fail('合同已被修改，请返回后重新打开')
  const terms = {
    ...{ ...term, periodMonth, payPattern: details.payPattern, payPatternValue: details.payPatternValue, deposit: 0 },
    price: requireAmount(request.price, '月租金', { min: 0 }),
    customizeInfoList: readStages(request.customizeInfoList),
  }

  const { leaver, staying } = leaving
  const kept = standingRents(store, leaver, leavingDay(day)).filter(one => one.used < one.days)
  const amount = sumOf(kept, ({ line, charged, days, used }) =>
    signed(line.direction, Math.round((charged * partOfRent(store, leaver, line, staying) * (days - used)) / days)),
  )
  const { isProduceRentDeposit } = details
  const rent = planBills({ ...terms, isProduceRentDeposit }, { credits: [{ name: '原账单抵扣', amount }] })
  // The credit is rent for the days that it was charged for; a later quit counts it by those.
  const credited = {
    feeSubjectId: rentSubject.id,
    beginDate: term.beginTime,
    endDate: formatDate(Math.max(0, ...kept.map(one => one.end))),
  }
  for (const { name, bills } of rent)
    for (const line of bills.flatMap(bill => bill.billDetails))
      if (line.unchangeable || name === GroupName.refund) Object.assign(line, credited)
  return [...rent, ...planBills({ ...terms, otherExpenses: request.otherExpenses, isProduceRentDeposit: 0 })]
}

/** Takes amounts off lines that nobody has paid. A bill of which nothing would be left is void. */
function lower(store: Store, empId: string, cuts: { bill: Bill; line: BillLine; amount: Fen }[]): void {
  for (const bill of new Set(cuts.filter(cut => cut.amount).map(cut => cut.bill))) {
    const cutOf = (line: BillLine) => cuts.find(cut => cut.line === line)?.amount ?? 0
    const isVoid = bill.lines.every(line => line.money === cutOf(line))
    if (isVoid) dropBill(store, bill)
    else for (const line of bill.lines) line.money -= cutOf(line)
    logBill(store, bill, empId, isVoid ? '作废账单' : '修改账单', '合同缩租')
  }
}

function reduce(context: Context, request: api.Reduction | (api.ReductionWithTerms & ConfirmedPlan)): void {
  const { store, me } = context
  const { empId } = me.employee
  const leaving = readLeaving(context, request)
  const { contract, leaver, roomIds, share } = leaving
  const day = readDay(store, leaving, request.reduceLeaseDate)
  const { billDetails = [], reduceLeaseReason: reason } = request
  if (isPaying(store, contract)) fail('存在处理中的收付款，暂不可缩租')
  for (const { feeSubjectName, amount } of billDetails) requireAmount(amount, `${feeSubjectName}金额`, { min: 0 })
  const reset = 'billInfos' in request ? request : undefined
  if (reset) {
    const planned = planOf(store, leaving, draftOf(reset))
    requireCredits(reset.billInfos, planned)
    if (!decided(store, planRights, contract.details.deptId).edit) requireUnchanged(reset.billInfos, planned)
    requireRightToTick(context, reset.billInfos)
  }

  const cuts = feesOf(store, leaving, day).flatMap(one => {
    const { bill, line, charged, occurred } = one
    if (line.subjectId === depositSubject.id && line.direction === FeeDirection.receive)
      return { bill, line, amount: Math.round((charged - occurred) * share) }
    const isLaterRent = line.subjectId === rentSubject.id && isUntouched(one)
    return isLaterRent ? { bill, line, amount: reset ? charged : Math.round(charged * share) } : []
  })
  const lineIds = standingRents(store, leaver, leavingDay(day)).map(({ line }) => standingId(line))
  const rents = roomShares(store, contract, 'price')
  const priceOf = (roomId: string) => (leaving.price ? rents[contract.roomIds.indexOf(roomId)] : 0)
  const leftRents = roomIds.map(roomId => ({ price: priceOf(roomId), lineIds }))
  const addresses = roomIds.map(id => placeOf(store, id).fullAddress).join('、')
  const comment = [`缩租「${addresses}」，缩租日期${formatDay(day)}`, reason].filter(Boolean).join('：')
  const entry = { contractId: contract.id, empId, comment }
  const record = recordReset(store, entry, () => {
    lower(store, empId, cuts)
    const settlement = { id: contract.id, terminateType: QuitType.normal, quiteDate: day, billDetails }
    const bill = billSettlement(
      store,
      me.employee,
      { ...leaver, roomIds },
      { ...settlement, renterPayMethodType: Handling.bill },
      { name: '缩租结算', comment },
    )
    clearBalances(store, me.employee, { ...leaver, roomIds }, billDetails, bill ? [bill] : [])
    const stays = residentsOf(store, contract).filter(({ roomId }) => roomIds.includes(roomId))
    const settleStays = reckonStays(store, stays, day)
    for (const [index, roomId] of roomIds.entries())
      releaseRoom(store, contract, roomId, leavingDay(day), empId, leftRents[index])
    settleStays(me.employee)
    if (reset) {
      forgetJoinings(store, contract)
      addContractBills(store, contract, reset, empId)
    }
  })

  const before = { price: contract.price }
  if (reset) {
    keepStagesWith(contract, readStages(reset.stagedList))
    contract.price = reset.price
    contract.details.otherExpenses.push(...reset.otherExpenses)
  } else takeRent(store, contract, leaving.price)
  contract.deposit -= leaving.deposit
  recordChange(store, { ...entry, resetRecordId: record.id }, before, { price: contract.price })
  noteOnContract(store, 'tenant', contract, empId, comment)
}

export const reductionHandlers = [
  answer(api.getRentDetail, (query, context) => {
    const leaving = readLeaving(context, query)
    const asked = {
      id: query.id,
      terminateType: QuitType.normal,
      quiteDate: readDay(context.store, leaving, query.quiteDate),
    }
    const { leaver, roomIds, price, share } = leaving
    const prepaid = prepaidLines(context.store, { ...leaver, roomIds }, leavingDay(asked.quiteDate))
    // The contract's own accounts go on with it.
    const lines = [
      ...roomLines(context.store, leaver, price, share, asked),
      ...prepaid.filter(line => line.belongingMeterId),
    ]
    return { detailList: lines.map(({ systemFul: _made, ...line }) => line) }
  }),
  answer(api.getContractLeaseLastHouse, (query, context) => {
    const { contract, remainingIds, price } = readLeaving(context, query)
    const houseAddressList = remainingIds.map(id => placeOf(context.store, id).fullAddress)
    return { houseIdList: remainingIds, houseAddressList, price: contract.price - price }
  }),
  answer(api.previewReductionBills, (request, context) =>
    planOf(context.store, readLeaving(context, request), request),
  ),
  answer(api.previewReducedContract, (request, context) => {
    const { contract, remainingIds, deposit } = readLeaving(context, request)
    const reduced = { ...contract, price: request.price, deposit: contract.deposit - deposit }
    const { facts } = contractPaper(context.store, reduced, '承租方', remainingIds)
    const template = findTemplate(contract.details.templateId, TemplateType.tenantContract)
    return previewOf(context.store, template, [...facts, ['缩租日期', formatDay(request.reduceLeaseDate)]], request)
  }),
  answer(api.saveReduction, (request, context) => reduce(context, request)),
  answer(api.saveReductionWithBills, (request, context) => reduce(context, request)),
]
