import { toast, withLoading } from '@/core/feedback'
import { isOk, type Envelope } from '@/core/request'
import { enterpriseMemberview, tenantMemberview } from '../api/customers'

async function load<Customer>(request: Promise<Envelope<Customer>>): Promise<Customer | undefined> {
  const reply = await withLoading(
    request.catch(() => undefined),
    '加载中...',
  )
  const customer = isOk(reply) ? reply?.data : undefined
  // A refusal has said why.
  if (!customer && (!reply || isOk(reply))) toast('带入信息失败！')
  return customer
}

/** A former customer's whole record, for a form to take over. Masked numbers only tell whether a typed one is theirs. */
export const loadMember = (id: string) => load(tenantMemberview({ id }))
export const loadCompany = (id: string) => load(enterpriseMemberview({ id }))
