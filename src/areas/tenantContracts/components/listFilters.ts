/*
 * Builds filter options whose lists open with the shared `all` entry, followed by their own
 * choices. Tables of codes become such choices by way of their keys and texts.
 */
import { auditStates } from '@/areas/approvals/codes'
import { all, custom, days, thisMonth } from '@/components/filter/quickOptions'
import type { FilterOption, OptionFilter } from '@/components/filter/types'
import { SignatureWait } from '../codes'

// What the lists of contracts with tenants and with owners are both narrowed by.

export const choice = (
  key: string,
  title: string,
  list: readonly FilterOption[],
  multipleChoice = false,
): OptionFilter => ({
  key,
  title,
  list: [all, ...list],
  multipleChoice,
})
/**
 * Object keys come back as strings, hence Number; whole-number keys are listed in ascending order,
 * however the literal is written.
 */
export const labelled = (labels: Record<number, string>) =>
  Object.entries(labels).map(([value, label]) => ({ label, value: Number(value) }))
/**
 * Today counts as a day, so three days run from -2 to 0 and seven from -6 to 0.
 */
export const lately = (field: string, title: string): OptionFilter => ({
  key: [`${field}Start`, `${field}End`],
  title,
  list: [all, days('近3天', -2, 0), days('近7天', -6, 0), thisMonth('本月内'), custom],
})

export const approvals = Object.entries(auditStates).map(([value, { text }]) => ({ label: text, value: Number(value) }))

export const signatureFilter = choice(
  'toBeSignType',
  '待签字类型',
  labelled({
    [SignatureWait.notSent]: '未发起签字',
    [SignatureWait.sent]: '已发起签字',
    [SignatureWait.lapsed]: '签字已超时',
  }),
)
