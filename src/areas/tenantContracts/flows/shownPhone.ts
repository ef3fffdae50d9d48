import { maskPhone } from '@/core/phone'
import { hasMark } from '@/core/session'

/** A tenant's number, as far as the user may see it. */
export const shownPhone = (phone: string | undefined): string =>
  (hasMark('mk_contract_tenant_zkdh') ? phone : maskPhone(phone)) ?? ''
