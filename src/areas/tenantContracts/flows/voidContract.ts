import { voidTenantContract } from '../api/contracts'
import { toast } from '@/core/feedback'
import { okReply } from '@/core/request'
import { hasMark } from '@/core/session'
import type { Audited } from '@/areas/approvals/rules/audit'
import { voidRefusal } from '../rules/contractGuards'
import { ask, notice } from '@/components/overlay/dialogs'

export interface VoidableContract extends Audited {
  contractId: string
  auditingAllowObsolete?: number
  /** Whose contract it is: a name and number, as the user knows them. */
  party: string
}

/** Declares a tenant contract void, after asking why. True when it is, or when it will be once that is approved. */
export async function voidContract(contract: VoidableContract): Promise<boolean> {
  if (!hasMark('mk_contract_tenant_zf')) {
    await notice('您暂无作废租客合同的权限，请联系管理员')
    return false
  }
  const refusal = voidRefusal(contract)
  if (refusal) {
    toast(refusal)
    return false
  }
  const reason = await ask({
    icon: 'warning',
    title: '确定要作废该租客合同吗？',
    tips: contract.party,
    confirmText: '确认作废',
    danger: true,
    input: { type: 'textarea', placeholder: '请输入作废原因', required: '请输入作废原因' },
    async submit(invalidReason) {
      const reply = await okReply(voidTenantContract({ id: contract.contractId, invalidReason }))
      if (reply) toast(reply.data?.auditFlag === 1 ? '作废申请已提交，审批通过后将自动作废' : '作废成功')
      return reply !== undefined
    },
  })
  return reason !== undefined
}
