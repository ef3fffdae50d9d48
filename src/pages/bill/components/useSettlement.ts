import { computed, reactive, watch } from 'vue'
import { isUnderApproval } from '@/areas/approvals/rules/audit'
import { getBillDetail } from '@/areas/bills/api/bills'
import {
  applyBillPayment,
  exemptBill,
  handleBill,
  preHandleBill,
  type BillHandling,
  type HandlingResult,
  type PayeeInfo,
  type PreHandleBill,
} from '@/areas/bills/api/settlement'
import { PaymentType, Rest } from '@/areas/bills/codes'
import { isHeldNow } from '@/areas/bills/flows/held'
import { directionWord } from '@/areas/bills/rules/amounts'
import { auditOf } from '@/areas/bills/rules/billOperations'
import { annexDemands, payeeInfoKeys } from '@/areas/bills/rules/payee'
import {
  newCard,
  outstandingOf,
  payeeOf,
  presetWallet,
  remindDateOf,
  restOf,
  settlementTotals,
  standingOf,
  toAgentLines,
  toDraft,
  toSettleLines,
} from '@/areas/bills/rules/settlement'
import { canBeUrged } from '@/areas/bills/rules/parties'
import { listBillCoupons } from '@/areas/coupons/api'
import { chooseCoupons } from '@/areas/coupons/flows/chooseCoupons'
import type { CouponChoice } from '@/areas/coupons/rules/choice'
import { usePayMethods } from '@/areas/fees/components/usePayMethods'
import { paymentOf } from '@/areas/fees/flows/paymentOf'
import { paidAt, payMethodTag, type PaymentRecord } from '@/areas/fees/rules/payment'
import { annexChanges } from '@/areas/payments/rules/annexes'
import { AccountKind } from '@/areas/people/codes'
import { usePayee } from '@/areas/people/flows/usePayee'
import type { Held } from '@/areas/people/flows/usePerson'
import { withoutCard } from '@/areas/people/rules/payee'
import { useDraft } from '@/components/form/useDraft'
import { useForm, type FormRules } from '@/components/form/useForm'
import { useSubmit } from '@/components/form/useSubmit'
import { notice, openPopup } from '@/components/overlay/dialogs'
import type { FileRecord } from '@/core/api/files'
import { toast } from '@/core/feedback'
import { open, useScreen } from '@/core/navigation'
import { okReply, outcomeOf, type Envelope } from '@/core/request'
import { hasMark } from '@/core/session'
import { buildSettings } from '@/core/settings'
import TerminalCode from './TerminalCode.vue'

export type Purpose = 'usual' | 'waiver' | 'application' | 'reservation'
/** Outside the platform, from the shop's wallet, by an application, or by the agent payment. */
export type Way = 'offline' | 'wallet' | 'application' | 'agent'

