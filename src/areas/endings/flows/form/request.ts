/*
 * Turns what the parts of the quit form hold into one `QuitRequest`, without asking or saving
 * anything itself. Fields, payee and application come from the form's state, lines and ways of
 * handling from the two settlements, and the handover ready-made from the caller. `has` and the
 * variant decide which parts go along; the owner's side goes only when it has lines. Later spreads
 * overwrite earlier ones, so the corrections have to stay below the fields that they correct.
 */
import { paymentOf } from '@/areas/fees/flows/paymentOf'
import { toPayInfo } from '@/areas/fees/rules/payment'
import { idsOf } from '@/areas/handover/rules/record'
import { withoutCard } from '@/areas/people/rules/payee'
import { normalizeCertificateNo } from '@/core/certificate'
import { pick } from '@/core/copy'
import type { IdName } from '@/core/endpoint'
import { toYuan } from '@/core/money'
import type { PayInfo, QuitRequest } from '../../api'
import { APPLICATION_MARK, HandledBy, Handling } from '../../codes'
import type { SettlementSide } from '../useSettlement'
import type { QuitState } from './state'
import type { QuitLines } from './useLines'
import { handledFields, payeeFields, type QuitFieldsState } from './useQuitFields'

/** It always goes along, empty where no money changes hands now. */
const payInfoOf = ({ handling, payment }: SettlementSide): PayInfo =>
  handling === Handling.offline ? toPayInfo(paymentOf(payment)) : {}
/** Pickers of employees name these twice. */
const toNotifier = (employee: IdName) => ({ ...employee, empId: employee.id, empName: employee.name })

/** What the form sends. */
export function toRequest(
  { variant, entry, reasons, has }: QuitState,
  { form, payee: { value: payee }, application }: QuitFieldsState,
  { own, owner, worked }: QuitLines,
  propertyDelivery: QuitRequest['propertyDelivery'],
): QuitRequest {
  const { files, notifiers, isNeedCleanFee, cleanFee, templateId } = form
  const renterPayMethodType = has('handling') ? own.handling : undefined
  // An amount that is still in the form counts as 0 once `isNeedCleanFee` is off, just as
  // `withFees` counts it for the lines. Without the cleaning part both keys are missing.
  const cleaning = has('cleaning') ? { isNeedCleanFee, cleanFee: toYuan(isNeedCleanFee ? cleanFee : 0) } : {}
  // The same choice as for `quitApplyId` in `workOut`, so the quit is saved under the application
  // for which its lines were worked out.
  const applicationId = application.value?.id ?? entry.roomQuitId
  const isSendConfirm = has('confirmation') ? form.isSendConfirm : 0
  // Shared by both bills below, which therefore differ only in their lines: `own.lines` as people
  // left them, against `detailList` as the back end answered.
  const bill = { ...cleaning, predictTime: form.predictTime, renterPayMethodType }
  // Undefined until lines have been worked out; the original bill then gets an empty list.
  const answer = worked.value?.answer
  return {
    ...pick(form, ['terminateType', 'quiteDate', 'predictTime', 'quiteReason', 'quiteComment']),
    ...pick(form, handledFields),
    ...pick(payee, payeeFields),
    ...withoutCard(payee),
    // Whoever was entrusted before the tenant came in person is out of sight.
    ...(form.handleMethodFlag === HandledBy.tenant && { entrustUserName: '', entrustPhone: '' }),
    ...(payee.paymentIdNo && { paymentIdNo: normalizeCertificateNo(payee.paymentIdNo, payee.paymentIdType) }),
    id: entry.id,
    contratBreakId: entry.contratBreakId,
    cancelArrVal: reasons.nameOf(form.quiteReason),
    fileIds: has('files') ? idsOf(files) : undefined,
    isSendConfirm,
    templateId: isSendConfirm ? templateId : undefined,
    ...(has('notifiers') && {
      notifyUserIdList: notifiers.map(one => one.id),
      selectUserRows: notifiers.map(toNotifier),
    }),
    propertyDelivery,
    extraScene: applicationId ? { bizId: applicationId, mark: APPLICATION_MARK } : undefined,
    ...(variant.editLines && {
      renterPayMethodType,
      billDetails: own.lines,
      renterPayInfo: payInfoOf(own),
      badDebtReason: own.handling === Handling.badDebt ? own.badDebtReason : undefined,
      otherAllocationList: answer?.otherAllocationList,
      actualQuitBill: { ...bill, quitBillInfoList: own.lines },
      originalQuitBill: { ...bill, quitBillInfoList: answer?.detailList ?? [] },
    }),
    ...(owner.lines.length > 0 && {
      ownerBillDetails: owner.lines,
      ownerPayMethodType: owner.handling,
      ownerPayInfo: payInfoOf(owner),
      ownerPayMethodRemark: owner.handling === Handling.badDebt ? owner.badDebtReason : undefined,
    }),
  }
}
