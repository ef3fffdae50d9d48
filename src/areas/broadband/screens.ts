import type { AliasTable, Plain } from '@/core/navigation'

export const aliases = {
  'pages/broadband/detail': { route: 'pages/houseExd/index/broadband', query: { isFromList: 1 } },
} as const satisfies AliasTable

declare module '@/core/navigation' {
  interface Screens {
    'pages/broadband/index': Plain
    /** With `houseId` it edits the record of that house. */
    'pages/broadband/add': { query: { houseId?: string; fullAddress?: string }; result: true }
    'pages/houseExd/index/broadband': {
      /** Links from elsewhere name the house by either id. */
      query: { housePid?: string; houseId?: string; fullAddress?: string; isCooperation?: number; isFromList?: 1 }
    }
  }
  interface Aliases {
    broadband: typeof aliases
  }
}
