import { toast, withLoading } from '@/core/feedback'
import { okReply } from '@/core/request'
import type { Envelope } from '@/core/request'
import { enterpriseMemberview, tenantMemberview } from '../api/customers'

async function load<Customer>(request: Promise<Envelope<Customer>>): Promise<Customer | undefined> {
  const customer = (await withLoading(okReply(request), '加载中...'))?.data
  if (!customer) toast('带入信息失败！')
  return customer
}

/** A former customer's whole record, for a form to take over. */
export const loadMember = (id: string) => load(tenantMemberview({ id }))
export const loadCompany = (id: string) => load(enterpriseMemberview({ id }))
