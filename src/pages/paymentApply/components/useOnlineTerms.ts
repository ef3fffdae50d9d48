import type { AgentPayTerms } from '@/areas/payments/api/applications'
import { splitPayable, suggestBankRemark, withoutTaken } from '@/areas/payments/flows/applications'
import { deciding } from '@/areas/payments/flows/sending'
import { useChoices } from '@/components/form/useChoices'
import { useForm } from '@/components/form/useForm'
import { useLookup } from '@/components/form/useLookup'
import { useSubmit } from '@/components/form/useSubmit'
import { useScreen } from '@/core/navigation'
import type { Envelope } from '@/core/request'

interface Options {
  application: { id: string }
  send(terms: Required<AgentPayTerms>): Promise<Envelope>
  /** What keeps it from being sent, before the terms are looked at. */
  lacksWallet?(): boolean
  /** True unless the wallet says otherwise. */
  offersRemark?(): boolean
  needsRemark?(): boolean
}

/** The terms on which applications are handed to the agent payment, and the save that ends the screen. */
export function useOnlineTerms({ application, send, lacksWallet, offersRemark, needsRemark }: Options) {
  const { finish } = useScreen()
  const suggested = useLookup(
    () => ((offersRemark?.() ?? true) ? application.id : ''),
    (id, options) => (id ? suggestBankRemark(id, options) : undefined),
  )
  const { form: terms } = useChoices<{ isInviteConfirm: number; wallet: string }, { bankRemark: string }>(
    { isInviteConfirm: 1, wallet: '' },
    { bankRemark: () => suggested.value?.data ?? '' },
  )
  const { check } = useForm(terms, [
    { field: 'wallet', message: '请选择钱包账户', test: () => !lacksWallet?.() },
    { field: 'bankRemark', message: '请输入银行附言', when: () => !!needsRemark?.() },
  ])
  const start = deciding(
    () => send({ isInviteConfirm: terms.isInviteConfirm, bankRemark: terms.bankRemark }),
    async () => !(await withoutTaken([application])).length,
  )
  const { busy, submit } = useSubmit(async () => {
    if (!check()) return false
    // Where a colleague was quicker, the refusal says so, and nothing is left to do here.
    if (!(await start()) && (await splitPayable([application])).left.length) return false
    finish()
    return true
  })
  return { terms, busy, submit }
}
