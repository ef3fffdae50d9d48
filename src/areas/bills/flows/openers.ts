import { open } from '@/core/navigation'
import type { BillTarget } from '../rules/targets'

const entries = { tenantContract: 'tenantFul', ownerContract: 'ownerFul', checkIn: 'checkinFul' } as const

/** Opens the form for a new bill of this record; true once one was added. */
export const addBillFor = (kind: keyof typeof entries, { id, ...record }: BillTarget & { id: string }) =>
  open('pages/bill/addBill', { type: entries[kind] }, { target: { ...record, bizId: id } })
