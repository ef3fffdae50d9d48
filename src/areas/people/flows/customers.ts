import { toast, withLoading } from '@/core/feedback'
import { isOk, type Envelope } from '@/core/request'
import { withoutMasked } from '@/core/text'
import { enterpriseMemberview, tenantMemberview } from '../api/customers'

async function load<Customer extends object>(request: Promise<Envelope<Customer>>): Promise<Customer | undefined> {
  const reply = await withLoading(
    request.catch(() => undefined),
    '加载中...',
  )
  const customer = isOk(reply) ? reply?.data : undefined
  // A refusal has said why.
  if (!customer && (!reply || isOk(reply))) toast('带入信息失败！')
  return customer && withoutMasked(customer)
}

/** A former customer's whole record, for a form to take over. */
export const loadMember = (id: string) => load(tenantMemberview({ id }))
export const loadCompany = (id: string) => load(enterpriseMemberview({ id }))
