import { typedIn } from '@/components/form/typed'
import { update } from '@/core/copy'

/** A number has just been typed: it stays of the kind that the form shows now, whatever becomes usual. */
export function settleKind<Form extends object>(form: Form, kind: keyof Form & string): void {
  update<object>(form, { [kind]: form[kind] })
}

/**
 * What is wrong with a number that was entered for another kind than the one that is prescribed by now. `recorded`: the
 * kind that it came with.
 */
export function outdatedKind<Form extends object>(form: Form, kind: keyof Form & string, recorded?: number): string {
  const entered = (typedIn(form) as Partial<Form>)[kind] ?? recorded
  return entered && Number(entered) !== Number(form[kind]) ? '类型已变更，请重新填写号码' : ''
}
