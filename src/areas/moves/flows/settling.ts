/*
 * Takes a move into a contract from its drawn-up form to the saved result. `settleContractMove`
 * asks what the department may do, begins the settlement on the kept `steps` and opens the page of
 * bills, handing it `save` and, for an electronic contract, `prepare` and `showDocument`. These
 * callbacks all build the new contract through `contractWith`. The old side is either a contract
 * or a check-in, which decides the rights that are asked for and the form in which the quit is
 * sent. `toStayQuit` and `sideLeft` also serve the move from one check-in to another.
 */
import { withAuditFlag } from '@/areas/approvals/flows/submitting'
import type { PlanGroup } from '@/areas/billPlan/api'
import { withoutCoupons } from '@/areas/billPlan/rules/plan'
import type { CheckInRecord } from '@/areas/checkIns/api'
import type { QuitLine, QuitRequest } from '@/areas/endings/api'
import type { LeavingQuit } from '@/areas/endings/flows/form/useQuitForm'
import { quitVariants } from '@/areas/endings/flows/variants'
import { toCheckOut } from '@/areas/endings/rules/checkOut'
import { checkOutLineRights, quitLineRights } from '@/areas/endings/rules/decisions'
import { getRoomDetail } from '@/areas/houses/api/houses'
import { stayWords } from '@/areas/endings/rules/words'
import { draftFillIn, showDocument } from '@/areas/signing/flows/documents'
import type { ContractView } from '@/areas/tenantContracts/api/record'
import { ContractMedium, ContractModel } from '@/areas/tenantContracts/codes'
import { announceSaved, contractFacts } from '@/areas/tenantContracts/flows/form/saving'
import { fromView, type ContractForm } from '@/areas/tenantContracts/rules/convert'
import { couponHolderOf } from '@/areas/tenantContracts/rules/planQueries'
import { askDecision } from '@/components/configured/useDecision'
import { notice } from '@/components/overlay/dialogs'
import { formatDay } from '@/core/date'
import { emitEvent } from '@/core/events'
import { toYuan } from '@/core/money'
import { withLoading } from '@/core/feedback'
import { open } from '@/core/navigation'
import { okReply } from '@/core/request'
import { hasMark, session } from '@/core/session'
import {
  moveEndpoints,
  type MovedContract,
  type MovedInto,
  type MoveRequest,
  type NewContract,
  type RefusedChange,
  type StayQuit,
} from '../api'
import { moveKinds, type MoveKind } from '../codes'
import { allowsTicking, carryOver, contractBillRights, stayBillRights } from '../rules/decisions'
import { previewQuery } from '../rules/previewQuery'
import type { KeptSteps } from '../screens'
import type { ConfirmedMove, Side } from './useMoveBills'
import { useMoveSettlement } from './useMoveSettlement'

/** `totalMoney`: what the settlement comes to before a carry-over. */
export function toStayQuit(quit: QuitRequest, lines: QuitLine[], totalMoney: StayQuit['totalMoney']): StayQuit {
  // The given lines replace those of the quit before the conversion, so that their marks of
  // settlement reach the check-out. Payment and payee are taken off because the move states them
  // once for both sides.
  const { payInfo: _payment, payeeInfo: _payee, ...checkOut } = toCheckOut({ ...quit, billDetails: lines })
  return {
    ...checkOut,
    terminateBizType: moveKinds.change.terminateBizType,
    totalMoney,
  }
}

/** What stands above the settlement. */
export function sideLeft(old: ContractView | Pick<CheckInRecord, 'fullAddress' | 'name'>, quit: QuitRequest): Side {
  const day = ['离房日期', formatDay(quit.quiteDate)] as const
  // Only a contract's view has this key, which tells the two kinds of record apart at run time and
  // for the compiler.
  if ('renterContractViewDTO' in old)
    return { name: '原合同', facts: [...contractFacts(fromView(old)).slice(0, 2), day] }
  return { name: '原入住', facts: [['房源', old.fullAddress], ['入住人', old.name], day] }
}

/** A move into a contract, as its first two steps have drawn it up. */
export interface ContractMove {
  kind: MoveKind
  steps: KeptSteps
  old: ContractView | CheckInRecord
  quit: LeavingQuit
  form: ContractForm
  payload: NewContract
  /** Its reason, and what it carries out. */
  links?: Partial<Omit<MoveRequest, 'quitInfo'>>
  refused?: RefusedChange
}

