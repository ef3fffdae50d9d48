import type { Asset } from '@/areas/goods/api'
import type { ChosenHouse } from '@/areas/houses/rules/houseSearch'
import type { FromMessage } from '@/areas/messages/screens'
import type { FileRecord } from '@/core/api/files'
import type { AliasTable } from '@/core/navigation'
import type { Acceptance, ContractSummary, OrderEntry } from './api/records'
import type { DispatchType, OrderKind } from './codes'

const of = <Kind extends OrderKind, Screen extends string>(kind: Kind, screen: Screen) =>
  ({ route: `pages/workorder/${screen}`, query: { kind } }) as const

export const aliases = {
  'pages/plugin/repairIndex': of('repair', 'list'),
  'pages/plugin/repairDetail': of('repair', 'detail'),
  'pages/workorder/repair/add': of('repair', 'add'),
  'pages/workorder/repair/assignment': of('repair', 'assignment'),
  'pages/workorder/repair/completeClean': of('repair', 'completeClean'),
  'pages/workorder/repair/acceptance': of('repair', 'acceptance'),
  'pages/workorder/repair/evaluationIng': of('repair', 'evaluationIng'),

  'pages/plugin/cleaningIndex': of('clean', 'list'),
  'pages/plugin/cleaningDetail': of('clean', 'detail'),
  'pages/workorder/cleaning/add': of('clean', 'add'),
  'pages/workorder/cleaning/assignment': of('clean', 'assignment'),
  'pages/workorder/cleaning/completeClean': of('clean', 'completeClean'),
  'pages/workorder/cleaning/acceptance': of('clean', 'acceptance'),
  'pages/workorder/cleaning/evaluationIng': of('clean', 'evaluationIng'),
  'pages/workorder/cleaning/houseAddress': of('clean', 'houseAddress'),

  'pages/workorder/complaint/index': of('complaint', 'list'),
  'pages/workorder/complaint/detail': of('complaint', 'detail'),
  'pages/workorder/complaint/add': of('complaint', 'add'),
  'pages/workorder/complaint/assignment': of('complaint', 'assignment'),
  'pages/workorder/complaint/completeClean': of('complaint', 'completeClean'),
  'pages/workorder/complaint/acceptance': of('complaint', 'acceptance'),
  'pages/workorder/complaint/evaluationIng': of('complaint', 'evaluationIng'),
  'pages/workorder/complaint/houseAddress': of('complaint', 'houseAddress'),

  'pages/workorder/distribution/index': of('distribution', 'list'),
  'pages/workorder/distribution/detail': of('distribution', 'detail'),
  'pages/workorder/distribution/add': of('distribution', 'add'),
  'pages/workorder/distribution/assignment': of('distribution', 'assignment'),
  'pages/workorder/distribution/completeClean': of('distribution', 'completeClean'),
  'pages/workorder/distribution/acceptance': of('distribution', 'acceptance'),
  'pages/workorder/distribution/evaluationIng': of('distribution', 'evaluationIng'),
  'pages/workorder/distribution/houseAddress': of('distribution', 'houseAddress'),

  'pages/workorder/universal/index': of('universal', 'list'),
  'pages/workorder/universal/detail': of('universal', 'detail'),
  'pages/workorder/universal/add': of('universal', 'add'),
  'pages/workorder/universal/assignment': of('universal', 'assignment'),
  'pages/workorder/universal/completeClean': of('universal', 'completeClean'),
  'pages/workorder/universal/acceptance': of('universal', 'acceptance'),
  'pages/workorder/universal/evaluationIng': of('universal', 'evaluationIng'),
  'pages/workorder/universal/houseAddress': of('universal', 'houseAddress'),

  'pages/workorder/videoOpen': { route: 'pages/houseExd/videoOpen' },
} as const satisfies AliasTable

/** The house from which an order is raised. */
export interface OrderHouse {
  houseId: string
  housePid: string
  fullAddress: string
  deptId?: string
  /** The inspection that found the fault. */
  bizSceneId?: string
  renterName?: string
  renterPhone?: string
}

type OfKind<Query = unknown> = { kind: OrderKind } & Query

declare module '@/core/navigation' {
  interface Screens {
    /** `type` is the status to open on. */
    'pages/workorder/list': { query: OfKind<{ type?: number; goType?: string }> }
    /** `isApprove` 1 opens the order from its approval, under the title `tit`. */
    'pages/workorder/detail': {
      query: OfKind<{ id: string; goType?: string; isApprove?: 1; tit?: string; bizScene?: number } & FromMessage>
    }
    /** With `id` it edits; `isResubmit` (a delivery: `addType`) sends the order back into its approval. */
    'pages/workorder/add': {
      query: OfKind<{
        id?: string
        deptId?: string
        isResubmit?: true
        addType?: 'again'
        returnPageNum?: number
        /** It is raised from a house, which is the `input`. */
        type?: 'houseFul'
        /** Only the goods' quantities, the files and the remark of a delivery can be changed. */
        disEdit?: 1
      }>
      /** `pictures` are the first attachments: those of an inspection. */
      input?: { house: OrderHouse; pictures?: FileRecord[] }
      result: true
    }
    /** With `entry` or `acceptance` it sends what the form below has collected, together with the handler. */
    'pages/workorder/assignment': {
      query: OfKind<{ type?: DispatchType; id?: string; deptId?: string; go?: 'index' | 'acceptanceDetail' }>
      input: { entry?: OrderEntry; acceptance?: Acceptance; fullAddress?: string; isExpedited?: number }
      result: true
    }
    /** `juceId`: the department whose settings count. */
    'pages/workorder/completeClean': { query: OfKind<{ id: string; juceId?: string }> }
    'pages/workorder/acceptance': { query: OfKind<{ id: string; juceId?: string }> }
    'pages/workorder/evaluationIng': { query: OfKind<{ id: string }> }
    /** `type` is the order's source. */
    'pages/workorder/houseAddress': {
      query: OfKind<{ type?: number; houseId?: string; houseOnOff?: number }>
      input?: { fullAddress: string }
      result: ChosenHouse
    }
    'pages/workorder/followBox': {
      query: { followUpId: string; followUpType: 'cleaning' | Exclude<OrderKind, 'clean'> }
      result: true
    }
    'pages/workorder/contractInfo': { input: ContractSummary }
    /** `type` is the consignee's. A typed name comes without phone and gender. */
    'pages/workorder/distribution/userNameSearch': {
      query: { type?: number }
      input?: { userName?: string }
      result: { userName: string; userPhone?: string; gender?: number }
    }
    /**
     * `addConfId` is the item that is wanted. The `quantity` of what goes in and out is the number taken; `taken` is what
     * the delivery's other lines have.
     */
    'pages/workorder/distribution/goodsDeployment': {
      query: { addConfId: string }
      input?: { selectData: Asset[]; taken?: Asset[] }
      result: Asset[]
    }
  }
  interface Aliases {
    workOrders: typeof aliases
  }
}
