import type { AfterRentApply, ChangeReason } from '@/areas/afterRent/api/applications'
import type { StoredQuit } from '@/areas/endings/api'
import type { LeavingQuit } from '@/areas/endings/flows/form/useQuitForm'
import type { QuitChoices } from '@/areas/endings/flows/quitValues'
import type { NewHouse } from '@/areas/endings/flows/useMeterCarryOver'
import type { RefusedSublet } from '@/areas/tenantContracts/flows/begin'
import type { AliasTable } from '@/core/navigation'
import type { MoveBillsInput } from './flows/useMoveBills'
import type { BillChoices } from './flows/useMoveSettlement'

const billView = { route: 'pages/contractSubcontract/changeroom/contract/contractBillView' } as const

export const aliases = {
  'pages/checkin/changeBillPreview': billView,
  'pages/contractSubcontract/changeroom/checkin/cancelRent': {
    route: 'pages/checkin/quit',
    query: { isChangeRoom: 1 },
  },
  'pages/contractSubcontract/changeroom/checkin/checkInOpen': {
    route: 'pages/checkin/addCheckin',
    query: { isChangeRoom: 1 },
  },
  'pages/contractSubcontract/changeroom/checkin/contractBillView': billView,
  'pages/contractSubcontract/sublet/subletBillView': billView,
} as const satisfies AliasTable

/** What people have chosen in the later steps of a move when they go back from them. */
export interface KeptSteps {
  quit?: QuitChoices
  /** Of a sublet, with the leaving day that it followed on. */
  contract?: { chosen?: object; quiteDate?: string }
  bills?: BillChoices
}

declare module '@/core/navigation' {
  interface Screens {
    'pages/contractSubcontract/changeroom/contract/cancelRent': {
      query: { id: string; modelType: number }
      input: {
        movesTo?: NewHouse
        /** The first day that is paid for in the new house. */
        nextBegin: string
        /** The contract waits for another room change no longer, but its quit stands as that one had it. */
        resubmits: boolean
        /** What is known of the quit beforehand. */
        start?: Partial<StoredQuit>
        reason: ChangeReason
        keptHouseIdList?: string[]
        /** The addresses of the houses that are given up, where others stay. */
        leavingHouses?: string[]
        next(quit: LeavingQuit): unknown
      }
    }
    /** The last step of every move. Its save leaves all three. */
    'pages/contractSubcontract/changeroom/contract/contractBillView': { input: MoveBillsInput }
    'pages/contractSubcontract/sublet/subletTenantContract': {
      input: { quit: LeavingQuit; subletDetailInfo?: AfterRentApply; refused?: RefusedSublet }
    }
  }
  interface Aliases {
    moves: typeof aliases
  }
  interface Flows {
    move: KeptSteps
  }
}