const billViews = {
  change: 'pages/contractSubcontract/changeroom/contract/contractBillView',
  sublet: 'pages/contractSubcontract/sublet/subletBillView',
} as const

const OVER_INVOICED = '办理结账后，该合同的有效开票数据将超过退租后的实际收益，导致发票多开，无法继续办理退租。'

/** Shows the money of both sides, and saves them together. */
export async function settleContractMove(move: ContractMove): Promise<void> {
  const { kind, steps, old, quit, form, payload, links, refused } = move
  // A check-in is left rather than a contract. This one flag picks the decisions, the line
  // editing, the shape of the quit, the coupon holder and the event after saving, so these have to
  // change together.
  const leavesStay = Boolean(payload.checkInId)
  const { word, done, terminateBizType, tickingType } = moveKinds[kind]
  const api = moveEndpoints[kind]
  const { deptId, templateId = '' } = payload
  // Asked at once, under a single loading state. The names follow the order of the array. Ticking
  // isn't asked about where a check-in is left: `true` takes its place there.
  const [carrying, rights, mayTick, lineRights] = await withLoading(
    Promise.all([
      askDecision(carryOver, deptId),
      askDecision(leavesStay ? stayBillRights : contractBillRights, deptId),
      leavesStay || askDecision(allowsTicking(tickingType), deptId),
      askDecision(leavesStay ? checkOutLineRights : quitLineRights, deptId),
    ]),
  )
  // Two flags come of one answer: `mayCarry` is false only for 'never', and `carries` is true only
  // for 'usual'. Any other answer allows a carry-over without setting `carries`.
  const mayCarry = carrying !== 'never'
  // An empty id becomes undefined, so that a preview names a contract only when a refused change
  // is submitted again.
  const contractId = refused?.originalContractId || undefined
  const settlement = useMoveSettlement(steps, {
    ...{ quit, mayCarry, carries: carrying === 'usual', refused, lineRights },
    preview: query => api.preview({ ...previewQuery(kind, payload, query, mayCarry), contractId }, { silent: true }),
    editLines: quitVariants[leavesStay ? 'stayChange' : 'tenant'].editLines!,
  })
  // Nothing is opened unless the settlement could begin.
  if (!(await settlement.begin())) return

  const makesDocument = payload.contractMedium === ContractMedium.electronic
  // With `isHtml` the endpoint gives the text to fill in; `showContract` calls it again without
  // that for the link. `fillIn` is made once, outside the callbacks, so that they share what has
  // been filled in.
  const fillIn = draftFillIn(templateId, (draft: MovedContract) => api.document({ ...draft, isHtml: 1 }))

  /** The new contract with its bills. */
  async function contractWith({
    billInfos,
    isBreakDeduct,
    carried,
  }: Pick<ConfirmedMove, 'billInfos' | 'isBreakDeduct' | 'carried'>): Promise<MovedContract> {
    // Both sets of bills state the same carry-over, turned from fen into yuan: 12,300 carried goes
    // out as 123. They differ in their lists, one as confirmed and one as the settlement had
    // planned it.
    const billsAs = (addBillInfoList: PlanGroup[]) => ({
      ...{ isBreakDeduct, addBillInfoList },
      totalBreakDeductAmount: toYuan(carried),
    })
    const house = form.modelType === ContractModel.oneHouse ? form.houses[0] : undefined
    // Only a contract of one house asks for its type. A reply without data leaves the type out and
    // doesn't stop the save.
    const shown = house && (await getRoomDetail({ id: house.houseId }, { silent: true }))
    // Only the department of whoever is signed in is at hand here, so it is sent only if that
    // employee is also the one who signs.
    const signer = session.employee.value
    const movedInto: MovedInto = {
      breakContractId: payload.contractPid,
      houseType: shown?.data?.houseType,
      signDeptId: signer?.empId === payload.signEmpId ? signer.deptId : undefined,
      ...(makesDocument && { notCertified: 0, isFinancialMonthly: 0 }),
      assistEmpName: payload.assistEmpId ? form.assistEmpName : undefined,
      actualContractBill: billsAs(billInfos),
      originalContractBill: billsAs([...settlement.planned()]),
    }
    // The confirmed bills come last, so they win over any that the payload brought along.
    return { ...payload, ...movedInto, billInfos }
  }

  async function save(confirmed: ConfirmedMove) {
    const { lines: kept, isBreakDeduct, payInfo, balance } = confirmed
    const addInfo = await contractWith(confirmed)
    // An empty object means that there is no document to fill in. A missing one means that the
    // filling in gave nothing, and then the save stops before any request.
    const contents = makesDocument ? await fillIn.once(addInfo) : {}
    if (!contents) return false
    // `isDealWith` repeats `isOccur` as a strict 1 or 0, so a line without the mark is sent as 0.
    const lines = kept.map(line => ({ ...line, isDealWith: line.isOccur ? (1 as const) : (0 as const) }))
    const left = settlement.quit()
    const actualQuitBill = { ...left.actualQuitBill, quitBillInfoList: lines }
    // The same lines go out twice, as `billDetails` and within `actualQuitBill`, and must agree.
    // The sign of the balance is kept: a tenant who is owed 90,000 fen gives `carryOverMoney`
    // -90,000 and a `totalMoney` of -900 yuan.
    const request = {
      ...{ ...links, payInfo, isBreakDeduct, carryOverMoney: balance },
      addInfo: { ...addInfo, ...contents },
      quitInfo: {
        ...{ ...left, terminateBizType, actualQuitBill },
        ...{ billDetails: lines, totalMoney: toYuan(balance) },
      },
    }
    const reply = await okReply(
      api.save(leavesStay ? { ...request, quitInfo: toStayQuit(left, lines, toYuan(balance)) } : request),
    )
    if (!reply) return false
    const saved = await withAuditFlag(reply.data)
    // A successful reply can still refuse the move. Both refusals are checked before anything is
    // kept, refreshed or announced.
    if (!saved?.isAllowedHandleBusiness) {
      await notice({ title: `暂不可办理${word}`, tips: OVER_INVOICED })
      return false
    }
    // Compared with 0 exactly, as the field may be absent, which is no refusal.
    if (saved.isCertified === 0) {
      await notice({ title: '实名认证未通过', tips: `${word}未完成。请核对租客的姓名、手机号和证件号后重新提交` })
      return false
    }
    // Only now is there an id to keep the filled-in contents under.
    fillIn.keepFor(saved.id)
    if (leavesStay) emitEvent('refreshCheckIn')
    const plan = { billInfos: addInfo.billInfos }
    const text = saved.auditFlag ? `${word}已提交审批` : done
    await announceSaved({ templateId, ...saved }, payload.contractSignerForm, plan, text)
    return true
  }

  async function showContract({ billInfos, isBreakDeduct, carried }: ConfirmedMove) {
    // Coupons are taken out of the bills for the shown document, whereas `save` and `prepare` use
    // them as confirmed.
    const planned = { ...withoutCoupons({ billInfos }), isBreakDeduct, carried }
    // If the contract can't be put together, nothing is shown and the page of bills isn't
    // disturbed.
    const draft = await contractWith(planned).catch(() => undefined)
    const contents = draft && (await fillIn.again(draft))
    const link = contents && (await withLoading(okReply(api.document({ ...draft, ...contents }))))?.data
    if (link) await showDocument(link)
  }

  // `settles` needs the decision, the right and the `mk_finance_bill_sk` mark together.
  // `settlesLines` leaves out `rights.settles` and is content with either mark.
  await open(
    billViews[kind],
    {},
    {
      ...{ word, settlement, mayCarry, lineRights, deptId, save, oldId: settlement.quit().id },
      sides: [sideLeft(old, settlement.quit()), { name: '新合同', facts: contractFacts(form) }],
      lessee: leavesStay ? stayWords.lessee : undefined,
      editable: rights.edit,
      editsPeriods: rights.edit,
      settles: mayTick && rights.settles && hasMark('mk_finance_bill_sk'),
      settlesLines: mayTick && (hasMark('mk_finance_bill_sk') || hasMark('mk_finance_bill_fk')),
      couponHolder: leavesStay ? undefined : couponHolderOf(payload, payload.contractSignerForm),
      prepare: makesDocument ? async confirmed => fillIn.once(await contractWith(confirmed)) : undefined,
      showDocument: makesDocument ? showContract : undefined,
    },
  )
}
