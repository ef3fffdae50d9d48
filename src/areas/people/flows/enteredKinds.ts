import { turnTo } from '@/components/form/turnTo'
import { chosenIn } from '@/components/form/typed'
import { update } from '@/core/copy'
import { AccountKind } from '../codes'
import { payeePatch, readPayee, type PayeeLayout } from '../rules/payee'

/** A number has just been typed: it stays of the kind that the form shows now, whatever becomes usual. */
export function settleKind<Form extends object>(form: Form, kind: keyof Form & string): void {
  update<object>(form, { [kind]: form[kind] })
}

/** What is wrong with a number that was entered for another kind than the one that is prescribed by now. */
export function outdatedKind<Form extends object>(form: Form, kind: keyof Form & string): string {
  const entered = chosenIn(form, kind)
  return entered && Number(entered) !== Number(form[kind]) ? '类型已变更，请重新填写号码' : ''
}

/**
 * Each kind of account has a number of its own, and a slip to another kind loses none of them, as long as it is the same
 * person's. One whose bank nobody knows stays: it may have been typed for the kind that is chosen now.
 */
export function turnAccount(record: object, layout: PayeeLayout, before: unknown, to: unknown): void {
  const { name, accountNo, bank } = readPayee(record, layout)
  const isOfCard = Number(before) === AccountKind.bankCard && !!bank
  const blank = payeePatch({ accountNo: isOfCard ? '' : accountNo, bank: '', branch: '' }, layout)
  const keyOf = (kind: unknown) => `${name ?? ''}/${Number(kind)}`
  turnTo<object>(record, keyOf(before), keyOf(to), blank)
}