/** The form that settles a bill, and its save. */
export function useSettlement(current: () => PreHandleBill, purpose: Purpose, reservationId?: string) {
  const bill = current()
  const { finish, redirect } = useScreen()
  const isWaiver = purpose === 'waiver'
  const isDeposit = purpose === 'reservation'
  const isPayable = outstandingOf(bill) < 0
  const mustApply = purpose === 'application' || (isPayable && !isWaiver && !hasMark('mk_finance_bill_fk'))
  const form = reactive({
    way: (mustApply ? 'application' : 'offline') as Way,
    lines: bill.detailList.map(toDraft),
    remindDay: undefined as string | undefined,
    comment: bill.comment ?? '',
    payInfo: { paymentNote: bill.paymentNote } as PaymentRecord,
    wallet: presetWallet(bill),
    entered: { typed: {} } as Held<PayeeInfo>,
    payeeNumber: undefined as string | undefined,
    annexList: [] as FileRecord[],
    applyRemarks: '',
    coupons: undefined as CouponChoice | undefined,
  })
  // The amounts belong to the bill as it stands.
  useDraft(`settlement/${bill.id}/${standingOf(bill)}/${purpose}`, form)
  const { form: payee, take: choosePayee } = usePayee<PayeeInfo>(form.entered, { keys: payeeInfoKeys }, () => {
    const payer = payeeOf(current(), buildSettings.isforbidInput)
    // The platform pays to cards alone.
    return form.way === 'agent' && payer.paymentAccountType !== AccountKind.bankCard ? { ...payer, ...newCard } : payer
  })
  const paidTo = () => ({ ...payee, ...withoutCard(payee) })
  const totals = computed(() => settlementTotals(form.lines, form.coupons?.couponAmount))
  const { methods, load: loadMethods } = usePayMethods(() => [])
  const methodOf = (tag: string) => methods.value.find(method => method.tag === tag)?.id
  /** A waiver has a method of its own, which nobody can choose. */
  const waivingMethod = () => methodOf(isPayable ? payMethodTag.waivedPayment : payMethodTag.waivedReceipt)
  const methodTag = computed(() => methods.value.find(({ id }) => id === paymentOf(form.payInfo).paymentMethod)?.tag)
  /** The wallet and the shop's terminal give their payments their numbers themselves. */
  const takesSerialNo = computed(
    () => form.way === 'offline' && !isWaiver && !isDeposit && methodTag.value !== payMethodTag.terminal,
  )

  const neededAnnexes = computed(() =>
    form.way === 'application' && buildSettings.isforbidInput ? annexDemands(payee, bill.payerName) : [],
  )
  const { check, keepTyped } = useForm(form, (): FormRules<typeof form> => [
    {
      field: 'payInfo.paymentMethod',
      message: '请选择支付途径',
      when: () => form.way === 'offline' && !isWaiver,
      test: ({ payInfo }) => !!paymentOf(payInfo).paymentMethod,
    },
    { field: 'wallet', message: '请选择收款钱包账号', when: () => form.way === 'wallet' },
    {
      field: 'lines',
      message: `免${directionWord(outstandingOf(bill))}金额不能=0，请输入其他数值`,
      when: () => isWaiver,
      test: () => totals.value.now !== 0,
    },
    {
      field: 'lines',
      message: '代付金额须大于0，请输入其他数值',
      when: () => form.way === 'agent',
      test: () => totals.value.now < 0,
    },
    {
      field: 'coupons',
      message: '优惠金额不能大于本次收款金额',
      when: ({ coupons }) => !!coupons?.couponAmount,
      test: () => totals.value.now >= 0,
    },
    { section: 'payment' },
    { section: 'payee' },
    ...neededAnnexes.value.map(({ subBizType, message }) => ({
      field: `annexList.${subBizType}` as const,
      message,
      test: () => form.annexList.some(file => file.subBizType === subBizType),
    })),
  ])

  // To waive a small rest says nothing of another one, after the line was to be settled in full.
  watch(
    () => form.lines.filter(line => restOf(line) <= 0),
    whole => whole.forEach(line => (line.solution = Rest.remind)),
  )

  // Somebody else may have booked on the bill meanwhile.
  watch(current, fresh => {
    keepTyped(() => (form.lines = fresh.detailList.map(toDraft)))
    // No more than is left of a line can be settled now, whatever was typed there.
    for (const line of form.lines) if ((line.money ?? 0) > line.notOccurredMoney) line.money = line.notOccurredMoney
  })

  const offersCoupons =
    purpose === 'usual' && !isPayable && canBeUrged(bill.bizType) && !!bill.payerPhone && !!bill.houseId

  async function takeCoupons() {
    // What they are worth follows from the whole bill.
    const detailList = current().detailList.map(line => ({ ...line, money: line.originalMoney }))
    const { id: billId, payerPhone: phone, houseId, bizId, bizType } = bill
    const lookup = listBillCoupons({ billId, phone, houseId, bizId, bizType, isOneKeyOptimal: 0, detailList })
    const isShared = bill.extensionAttr.isOfflineReceiveAllocation === 1
    form.coupons = (await chooseCoupons(lookup, { couponIdList: form.coupons?.couponIdList, isShared })) ?? form.coupons
  }

  const remindDate = () => remindDateOf(form.lines, form.remindDay, Date.now(), isDeposit)

  function handling(): BillHandling {
    const { vouchers = [], ...payment } = paymentOf(form.payInfo)
    return {
      ...payment,
      txSerialNo: takesSerialNo.value ? payment.txSerialNo : undefined,
      // A day that was chosen for a payment outside the platform isn't the wallet's.
      practicalTime: form.way === 'wallet' ? Date.now() : paidAt(payment),
      ...(isWaiver && { paymentMethod: waivingMethod() }),
      billId: bill.id,
      billDetailList: toSettleLines(isDeposit ? form.lines.filter(line => line.notOccurredMoney) : form.lines),
      comment: form.comment,
      paymentType: form.way === 'wallet' ? PaymentType.wallet : PaymentType.offline,
      recvWalletAccountId: form.wallet?.id,
      payVoucherIdList: vouchers.map(({ id }) => id),
      remindDate: remindDate(),
      ...(!isDeposit && {
        payeeInfo: paidTo(),
        fileIdList: annexChanges(form.annexList).annexList,
        applyRemarks: form.applyRemarks,
      }),
      couponInfo: form.coupons?.couponIdList.length
        ? { couponReceiveIdList: form.coupons.couponIdList, deductionAmount: form.coupons.couponAmount }
        : undefined,
      extraScene: reservationId ? { bizId: reservationId, mark: 'house_book' } : undefined,
    }
  }

  function leave(message?: string): true {
    if (message) toast(message)
    finish(true as never)
    return true
  }

  /** Without a reply the bill itself tells whether the save has arrived. */
  async function send<Data>(
    request: Promise<Envelope<Data>>,
    onDone: (data: Data | undefined) => boolean | Promise<boolean>,
  ) {
    const before = standingOf(current())
    const outcome = await outcomeOf(request)
    if (outcome.kind !== 'unknown') return outcome.kind === 'done' && onDone(outcome.data)
    const now = await okReply(preHandleBill({ id: bill.id }, { silent: true }))
    if (now?.data && standingOf(now.data) !== before) return leave('账单已更新，请核对收付款记录')
    return (await isHeldNow(bill.id)) && leave('该账单已有进行中的付款或审批，请核对')
  }

  async function afterHandling(result: HandlingResult = {}): Promise<boolean> {
    const { posPayQrcodeContent: content, transactionFlowId = '' } = result
    if (content) {
      await openPopup(TerminalCode, { content, transactionFlowId, money: totals.value.now })
      return leave()
    }
    if (form.way === 'wallet') {
      // What leaves the wallet is still to be confirmed, once it is approved; the bill says under which number.
      const paid = (await okReply(getBillDetail({ id: bill.id })))?.data
      if (paid && isUnderApproval(auditOf(paid))) return leave('已提交审批，通过后可在付款申请单中确认付款')
      const billBizId = paid?.billBizInfo?.billBizId
      if (!billBizId) return leave('付款尚未完成，请在付款申请单中确认')
      void redirect('pages/bill/confirmPayInfo', { billId: bill.id, billBizId, fromType: 'handleBill' })
      return true
    }
    if (result.showRefundDepositExemptNotice) await notice('本次免收包含押金，退租结算时免收部分将不予退还。')
    return leave('处理成功')
  }

  function apply() {
    const application = {
      billId: bill.id,
      billDetailList: toSettleLines(form.lines),
      payeeInfo: paidTo(),
      applyRemarks: form.applyRemarks,
      billComment: form.comment,
      billRemindDate: remindDate(),
      annexList: annexChanges(form.annexList).annexList,
    }
    return send(applyBillPayment(application), () => leave('申请付款成功'))
  }

  async function handToAgent() {
    const draft = {
      ...current(),
      paymentNote: form.payInfo.paymentNote,
      billDetailList: toAgentLines(form.lines),
      totalMoney: totals.value.now,
      payeeInfo: paidTo(),
      paymentMethod: methodOf(payMethodTag.platform),
    }
    return !!(await open('pages/bill/paymentInfo', {}, draft)) && leave()
  }

  const { busy, submit } = useSubmit(async () => {
    if (!check()) return false
    if (form.way === 'application') return apply()
    if (!methods.value.length) await loadMethods()
    if (form.way === 'agent') return handToAgent()
    if (isWaiver && !waivingMethod()) return toast('请选择支付途径')
    return send((isWaiver ? exemptBill : handleBill)(handling()), afterHandling)
  })

  async function linkWalletFlow() {
    const { id, deptId, payerPhone, payerName } = bill
    const totalMoney = outstandingOf(current())
    const source = isDeposit ? 'reserve' : undefined
    if (await open('pages/bill/associatedPipeline', { id, totalMoney, deptId, source }, { payerPhone, payerName }))
      leave()
  }

  return {
    form,
    payee,
    choosePayee,
    totals,
    methodTag,
    takesSerialNo,
    neededAnnexes,
    offersCoupons,
    takeCoupons,
    remindDate,
    busy,
    submit,
    linkWalletFlow,
  }
}
