export {}

declare module '@/core/navigation' {
  interface Screens {
    'pages/houseSubcontract/assets/itemDetail': {
      query: { goto: string; houseId: string; fullAddress: string; houseType?: string }
    }
    'pages/houseExd/editGoodsConfig': {
      query: { houseType: number; houseId: string; assetHouseId: string; isPublicArea: number; fullAddress: string }
    }
  }
}
