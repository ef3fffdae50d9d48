import type { Principal } from '../api/customers'

const agentFields = ['managerName', 'managerPhone', 'principalIdNo'] as const

/** Whether somebody else signs by now than whoever came with the record: neither name nor number is theirs. */
export const isOtherAgent = (present: Principal, former: Principal = {}): boolean =>
  Boolean(former.managerName) && !agentFields.some(field => former[field] && former[field] === present[field])
