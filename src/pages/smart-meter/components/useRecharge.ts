import { computed, onScopeDispose, reactive, ref, shallowRef, watch } from 'vue'
import { Brand } from '@/areas/devices/rules/brands'
import type { MeterDetail } from '@/areas/meters/api/detail'
import { ofMeter } from '@/areas/meters/api/kinds'
import { calculateRecharge, type RechargeOrder } from '@/areas/meters/api/recharges'
import { ChargeType, waterSubjects, type MeterKind, type WaterKind } from '@/areas/meters/codes'
import {
  blankLine,
  linesOf,
  newBill,
  newDraft,
  type BillDraft,
  type LineDraft,
  type PayerDraft,
} from '@/areas/meters/rules/bills'
import { billWithRecharge, payBeforeRecharge } from '@/areas/meters/rules/decisions'
import { amountProblem } from '@/areas/meters/rules/recharge'
import { useDecision } from '@/components/configured/useDecision'
import { useKeptDraft } from '@/components/form/useDraft'
import { useForm } from '@/components/form/useForm'
import { useAnswer, useLookup } from '@/components/form/useLookup'
import { listEnableDictByLable } from '@/core/api/dictionaries'
import { getNowDay } from '@/core/date'
import { toast } from '@/core/feedback'
import { toFen } from '@/core/money'
import { open } from '@/core/navigation'
import { flag } from '@/core/number'

const QUIET_TIME = 300

