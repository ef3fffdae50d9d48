import type { MoveKind } from '@/areas/moves/codes'
import type { BillSnapshot } from '@/areas/tenantContracts/api/afterQuit'

/** A room change or a sublet that holds, under the id of the contract that it made. */
export interface Move {
  id: string
  kind: MoveKind
  /** The contract that it ended. */
  fromId: string
  /** Of a contract about several houses: those that went on under the new one, with whoever lives there. */
  keptRoomIds: string[]
  /** The bills of both as they were confirmed. */
  snapshot: BillSnapshot
}
