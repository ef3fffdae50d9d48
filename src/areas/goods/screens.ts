import type { FoundHouse } from '@/areas/houses/rules/houseSearch'
import type { Asset, AssetForm } from './api'
import type { GoodsHouseMode, GoodsMode } from './codes'

/** For whom goods are entered or taken, and the kind to begin with. */
export interface GoodsTarget {
  goto: GoodsMode
  houseId?: string
  fullAddress?: string
  addConfId?: string
  addConfTypeId?: string
}

declare module '@/core/navigation' {
  interface Screens {
    'pages/houseSubcontract/assets/itemDetail': {
      query: {
        goto: GoodsHouseMode
        houseId: string
        fullAddress?: string
        houseType?: string
        /** Only this kind, with its category and name. */
        goodsId?: string
        addConfTypeId?: string
        addConfName?: string
      }
    }
    /** `fullAddress`: where it stands, unless that is a warehouse. */
    'pages/houseSubcontract/assets/assetsDetail': { query: { id: string; fullAddress?: string } }
    /** Both answer their records to a house form; for a house that exists they save. */
    'pages/houseSubcontract/assets/addItem': { query: GoodsTarget; result: AssetForm[] }
    /** With what a form has taken before, and not saved yet. */
    'pages/houseSubcontract/assets/itemDeployment': {
      query: GoodsTarget
      input?: readonly AssetForm[]
      result: AssetForm[]
    }
    'pages/houseSubcontract/assets/editItem': { query: { goodsId: string; isChecked?: 1 }; result: true }
    'pages/houseSubcontract/assets/deployment': { query: { fullAddress?: string }; input: Asset; result: true }
    'pages/houseSubcontract/assets/scrapped': { query: { fullAddress?: string }; input: Asset; result: true }
    'pages/houseSubcontract/assets/houseAddress': {
      query: { houseId?: string; fullAddress?: string }
      result: FoundHouse
    }
    'pages/houseExd/editGoodsConfig': {
      query: { houseType: number; houseId: string; assetHouseId: string; isPublicArea: number; fullAddress: string }
    }
  }
}
