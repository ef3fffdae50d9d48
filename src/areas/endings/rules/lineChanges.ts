import type { LineRights } from '@/areas/fees/rules/lineRights'
import type { QuitLine, QuitRequest } from '../api'
import { fromStanding } from './settlement'

const isOfKind = (one: QuitLine, other: QuitLine) =>
  one.feeSubjectId === other.feeSubjectId && one.feeDirection === other.feeDirection
// A meter runs on while the form is open, so its balance is the same line at any amount.
export const isSameLine = (one: QuitLine, other: QuitLine) =>
  one.belongingMeterId || one.belongingDeviceType
    ? one.belongingMeterId === other.belongingMeterId && one.belongingDeviceType === other.belongingDeviceType
    : isOfKind(one, other) && one.amount === other.amount

/**
 * Why `sent` can't have been made of the `worked` out lines with these rights; empty when it can.
 * `freeAmounts`: without the right to edit, only subject and direction are fixed.
 */
export function forbiddenChange(
  worked: readonly QuitLine[],
  sent: readonly QuitLine[],
  rights: LineRights,
  freeAmounts = false,
): string {
  const missing = [...worked]
  const finds = (matches: (line: QuitLine) => boolean) => {
    const index = missing.findIndex(matches)
    return index >= 0 && missing.splice(index, 1).length > 0
  }
  const isEditOf = (line: QuitLine) => (one: QuitLine) => rights.edit || (freeAmounts && isOfKind(one, line))
  for (const line of sent.filter(line => !line.autoGenFee && !finds(one => isSameLine(one, line)))) {
    if (line.systemFul && !finds(isEditOf(line))) return '退租自动生成的费用不支持修改，请重新计算'
    if (!line.systemFul && !(rights.addList as number[]).includes(line.feeDirection)) return '不支持添加该类费用'
  }
  return missing.length && !rights.delete ? '退租自动生成的费用不支持删除，请重新计算' : ''
}

const isBalance = (line: QuitLine) => Boolean(line.belongingMeterId || line.belongingDeviceType)

/**
 * The lines of an earlier request with its edits, and with the balances as they are now. Undefined once anything was
 * paid or billed since, because those lines would then settle the wrong sum.
 */
export function linesAsLeft(
  { billDetails, originalQuitBill }: Pick<QuitRequest, 'billDetails' | 'originalQuitBill'>,
  worked: readonly QuitLine[],
): QuitLine[] | undefined {
  const gistOf = (lines: readonly QuitLine[] = []) =>
    lines.flatMap(line => (isBalance(line) ? [] : [line.feeSubjectId, line.feeDirection, line.amount])).join()
  if (!billDetails || gistOf(originalQuitBill?.quitBillInfoList) !== gistOf(worked)) return undefined
  return [...billDetails.filter(line => !isBalance(line)), ...worked.filter(isBalance)]
}

/**
 * What a refused request settles when it is sent again: its own lines as long as nothing has changed since, otherwise
 * the new ones with those that staff had added.
 */
export function linesAfterRefusal(
  { billDetails = [], originalQuitBill }: Pick<QuitRequest, 'billDetails' | 'originalQuitBill'>,
  worked: readonly QuitLine[],
): { lines: QuitLine[]; isWhole: boolean } {
  const left = originalQuitBill && linesAsLeft({ billDetails, originalQuitBill }, worked)
  const added = fromStanding(billDetails).filter(line => line.systemFul === false || line.autoGenFee)
  const lines = left ?? [...worked.map(line => ({ ...line, systemFul: true })), ...added]
  const isKept = (one: QuitLine) => isBalance(one) || lines.some(line => isSameLine(line, one))
  return { lines, isWhole: billDetails.every(isKept) && lines.length === billDetails.length }
}
