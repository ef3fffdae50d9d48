/*
 * Plugs room changes and sublets into the backend: a table of moves that is also looked up by the
 * ended contract, default settings with an exception for one department, sample data seeded after
 * the tenant contracts, and handlers for stays and contracts.
 */
import { carryOver } from '@/areas/moves/rules/decisions'
import { keptEnd } from '@/areas/tenantContracts/rules/decisions'
import type { Area } from '../../area'
import { on } from '../../core/companySettings'
import { Table } from '../../table'
import { contractMoveHandlers } from './contracts'
import type { Move } from './model'
import { seedMoves } from './seed'
import { stayMoveHandlers } from './stays'

declare module '../../store' {
  interface Records {
    moves: Table<Move, 'from'>
  }
}

export const moves: Area = {
  records: () => ({ moves: new Table({ from: move => move.fromId }) }),
  configuration: {
    decisions: { [carryOver.mark]: on() },
    departments: { d112: { decisions: { [keptEnd.mark]: on({ contractEndDateModificationAllowed: 0 }) } } },
  },
  seed: seedMoves,
  seedAfter: ['tenantContracts'],
  handlers: [stayMoveHandlers, contractMoveHandlers],
}
