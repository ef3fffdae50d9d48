/*
 * Registers the tables and handlers that both parties' contracts share, and adds the tables to the
 * store's type so that other areas can use them by name.
 */
import type { Area } from '../../area'
import { Table } from '../../table'
import { agreementHandlers } from './agreements'
import { editHandlers } from './edits'
import type { Agreement, Change, Delay, Reset } from './model'
import { recordHandlers } from './records'

declare module '../../store' {
  interface Records {
    contractResets: Table<Reset, 'contract'>
    contractChanges: Table<Change, 'contract'>
    contractDelays: Table<Delay, 'contract'>
    contractAgreements: Table<Agreement, 'contract'>
  }
}

/**
 * Each call makes a separate table. Its index lets the rows of one contract be fetched with
 * by('contract', id).
 */
const byContract = <Row extends { id: string; contractId: string }>() =>
  new Table<Row, 'contract'>({ contract: row => row.contractId })

/** What tenants' and owners' contracts share: records, edits, the comparison, supplementary agreements. */
export const contracts: Area = {
  records: () => ({
    contractResets: byContract(),
    contractChanges: byContract(),
    contractDelays: byContract(),
    contractAgreements: byContract(),
  }),
  handlers: [recordHandlers, editHandlers, agreementHandlers],
}
