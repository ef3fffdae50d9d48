/*
 * Joins the parts of the bills area into one Area: its tables, sample data, configuration and
 * handlers. Each function given to a Table yields the key or keys under which a record is found
 * with by. The seed waits for houses and wallet.
 */
import type { Area } from '../../area'
import { Table } from '../../table'
import { billListHandlers } from './billLists'
import { bookHandlers, type PayeeAccount } from './books'
import { deskHandlers } from './desk'
import { editingHandlers } from './editing'
import { enteringHandlers, type BillBatch } from './entering'
import { flowHandlers } from './flows'
import { lineHandlers } from './lines'
import { onlineHandlers } from './online'
import { operationHandlers } from './operations'
import { pickerHandlers } from './pickers'
import { recordHandlers, type Receipt } from './records'
import { regroupingHandlers } from './regrouping'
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

/**
 * This gives context.store its typed tables. The names in the second parameter have to match the
 * keys given to each Table below, and a table added here needs its counterpart in records.
 */
declare module '../../store' {
  interface Records {
    bills: Table<Bill, 'room' | 'source' | 'cause'>
    billFlows: Table<Flow, 'bill'>
    billBatches: Table<BillBatch>
    payeeAccounts: Table<PayeeAccount, 'payee'>
    invoices: Table<Invoice>
    receipts: Table<Receipt, 'bill'>
  }
}

export const bills: Area = {
  // As a function it makes new, empty tables at each call, so no two stores share records.
  records: () => ({
    bills: new Table({
      // A bill with several rooms is found under each of them.
      room: bill => bill.roomIds,
      // A bill without a source gives undefined instead of a blank key.
      source: bill => bill.sourceId || undefined,
      cause: bill => bill.cause?.id,
    }),
    billFlows: new Table({ bill: billIdsOf }),
    billBatches: new Table({}),
    payeeAccounts: new Table({ payee: account => account.payee }),
    invoices: new Table({}),
    receipts: new Table({ bill: receipt => [...new Set(receipt.lines.map(line => line.billId))] }),
  }),
  seed: seedBills,
  seedAfter: ['houses', 'wallet'],
  configuration,
  handlers: [
    mergingHandlers,
    paymentHandlers,
    onlineHandlers,
    bookHandlers,
    billListHandlers,
    flowListHandlers,
    invoiceHandlers,
    viewHandlers,
    settlementHandlers,
    deskHandlers,
    lineHandlers,
    operationHandlers,
    flowHandlers,
    recordHandlers,
    enteringHandlers,
    editingHandlers,
    regroupingHandlers,
    pickerHandlers,
  ],
}
