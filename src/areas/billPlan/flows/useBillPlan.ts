import { computed, reactive, ref, shallowRef, watch } from 'vue'
import type { BillFee } from '@/areas/bills/api/bills'
import { checkCouponAvailability, listBillCoupons, type CouponHolder } from '@/areas/coupons/api'
import { chooseCoupons } from '@/areas/coupons/flows/chooseCoupons'
import { paymentOf } from '@/areas/fees/flows/paymentOf'
import { nameSubjects } from '@/areas/fees/flows/subjectSource'
import type { PaymentRecord } from '@/areas/fees/rules/payment'
import { askUntilCome } from '@/components/form/askUntilCome'
import { ask, confirm } from '@/components/overlay/dialogs'
import { pickDateRange, pickRows } from '@/components/pickers/pick'
import { mention, toast, withLoading } from '@/core/feedback'
import { formatYuan, LARGEST_AMOUNT, toFen, toYuanText } from '@/core/money'
import { okReply, type Envelope } from '@/core/request'
import type { ConfirmedPlan, PlanGroup, PlanLine } from '../api'
import { asGoneThrough, gistOfPlan, lacksDecisions, type GoneThrough } from '../rules/goneThrough'
import {
  billsOf,
  couponsElsewhere,
  laterLines,
  ownBillsOf,
  payableOf,
  paymentPeriods,
  planToScreen,
  planToWire,
  setAmount,
  setPeriod,
  type ShownBill,
} from '../rules/plan'

export interface BillPlanOptions {
  /** Whose pay methods and settings count. */
  deptId?: string
  /** False: no bill can be marked as paid. */
  settles?: boolean
  /** The way to pay that is proposed, where that isn't the department's. */
  usualMethods?: readonly string[]
  /** Amounts can be changed. */
  editable?: boolean
  editsPeriods?: boolean
  /** Whose coupons can be laid on the bills. */
  couponHolder?: CouponHolder
  /** Of a contract that is made anew: the lines of its former bills. */
  former?: readonly BillFee[]
  /** Asks for the plan anew, with the later bills following the pay day of one period, or as it was at first. */
  replan?: (followPeriodsNum: number | undefined) => Promise<Envelope<PlanGroup[]>>
  /** People can choose that period. */
  unifiesPayDays?: boolean
}

export type BillPlan = ReturnType<typeof useBillPlan>

/**
 * A plan while the user goes through it; `BillPlanList` draws it, and `confirmed()` is what the save carries. Bills that
 * are planned anew keep what was decided on them, `before` too, as long as they come to the same.
 */
