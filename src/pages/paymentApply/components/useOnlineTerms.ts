import { reactive } from 'vue'
import type { AgentPayTerms } from '@/areas/payments/api/applications'
import { withoutTaken } from '@/areas/payments/flows/applications'
import { deciding } from '@/areas/payments/flows/sending'
import { useForm } from '@/components/form/useForm'
import { useSubmit } from '@/components/form/useSubmit'
import { useScreen } from '@/core/navigation'
import type { Envelope } from '@/core/request'

interface Options {
  application: { id: string }
  send(terms: Required<AgentPayTerms>): Promise<Envelope>
  /** What keeps it from being sent, before the terms are looked at. */
  lacksWallet?(): boolean
  needsRemark?(): boolean
}

/** The terms on which applications are handed to the agent payment, and the save that ends the screen. */
export function useOnlineTerms({ application, send, lacksWallet, needsRemark }: Options) {
  const { finish } = useScreen()
  const terms = reactive({ isInviteConfirm: 1, bankRemark: '', wallet: '' })
  const { check } = useForm(terms, [
    { field: 'wallet', message: '请选择钱包账户', test: () => !lacksWallet?.() },
    { field: 'bankRemark', message: '请输入银行附言', when: () => !!needsRemark?.() },
  ])
  const start = deciding(
    () => send({ isInviteConfirm: terms.isInviteConfirm, bankRemark: terms.bankRemark }),
    async () => !(await withoutTaken([application])).length,
  )
  const { busy, submit } = useSubmit(async () => {
    if (!check() || !(await start())) return false
    finish()
    return true
  })
  return { terms, busy, submit }
}
