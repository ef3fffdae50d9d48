/*
 * Lets a tenant contract be sent out for signature and previewed beforehand. `tenantSigning` says
 * how the paper is made and what happens once it is signed; the handlers settle who may ask and
 * then pass the request on to it.
 */
import { inviteToSignRenterContract, previewEContract } from '@/areas/signing/api'
import { TemplateType } from '@/areas/signing/codes'
import type { Mark } from '@/core/marks'
import { requireRight } from '../../checks'
import { answer } from '../../context'
import { refuseUnderApproval, takesPart } from '../approvals/state'
import { markSigned } from '../contracts/signed'
import { signable } from '../signing/actions'
import { contractPaper } from '../signing/contractFacts'

export const tenantSigning = signable('tenantContract', {
  templateType: TemplateType.tenantContract,
  phoneOf: 'tenant',
  // An id that isn't in the store yields undefined instead of a paper.
  paperOf(store, id) {
    const contract = store.tenantContracts.get(id)
    return contract && contractPaper(store, contract, '承租方', contract.roomIds)
  },
  onSigned: (store, id) => markSigned(store, 'tenantContract', store.tenantContracts.get(id)!),
})

/** Whoever draws up a contract sees it through to its signature. */
const drafting: Mark[] = ['mk_contract_tenant_yqqz', 'mk_contract_tenant_tjdfyht', 'mk_contract_tenant_moretjdfyht']

export const tenantSigningHandlers = [
  answer(inviteToSignRenterContract, (query, context) => {
    // The checks run before anything is sent: first the right, then that no approval is pending.
    const { store } = context
    requireRight(context, [...drafting, 'mk_contract_tenant_zkht_txrlyz'])
    refuseUnderApproval(store, query.id, '合同正在审批中，不可邀请签字')
    // What was filled in with the contract goes out with its first document, which may have waited for an approval.
    const isOut = tenantSigning.signingOf(store, query.id)
    const customParamList = isOut ? undefined : store.tenantContracts.get(query.id)?.customParamList
    // The query is spread last, so a `customParamList` in the request replaces the one stored with
    // the contract.
    return tenantSigning.invite(context, { customParamList, ...query })
  }),
  answer(previewEContract, (query, context) => {
    // Whoever takes part in the contract's approval may preview it without holding any of these
    // marks.
    if (!takesPart(context, query.contractId)) requireRight(context, [...drafting, 'mk_contract_tenant_yldy'])
    return tenantSigning.preview(context, query)
  }),
]
