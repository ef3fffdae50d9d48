import type { Area } from '../../area'
import { Table } from '../../table'
import { bookHandlers } from './books'
import { customerHandlers } from './customers'
import type { Customer } from './model'

declare module '../../store' {
  interface Records {
    customers: Table<Customer>
  }
}

export const people: Area = {
  records: () => ({ customers: new Table({}) }),
  handlers: [customerHandlers, bookHandlers],
}