export function useBillPlan(planned: () => readonly PlanGroup[], options: BillPlanOptions = {}, before?: GoneThrough) {
  const { couponHolder, deptId, replan } = options
  function show(next: readonly PlanGroup[], left: GoneThrough | undefined) {
    const fresh = planToScreen(next)
    if (!left) return fresh
    const shown = asGoneThrough(fresh, left, options)
    if (lacksDecisions(shown, left)) toast('账单或优惠条件有变化，请重新核对修改过的金额、优惠券和已收付的账单', 3000)
    return shown
  }
  /** The newest answer, as it came. */
  const answer = shallowRef(planned())
  const groups = ref(show(answer.value, before))
  const wasSent = ref(before?.wasSent)
  const asLeft = () => ({
    ...{ billInfos: planToWire(groups.value), planned: answer.value },
    ...{ couponHolder, wasSent: wasSent.value },
  })
  function take(next: readonly PlanGroup[]) {
    groups.value = show(next, asLeft())
    answer.value = next
  }
  watch(planned, take)
  askUntilCome(
    options =>
      nameSubjects(
        billsOf(groups.value).flatMap(({ billDetails }) => billDetails),
        options,
      ),
    () => {},
    { on: [groups] },
  )
  const ticked = computed(() => billsOf(groups.value).filter(bill => bill.checked))
  const payment = reactive<PaymentRecord>({ paymentMethod: before?.paymentMethod })
  const followed = ref<number>()

  const coupons = reactive({ areHeld: false, isShared: false })
  if (couponHolder?.phone && couponHolder.houseId) {
    const query = { userPhone: couponHolder.phone, houseId: couponHolder.houseId, deptId }
    askUntilCome(
      options => checkCouponAvailability(query, options),
      reply => {
        coupons.areHeld = reply?.data?.hasValidCoupon === 1
        coupons.isShared = reply?.data?.isOfflineReceiveAllocation === 1
      },
    )
  }

  async function pickCoupons(bill: ShownBill) {
    const detailList = bill.billDetails.map(
      ({ amount, isCarryOver, occurredMoney = 0, feeDirection, feeSubjectId }) => ({
        money: amount - (isCarryOver ? occurredMoney : 0),
        feeDirection,
        feeSubjectId,
      }),
    )
    const lookup = listBillCoupons({ ...couponHolder!, detailList, usedIdList: couponsElsewhere(groups.value, bill) })
    bill.coupons = (await chooseCoupons(lookup, { ...bill.coupons, isShared: coupons.isShared })) ?? bill.coupons
  }

  function toggle(bill: ShownBill) {
    bill.checked = !bill.checked
    // A coupon is spent by paying.
    bill.coupons = undefined
  }

  async function changeAmount(line: PlanLine) {
    const typed = await ask({
      title: `修改${line.feeSubjectName}金额`,
      input: { type: 'number', value: toYuanText(line.amount), placeholder: '请输入金额', required: '请输入金额' },
      async submit(text) {
        const isAmount = /^\d+(\.\d{0,2})?$/.test(text) && toFen(text) <= LARGEST_AMOUNT
        if (!isAmount) toast('请输入正确的金额，最多两位小数')
        return isAmount
      },
    })
    const amount = toFen(typed)
    if (typed === undefined || amount === line.amount) return
    const withCoupons = billsOf(groups.value).filter(({ coupons }) => coupons?.couponIdList.length)
    setAmount(groups.value, [line], amount)
    const later = laterLines(groups.value, line)
    const tips = `是否将之后${later.length}笔${line.feeSubjectName}也改为${formatYuan(amount)}？`
    if (later.length && (await confirm({ title: '同步后续账单', tips, confirmText: '同步修改', cancelText: '仅本期' })))
      setAmount(groups.value, later, amount)
    if (withCoupons.some(({ coupons }) => !coupons)) toast('账单金额已修改，请重新选择优惠券')
  }

  async function changePeriod(bill: ShownBill) {
    const range = await pickDateRange({
      pickerTitle: '账单周期',
      beginTimeProps: bill.beginDate,
      endTimeProps: bill.endDate,
      limitFul: false,
    })
    if (range) setPeriod(bill, { beginDate: range.beginTime, endDate: range.endTime })
  }

  async function follow(period: number | undefined): Promise<boolean> {
    const reply = await withLoading(okReply(replan!(period)), '保存中')
    if (!reply) return false
    take(reply.data ?? [])
    followed.value = period
    return true
  }

  async function unifyPayDays() {
    const choices = [{ label: '恢复初始账单收/付款日', value: undefined }, ...paymentPeriods(groups.value)]
    const current = choices.findIndex(({ value }) => value === followed.value)
    const picked = await pickRows('后续账单跟随哪一期的收/付款日', [choices.map(({ label }) => label)], [current])
    if (!picked) return
    const { value } = choices[picked[0]!]!
    if (value === followed.value) return toast(value ? `已是第${value}期账单收/付款日` : '已是初始账单收/付款日')
    if (await follow(value)) mention('保存成功')
  }
  const { followPeriodsNum } = before ?? {}
  if (options.unifiesPayDays && paymentPeriods(groups.value).some(({ value }) => value === followPeriodsNum))
    void follow(followPeriodsNum)

  /** Undefined, and the user is told, while something is missing. */
  function confirmed(): ConfirmedPlan | undefined {
    const plan = { billInfos: planToWire(groups.value), followPeriodsNum: followed.value }
    if (!ticked.value.length) return plan
    const { paymentMethod } = paymentOf(payment)
    return paymentMethod ? { ...plan, paymentMethod } : void toast('请选择支付方式')
  }

  /** Asks once more: money that came in meanwhile counts towards the bills. Undefined when nobody knows. */
  async function areNewest(): Promise<boolean | undefined> {
    const reply = await withLoading(okReply(replan!(followed.value)))
    if (!reply) return undefined
    const newest = reply.data ?? []
    // The save goes out now.
    if (gistOfPlan(newest) === gistOfPlan(answer.value)) return (wasSent.value = true)
    const sum = () => formatYuan(payableOf(ownBillsOf(groups.value)))
    const former = sum()
    take(newest)
    if (sum() !== former) mention(`账单合计由${former}变为${sum()}，请核对后再提交`, 3000)
    return false
  }

  return reactive({
    options,
    groups,
    ticked,
    /** How the ticked bills were paid. */
    payment,
    followed,
    coupons,
    toggle,
    pickCoupons,
    changeAmount,
    changePeriod,
    unifyPayDays,
    confirmed,
    areNewest,
    /** For the same bills when they are planned anew. */
    goneThrough: (): GoneThrough => ({
      ...asLeft(),
      paymentMethod: payment.paymentMethod,
      followPeriodsNum: followed.value,
    }),
  })
}
