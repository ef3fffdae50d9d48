/*
 * Turns the terms of a contract into the paper shown for signing: the signer, labelled facts and,
 * where signing is over, the reason.
 */
import { formatPeriod } from '@/core/date'
import { formatRent, formatYuan } from '@/core/money'
import type { Store } from '../../store'
import { placeOf } from '../houses/whereabouts'
import { customerOf } from '../people/customers'
import type { Terms } from '../tenantContracts/model'
import type { Paper } from './actions'

/** What the documents of tenants and of owners both say; `role` is what the other party is called. */
export function contractPaper(
  store: Store,
  contract: Terms & { tenantId: string; number: string; ended?: object },
  role: string,
  roomIds: string[],
): Paper {
  const signer = customerOf(store, contract)
  // `ended` is tested before `isSigned`, so a signed contract that has ended is reported as ended.
  // Without rooms the joined address is empty and shows as "-".
  return {
    tenantId: contract.tenantId,
    signer,
    facts: [
      ['合同编号', contract.number],
      [role, signer.name],
      ['房屋', roomIds.map(id => placeOf(store, id).fullAddress).join('、') || '-'],
      ['期限', formatPeriod(contract.begin, contract.end)],
      ['租金', formatRent(contract.price)],
      ['押金', formatYuan(contract.deposit)],
    ],
    closed: contract.ended ? '合同已失效' : contract.isSigned ? '合同已签署，无需再次签字' : undefined,
  }
}
