import type { Area } from '../../area'
import { Table } from '../../table'
import { billListHandlers } from './billLists'
import { flowListHandlers } from './flowLists'
import { invoiceHandlers, type Invoice } from './invoices'
import { mergingHandlers } from './merging'
import type { Bill, Flow } from './model'
import { seedBills } from './seed'
import { settlementHandlers } from './settlement'
import { billIdsOf } from './state'
import { viewHandlers } from './viewHandlers'
import { configuration } from './configuration'
import { paymentHandlers } from './payment'

declare module '../../store' {
  interface Records {
    bills: Table<Bill, 'room' | 'source' | 'cause'>
    removedBills: Table<Bill>
    billFlows: Table<Flow, 'bill'>
    invoices: Table<Invoice>
  }
}

export const bills: Area = {
  records: () => ({
    bills: new Table({
      room: bill => bill.roomIds,
      source: bill => bill.sourceId || undefined,
      cause: bill => bill.cause?.id,
    }),
    removedBills: new Table({}),
    billFlows: new Table({ bill: billIdsOf }),
    invoices: new Table({}),
  }),
  seed: seedBills,
  seedAfter: ['houses'],
  configuration,
  handlers: [
    mergingHandlers,
    paymentHandlers,
    billListHandlers,
    flowListHandlers,
    invoiceHandlers,
    viewHandlers,
    settlementHandlers,
  ],
}
