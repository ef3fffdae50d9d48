import type { Agreement as AgreementEntry } from '@/areas/contracts/api'
import { AgreementStatus, type Party } from '@/areas/contracts/codes'
import { parties } from '@/areas/contracts/rules/parties'
import { TemplateType } from '@/areas/signing/codes'
import { formatPeriod } from '@/core/date'
import type { Store } from '../../store'
import { customerOf } from '../people/customers'
import { signable } from '../signing/actions'
import { findTemplate } from '../signing/templates'
import { anyContract } from './find'
import type { Agreement, AnyContract } from './model'

const signingFor = (party: Party) =>
  signable(`${party}Agreement`, {
    templateType: TemplateType.supplement,
    phoneOf: party,
    paperOf(store, id) {
      const agreement = store.contractAgreements.get(id)
      if (!agreement) return undefined
      const { tenantId, facts, contractId } = agreement
      const contract = anyContract(store, contractId)
      const closed = !contract || contract.ended ? '原合同已失效' : undefined
      return { tenantId, facts, signer: customerOf(store, agreement), closed }
    },
  })

export const agreementSigning = { tenant: signingFor('tenant'), owner: signingFor('owner') }

export const documentOf = (store: Store, { id, party }: Agreement) => agreementSigning[party].signingOf(store, id)!

/** Makes the agreement and its document, which then waits for the signature. */
export function addAgreement(store: Store, party: Party, contract: AnyContract, templateId: string): Agreement {
  const { id: contractId, tenantId, customerId } = contract
  const facts: Agreement['facts'] = [
    ['原合同编号', contract.number],
    [parties[party].name, customerOf(store, contract).name],
    ['原合同期限', formatPeriod(contract.begin, contract.end)],
  ]
  const agreement = store.contractAgreements.add({ id: store.newId(), tenantId, party, contractId, customerId, facts })
  agreementSigning[party].send(store, { id: agreement.id, templateId })
  return agreement
}

/** A view's `contractAddAgreementList`. */
export const agreementsOf = (store: Store, contractId: string): AgreementEntry[] =>
  store.contractAgreements.by('contract', contractId).map(agreement => {
    const { templateId, signedAt } = documentOf(store, agreement)
    return {
      id: agreement.id,
      templateName: findTemplate(templateId).name,
      status: signedAt ? AgreementStatus.signed : AgreementStatus.toSign,
      addAgreementSignDate: signedAt,
    }
  })
