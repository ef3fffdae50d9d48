/*
 * Answers the requests to add, delete, open and sign supplementary agreements on tenants' and
 * owners' contracts. An agreement stores its party and contract id, and from these come the
 * contract, the rights and the signing functions that apply to it. Adding and deleting check the
 * rights before they write anything, and leave a note on the contract afterwards.
 */
import {
  deleteAgreement,
  getAgreementUrl,
  inviteToSignAgreement,
  saveSupplementaryAgreement,
  sendAgreementSms,
} from '@/areas/contracts/api'
import { agreementRefusal } from '@/areas/contracts/rules/agreements'
import { parties } from '@/areas/contracts/rules/parties'
import { requireRight } from '../../checks'
import { answer, fail, ownRecord, type Context } from '../../context'
import { auditStatusOf } from '../approvals/state'
import { contactOf, customerOf } from '../people/customers'
import { phoneFor } from '../people/phones'
import { documentLink, textOf } from '../signing/actions'
import { findTemplate } from '../signing/templates'
import { noteOnContract } from './history'
import { contractToSee, kinds } from './kinds'
import { addAgreement, agreementSigning, documentOf } from './supplements'

/**
 * Looks up the contract as well, so an agreement can be reached only by someone who may see the
 * contract it belongs to.
 */
function find(context: Context, id: string) {
  const agreement = ownRecord(context, context.store.contractAgreements.get(id), '补充协议不存在')
  const { party, contractId } = agreement
  const contract = contractToSee(context, party, contractId)
  return {
    agreement,
    party,
    contract,
    document: documentOf(context.store, agreement),
    rights: parties[party].agreementRights,
  }
}

export const agreementHandlers = [
  answer(saveSupplementaryAgreement, ({ templateId, bizId, bizType }, context) => {
    const { store, me } = context
    // Whatever isn't the owners' type counts as a tenant's, and the contract is then sought among
    // the tenants' alone.
    const party = bizType === parties.owner.bizType ? 'owner' : 'tenant'
    const contract = contractToSee(context, party, bizId)
    requireRight(context, parties[party].agreementRights.add)
    const status = kinds[party].statusOf(store, contract)
    const refusal = agreementRefusal(party, { status, auditStatus: auditStatusOf(store, bizId) })
    if (refusal) fail(refusal)
    const { id } = addAgreement(store, party, contract, templateId)
    // The agreement has to be stored first, since the invitation finds it by its new id.
    agreementSigning[party].invite(context, { id, isSendSignUrlSms: 1 })
    noteOnContract(store, party, contract, me.employee.empId, `添加了《${findTemplate(templateId).name}》`)
  }),

  answer(deleteAgreement, ({ id }, context) => {
    const { store, me } = context
    const { agreement, party, contract, document, rights } = find(context, id)
    requireRight(context, rights.remove)
    // Signing is withdrawn while the agreement still exists. The note below can still name the
    // template, because the document was fetched before the removal.
    agreementSigning[party].withdraw(store, id)
    store.contractAgreements.remove(agreement)
    noteOnContract(
      store,
      party,
      contract,
      me.employee.empId,
      `作废并删除了《${findTemplate(document.templateId).name}》`,
    )
  }),

  answer(getAgreementUrl, ({ id }, context) => {
    const { document, rights } = find(context, id)
    requireRight(context, [rights.view, rights.share])
    return documentLink(context.store, textOf(context.store, document))
  }),

  answer(inviteToSignAgreement, ({ id, isResign }, context) => {
    const { agreement, party, document } = find(context, id)
    // Only an unsigned document leads to an invitation. Once it is signed, the answer merely tells
    // who the signer is.
    if (!document.signedAt) return agreementSigning[party].invite(context, { id, isResign })
    const { name, phone } = contactOf(customerOf(context.store, agreement))
    return { signerName: name, signerPhone: phoneFor(context.me, party, phone) }
  }),

  answer(sendAgreementSms, ({ id }, context) => {
    agreementSigning[find(context, id).party].invite(context, { id, isSendSignUrlSms: 1 })
  }),
]
