import type { Mark } from '@/core/marks'
import type { Party } from '../codes'

type Right = 'see' | 'edit' | 'addFile' | 'removeFile'
type AgreementRight = 'add' | 'view' | 'share' | 'remove'

interface PartyRules {
  name: string
  /** As `bizType` of an agreement and `contractType` of a template. */
  bizType: 1 | 2
  /** As `bizScene` of custom fields. */
  bizScene: number
  followUps: 'contractTenant' | 'contractOwner'
  /** Any of the marks will do. */
  rights: Record<Right, Mark[]>
  agreementRights: Record<AgreementRight, Mark>
  /** The states in which an agreement can be added. */
  inForce: number[]
}

const editsOwners: Mark[] = ['mk_contract_owner_bg', 'mk_contract_owner_tjht']

/** All that tells tenants' contracts from owners' in the pieces that they share. */
export const parties: Record<Party, PartyRules> = {
  tenant: {
    name: '租客',
    bizType: 1,
    bizScene: 2,
    followUps: 'contractTenant',
    rights: {
      see: ['mk_contract_renter', 'mk_contract_tenant_ck'],
      edit: ['mk_contract_tenant_cz', 'mk_contract_tenant_tjdfyht', 'mk_contract_tenant_moretjdfyht'],
      addFile: ['mk_contract_tenant_tjfj'],
      removeFile: ['mk_contract_tenant_scfj'],
    },
    agreementRights: {
      add: 'mk_contract_tenant_tjbcxy',
      view: 'mk_contract_tenant_yl',
      share: 'mk_contract_tenant_xz',
      remove: 'mk_contract_tenant_zfbsc',
    },
    inForce: [2, 3, 4, 5],
  },
  owner: {
    name: '业主',
    bizType: 2,
    bizScene: 3,
    followUps: 'contractOwner',
    rights: {
      see: ['mk_contract_owner', 'mk_contract_owner_ck'],
      edit: editsOwners,
      addFile: editsOwners,
      removeFile: editsOwners,
    },
    agreementRights: {
      add: 'mk_contract_owner_tjbcxy',
      view: 'mk_contract_owner_yl',
      share: 'mk_contract_owner_xz',
      remove: 'mk_contract_owner_zfbsc',
    },
    inForce: [2, 3, 4],
  },
}