/** A recharge while it is being typed: what it comes to, and the bill that goes with it. */
export function useRecharge(kind: MeterKind, id: string, meter: () => MeterDetail | undefined, roomId?: string) {
  const room = computed(() => meter()?.roomList?.find(one => one.id === roomId))
  const form = reactive<{ chargeType: ChargeType; amount?: number | null; comment: string; wantsBill?: boolean }>({
    chargeType: ChargeType.money,
    comment: '',
  })
  const bill = shallowRef<BillDraft>()
  const deptId = () => meter() && (meter()?.deptId ?? '')
  const billing = useDecision(billWithRecharge(kind), deptId)
  const payFirst = useDecision(payBeforeRecharge(kind), deptId)
  const mayBill = computed(() => !payFirst.value.isOn && (form.amount ?? 0) >= 0)
  const isBilled = computed(() => {
    const { isOn, isLocked } = billing.value
    // It may have been chosen before the company settled it.
    return mayBill.value && (isLocked ? isOn : (form.wantsBill ?? isOn))
  })

  /** What is to be worked out; nothing where the vendor keeps the price. */
  const question = () =>
    form.amount && meter()?.brand !== Brand.painuo ? [form.amount, form.chargeType].join('/') : ''
  /** The question that the typing has come to rest on. */
  const asked = ref('')
  let timer: ReturnType<typeof setTimeout> | undefined
  onScopeDispose(() => clearTimeout(timer))
  // Where nothing is worked out, another amount needs another bill all the same.
  watch([question, () => form.amount], ([now]) => {
    bill.value = undefined
    clearTimeout(timer)
    timer = setTimeout(() => (asked.value = now), QUIET_TIME)
  })
  const answer = useLookup(
    () => asked.value,
    (isAsked, options) => {
      const { amount, chargeType } = form
      return isAsked && amount
        ? calculateRecharge[kind]({ ...ofMeter(kind, id), amount, chargeType }, options)
        : undefined
    },
  )
  const present = computed(() => (asked.value === question() ? answer.value : undefined))
  const isCalculating = computed(() => !!question() && !present.value)
  const calculated = computed(() => present.value?.data)

  /** What the amount comes to counts once that is known. */
  const problemOf = ({ chargeType, amount }: Pick<typeof form, 'chargeType' | 'amount'>) =>
    meter() && amountProblem(kind, meter()!, chargeType, amount, isCalculating.value ? 1 : calculated.value?.amount)
  const { check } = useForm(form, () => [
    { field: 'amount', message: problemOf(form) ?? '', test: typed => !problemOf(typed) },
  ])
  watch(meter, useKeptDraft(`recharge/${kind}/${id}/${roomId ?? ''}`, form), { once: true })

  /** False once the user has been told what is missing. */
  function hasAmount(): boolean {
    if (!isCalculating.value) return check('amount')
    toast('数据加载中...')
    return false
  }

  function order(): RechargeOrder {
    const amounts = [form.amount ?? 0, calculated.value?.amount]
    const [feeAmount = 0, chargeAmount] = form.chargeType === ChargeType.money ? amounts : amounts.toReversed()
    const { chargeType, comment } = form
    return {
      ...ofMeter(kind, id),
      chargeType,
      feeAmount,
      chargeAmount,
      comment,
      isGenBill: flag(isBilled.value),
      subHouseList: roomId ? { id: roomId, name: room.value?.roomName ?? '' } : undefined,
    }
  }

  const subjects = useAnswer(options =>
    kind === 'water' ? listEnableDictByLable({ lable: 'FEESUBJECT' }, options) : undefined,
  )
  /** For a gateway that names none: water is billed by its kind. */
  function usualSubject() {
    const name = waterSubjects[meter()?.meterType as WaterKind]
    const subject = subjects.value?.data?.flatMap(group => group.metaList).findLast(one => one.name === name)
    return subject && { feeSubjectId: subject.id, feeSubjectName: subject.name }
  }

  /** The bill that was confirmed last, and the lines and the remark that had been proposed for it. */
  let last: { confirmed: BillDraft; lines: LineDraft[]; proposed: string } | undefined

  /** Another amount proposes other lines, and a remark that tells of these. All else was entered for the bill itself. */
  function confirmedAnew(feeList: LineDraft[], proposed: string): BillDraft | undefined {
    if (!last) return undefined
    const { confirmed, lines } = last
    const [{ feeList: before, ...bill }] = confirmed.bills as [PayerDraft]
    const surcharges = new Set(lines.slice(1).map(line => line.feeSubjectId))
    const added = before.slice(1).filter(line => !surcharges.has(line.feeSubjectId))
    const comment = confirmed.comment === last.proposed ? proposed : confirmed.comment
    return { ...confirmed, bills: [{ ...bill, feeList: [...feeList, ...added] }], comment }
  }

  async function editBill() {
    if (!hasAmount()) return
    form.wantsBill = true
    const known = calculated.value?.feeItemList
    const [main, ...added] = known?.length
      ? linesOf(kind, known)
      : [{ ...blankLine(), feeAmount: toFen(order().feeAmount) }]
    const feeList = [{ ...main!, ...(!main!.feeSubjectId && usualSubject()) }, ...added]
    const {
      houseId,
      renterPaymentType: paymentAccountType = 1,
      renterPaymentNo: paymentAccount = '',
      renterBank: bankName = '',
    } = meter()!
    // The rooms of a water meter may come without those who rent them; then the meter's tenant pays.
    const renter = kind === 'water' && !room.value?.renterName ? meter()! : (room.value ?? meter()!)
    const { renterName: payerName = '', renterPhone: payerPhone = '' } = renter
    const payer = { payerName, payerPhone, paymentAccountType, paymentAccount, bankName }
    const own = { houseId, feeList, ...payer }
    // A water bill's remark is what its first line says.
    const comment = (kind === 'water' && main!.description) || ''
    const offered = { ...newDraft(getNowDay(), [newBill(getNowDay(), own)]), renter: payer, comment }
    const draft = bill.value ?? confirmedAnew(feeList, comment) ?? offered
    const query = { kind, meterId: id, roomId, deptId: deptId(), genBillUnEditFlag: Number(billing.value.locksSubject) }
    const confirmed = await open('pages/smart-meter/add-bill-meter', query, draft)
    if (!confirmed) return
    bill.value = confirmed
    last = { confirmed, lines: feeList, proposed: comment }
  }

  return { room, form, calculated, bill, billing, payFirst, mayBill, isBilled, hasAmount, order, editBill }
}
