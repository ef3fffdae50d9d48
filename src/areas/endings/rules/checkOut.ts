/*
 * Translates whole requests, single lines and payees between a quit and a check-out, in both
 * directions, so that the same form can serve both. `toCheckOut` and `fromCheckOut` use the line
 * and payee converters here, and each renaming must be kept the same in both directions or a value
 * is lost when a saved check-out is opened again.
 */
import { FeeBearer } from '@/areas/fees/codes'
import { payeeLayouts, payeePatch, readPayee, type PayeeLayout, type QuitPayee } from '@/areas/people/rules/payee'
import { formatDate, parseDate } from '@/core/date'
import type { CheckOutRequest, QuitLine, QuitRequest, StayLine } from '../api'
import { Handling } from '../codes'
import { CertificateKind } from '@/areas/people/codes'

// A check-out says the same as a quit, under names of its own.

export const payeeIn = (record: QuitPayee, layout: PayeeLayout = payeeLayouts.quit): QuitPayee =>
  payeePatch(readPayee(record, layout), layout)

/** A check-out's payee has a code of its own for an enterprise's certificate. */
const CREDIT_CODE = 2
/**
 * Serves both directions with the codes swapped; any other certificate type passes unchanged.
 */
const recoded = (payee: QuitPayee, from: number, to: number): QuitPayee =>
  payee.paymentIdType === from ? { ...payee, paymentIdType: to } : payee

/**
 * The default bearer stands before the spread, so one that the line carries wins.
 */
export const toStayLine = ({ amount, systemFul, ...line }: QuitLine): StayLine => ({
  feeBearer: FeeBearer.occupant,
  ...line,
  feeAmount: amount,
  beginTime: line.beginDate,
  endTime: line.endDate,
  fromSys: systemFul,
})

/**
 * A missing `fromSys` becomes false, which `changesIn` reads as a line that staff added.
 */
export const fromStayLine = ({ feeAmount, beginTime, endTime, fromSys, ...line }: StayLine): QuitLine => ({
  ...line,
  amount: feeAmount,
  beginDate: beginTime ?? line.beginDate,
  endDate: endTime ?? line.endDate,
  systemFul: Boolean(fromSys),
})

export function toCheckOut(quit: QuitRequest): CheckOutRequest {
  // Fields are picked by name: a new one in `QuitRequest` isn't sent until it is listed here.
  const { id, terminateType, quiteReason, badDebtReason, isSendConfirm, templateId, resubmit, extraScene } = quit
  return {
    ...{ id, terminateType, quiteReason, badDebtReason, isSendConfirm, templateId, resubmit, extraScene },
    propertyDelivery: quit.propertyDelivery,
    otherAllocationList: quit.otherAllocationList,
    actualEndTime: parseDate(quit.quiteDate)!.getTime(),
    quitComment: quit.quiteComment,
    annexIdList: quit.fileIds,
    checkinQuitPayMethodType: quit.renterPayMethodType,
    feeList: (quit.billDetails ?? []).map(line => ({ isOccur: 0, ...toStayLine(line) })),
    payInfo: quit.renterPayInfo ?? {},
    payeeInfo:
      quit.renterPayMethodType === Handling.offline
        ? {}
        : recoded(payeeIn(quit, payeeLayouts.checkOut), CertificateKind.creditCode, CREDIT_CODE),
  }
}

export function fromCheckOut(
  request: Omit<CheckOutRequest, 'payInfo' | 'payeeInfo'> & Partial<CheckOutRequest>,
): QuitRequest {
  const { actualEndTime, quitComment, annexIdList, checkinQuitPayMethodType, feeList, payInfo, payeeInfo, ...same } =
    request
  // The payee's fields come after `same` and win over equal names in it. Without `payeeInfo` they
  // are read from an empty record.
  return {
    ...same,
    ...recoded(payeeIn(payeeInfo ?? {}), CREDIT_CODE, CertificateKind.creditCode),
    quiteDate: formatDate(actualEndTime),
    quiteComment: quitComment,
    fileIds: annexIdList,
    renterPayMethodType: checkinQuitPayMethodType,
    billDetails: (feeList ?? []).map(fromStayLine),
    renterPayInfo: payInfo,
  }
}
