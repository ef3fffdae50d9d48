import type { AliasTable } from '@/core/navigation'
import type { GoodsLine, MeterLine, PropertyDelivery, Settlement, SettlementLine } from './api'
import type { DeliveryConfig } from './rules/configuration'

/** Whose handover it is. */
export type HolderKind = 'checkIn' | 'tenantContract' | 'ownerContract'

export interface EditorOptions {
  /** Names what it is about: what was typed is kept under that. */
  about: string
  config?: DeliveryConfig
  /** The readings that the configuration requires must be there to save, and none below its meter's latest. */
  requiresReadings?: boolean
  /** Where the house's goods and meters can be read anew. */
  template?: { houseId?: string; deptId?: string }
  /** It may be about an earlier day, so readings of smart meters can be typed too. */
  typesAll?: boolean
}

export interface LineEditing {
  title: string
  line: GoodsLine | MeterLine
  isGoods: boolean
  /** Photos come from the camera only. */
  scenePic?: boolean
}

export const aliases = {
  'pages/contract/tenant/property-delivery': {
    route: 'pages/checkin/property-delivery',
    query: { holder: 'tenantContract' },
  },
  'pages/contractSubcontract/tenant/property-edit-rent': {
    route: 'pages/checkin/property-delivery',
    query: { holder: 'tenantContract' },
  },
  'pages/contractSubcontract/tenant/property-edit': {
    route: 'pages/checkin/property-edit',
    query: { holder: 'tenantContract' },
  },
  'pages/contractSubcontract/tenant/pic-comment': { route: 'pages/checkin/pic-comment', query: { isPrivate: 1 } },
  'pages/contract/tenant/pic-detail': { route: 'pages/checkin/pic-detail' },
  'pages/house/goodsDetail': { route: 'pages/checkin/pic-detail' },
} as const satisfies AliasTable

declare module '@/core/navigation' {
  interface Screens {
    /** Edits the handover that a form holds, and gives it back. */
    'pages/checkin/property-delivery': {
      query: { holder?: HolderKind }
      input: EditorOptions & { record: PropertyDelivery }
      result: PropertyDelivery
    }
    /** Loads the handover of a record and saves it; with `pahtType` "cancelRent" it gives it back instead. */
    'pages/checkin/property-edit': {
      query: {
        holder?: HolderKind
        bizId: string
        sceneType: number
        /** Present for an owner contract. */
        contractType?: 'owner'
        /** The house, in a contract over several, and where it lies. */
        deliveryId?: string
        fullAddress?: string
        pahtType?: 'cancelRent'
      }
      result: PropertyDelivery
    }
    'pages/checkin/pic-comment': { query: { isPrivate?: number }; input: LineEditing; result: Partial<GoodsLine> }
    'pages/checkin/pic-detail': { query: { title: string; accountNumbers?: string }; input: GoodsLine | MeterLine }
    'pages/contractSubcontract/tenant/deliveryBill': {
      input: { fullAddress: string; settlement: Settlement; lines: SettlementLine[] }
      result: true
    }
    'pages/contractSubcontract/tenant/deliveryBillCost': { input: SettlementLine; result: { comment: string } }
  }
  interface Aliases {
    handover: typeof aliases
  }
}
