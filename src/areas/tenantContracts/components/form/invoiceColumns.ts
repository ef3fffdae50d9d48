/*
 * Builds the rows of the form for a contract's invoice data. A fixed list gives the order, the
 * inputs and the default labels; the settings, looked up by the same `prop`, then decide label,
 * visibility and whether a row is required. A notice that explains the data to staff stands beside
 * it.
 */
import type { Column } from '@/components/configured/columns'
import { notice } from '@/components/overlay/dialogs'
import { isRequired, isShown } from '@/core/fieldConfig'
import { isGoodPhone } from '@/core/phone'
import type { InvoiceInfo } from '../../api/record'
import { buyerKinds, invoiceKinds, PRIVATE_BUYER, type InvoiceSettings } from '../../rules/invoice'

/** "r&d@firm.com" is an address, and "li@qq.c" is none. */
const EMAIL =
  /^([^\s()<>[\]\\.,;:@"]+(\.[^\s()<>[\]\\.,;:@"]+)*|".+")@(\[\d{1,3}(\.\d{1,3}){3}\]|([A-Za-z\d-]+\.)+[A-Za-z]{2,})$/

/** A number that may be copied in groups. */
const numberColumn = (prop: 'taxNumber' | 'bankAccount', name: string, maxlength: number) => ({
  ...{ prop, name, maxlength },
  // Spaces go once the input is left: "6222 0212" becomes "62220212". A number that was never
  // filled in stays undefined.
  blur: (info: InvoiceInfo) => void (info[prop] = info[prop]?.replace(/\s/g, '')),
})

export function invoiceColumns(settings: InvoiceSettings): Column<InvoiceInfo>[] {
  const columns: (Column<InvoiceInfo> & { prop: keyof InvoiceInfo })[] = [
    { prop: 'kind', name: '开票类型', type: 'picker', options: invoiceKinds },
    { prop: 'name', name: '抬头名称', maxlength: 100 },
    { prop: 'type', name: '购买方类型', type: 'picker', options: buyerKinds },
    numberColumn('taxNumber', '税号', 30),
    { prop: 'address', name: '地址', maxlength: 100 },
    { prop: 'phone', name: '电话', maxlength: 20 },
    { prop: 'bank', name: '开户行名称', maxlength: 50 },
    numberColumn('bankAccount', '开户行账号', 30),
    {
      prop: 'notifyPhone',
      name: '接收手机号',
      type: 'phone',
      check: phone => (isGoodPhone(phone) ? '' : '接收手机号输入错误'),
    },
    {
      prop: 'notifyEmail',
      name: '接收邮箱地址',
      message: '请输入接收电子邮箱',
      maxlength: 50,
      check: text => (EMAIL.test(text) ? '' : '接收电子邮箱输入错误'),
    },
  ]
  // A label that is missing or empty in the settings falls back to the one listed above.
  return columns.map(column => ({
    ...column,
    name: settings[column.prop]?.name || column.name,
    isShow: isShown(settings[column.prop]),
    // Worked out from the current data, so choosing a private buyer frees the tax number even
    // where the settings require it. For the other rows the settings alone decide.
    required: ({ type }) =>
      isRequired(settings[column.prop]) && !(column.prop === 'taxNumber' && type === PRIVATE_BUYER),
  }))
}

/** What a contract's invoice data is good for. */
export const explainInvoiceInfo = (): Promise<void> =>
  notice('合同保存成功后，将同步到对应的租客发票抬头中，租客账单申请开票时，默认带入该合同设置的开票信息')
