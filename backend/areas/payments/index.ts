import type { Area } from '../../area'
import { Table } from '../../table'
import type { PaymentApplication } from './applications'

declare module '../../store' {
  interface Records {
    paymentApplications: Table<PaymentApplication, 'bill'>
  }
}

export const payments: Area = {
  records: () => ({ paymentApplications: new Table({ bill: application => application.billId }) }),
  handlers: [],
}
