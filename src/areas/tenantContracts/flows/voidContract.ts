import { checkRenterContractVoidable, voidTenantContract } from '../api/contracts'
import { getRenterContractVoidInfo } from '../api/operations'
import { chooseRecord } from '@/components/pickers/chooseRecord'
import { emitEvent } from '@/core/events'
import { toast } from '@/core/feedback'
import { answerOf, okReply } from '@/core/request'
import { hasMark } from '@/core/session'
import { ask, notice } from '@/components/overlay/dialogs'

export interface VoidableContract {
  contractId: string
  /** Whose contract it is: a name and number, as the user knows them. */
  party: string
}

export const VOID_SUBMITTED = '作废申请已提交，审批通过后将自动作废'

const askAboutOriginal = () =>
  chooseRecord<0 | 1>({
    title: '是否同时还原原合同？',
    choices: [
      { value: 1, title: '作废并还原原合同', lines: ['原合同恢复生效，房源仍由原合同占用'] },
      { value: 0, title: '仅作废本合同', lines: ['原合同保持已结束，房源变为空置'] },
    ],
  })

/** Declares a tenant contract void, after asking why. True when it is, or when it will be once that is approved. */
export async function voidContract(contract: VoidableContract): Promise<boolean> {
  if (!hasMark('mk_contract_tenant_zf')) {
    await notice('您暂无作废租客合同的权限，请联系管理员')
    return false
  }
  const id = contract.contractId
  const [info, isAllowed] = await Promise.all([
    // Where this is refused, the check beside it alone decides.
    answerOf(getRenterContractVoidInfo({ id }, { silent: true })),
    okReply(checkRenterContractVoidable({ id })),
  ])
  if (!info || !isAllowed) return false
  if (info.data?.type) {
    toast('换房退租无法作废')
    return false
  }
  const isReductionOriginal = info.data?.isCanReductionOriginal ? await askAboutOriginal() : 0
  if (isReductionOriginal === undefined || isReductionOriginal === null) return false
  const reason = await ask({
    icon: 'warning',
    title: '确定要作废该租客合同吗？',
    tips: `${contract.party}\n已收的款项不会自动退还，请先确认是否需要退款`,
    danger: '确认作废',
    recordId: id,
    input: { type: 'textarea', placeholder: '请输入作废原因', required: '请输入作废原因' },
    async submit(invalidReason) {
      const reply = await okReply(voidTenantContract({ id, invalidReason, isReductionOriginal }))
      if (reply) toast(reply.data?.auditFlag === 1 ? VOID_SUBMITTED : '作废成功')
      return reply !== undefined
    },
  })
  if (reason === undefined) return false
  emitEvent('refreshContractList')
  return true
}
