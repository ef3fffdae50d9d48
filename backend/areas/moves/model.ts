import type { MoveKind } from '@/areas/moves/codes'
import type { BillSnapshot } from '@/areas/tenantContracts/api/afterQuit'

/** A room change or a sublet that holds, under the id of the contract that it made. */
export interface Move {
  id: string
  kind: MoveKind
  /** The contract that it ended. */
  fromId: string
  /** The bills of both as they were confirmed. */
  snapshot: BillSnapshot
}
