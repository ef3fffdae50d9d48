/*
 * Types the navigation to two contract editing screens by merging them into the `Screens` of the
 * navigation module. It also sends the owner's separate path for custom fields to the shared
 * screen, with `type` set to owner.
 */
import type { CustomFieldValue, ContractInfo } from './api'
import type { CustomFieldConfig } from '@/core/api/configuration'
import type { FileRecord } from '@/core/api/files'
import type { FieldSetting } from '@/core/fieldConfig'
import type { AliasTable } from '@/core/navigation'
import type { Party } from './codes'

export const aliases = {
  'pages/ownerContract/editCustom': { route: 'pages/contract/editCustom', query: { type: 'owner' } },
} as const satisfies AliasTable

export interface ContractEditInput {
  /**
   * `deliveryTime` is omitted first because an intersection could only narrow its type, not widen
   * it to text or number.
   */
  contract: Omit<ContractInfo, 'deliveryTime'> & {
    modelType?: number
    deliveryTime?: string | number
    fileDTOList?: FileRecord[]
  }
  fields: { contractNo?: FieldSetting<unknown>; fileIds?: FieldSetting<unknown> }
}

declare module '@/core/navigation' {
  interface Screens {
    /** `bizType` 1 edits what is said about the contract, 2 its attachments. */
    'pages/contract/editOther': { query: { type: Party; id: string; bizType: 1 | 2 }; input: ContractEditInput }
    'pages/contract/editCustom': {
      query: { type: Party; id: string }
      input: { values: readonly CustomFieldValue[]; configs: readonly CustomFieldConfig[] }
    }
  }
  interface Aliases {
    contracts: typeof aliases
  }
}
