import { getOwnerContractPreviewUrl, inviteToSignOwnerContract } from '@/areas/signing/api'
import { TemplateType } from '@/areas/signing/codes'
import { requireRight } from '../../checks'
import { answer } from '../../context'
import { signable } from '../signing/actions'
import { contractPaper } from '../signing/contractFacts'

export const ownerSigning = signable('ownerContract', {
  templateType: TemplateType.ownerContract,
  phoneOf: 'owner',
  paperOf(store, id) {
    const contract = store.ownerContracts.get(id)
    return contract && contractPaper(store, contract, '委托方', contract.homeId ? [contract.homeId] : [])
  },
  onSigned(store, id) {
    store.ownerContracts.get(id)!.isSigned = true
  },
})

export const ownerSigningHandlers = [
  answer(inviteToSignOwnerContract, (query, context) => {
    requireRight(context, 'mk_contract_owner_yqqz')
    return ownerSigning.invite(context, query)
  }),
  answer(getOwnerContractPreviewUrl, (query, context) => {
    requireRight(context, ['mk_contract_owner_yldy', 'mk_contract_owner_yqqz'])
    return ownerSigning.preview(context, query)
  }),
]
