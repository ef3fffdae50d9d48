// What is done with a receipt. The caller reads it anew afterwards.
import { lazy } from '@/components/common/lazy'
import { previewFiles } from '@/components/media/preview'
import { askReason, confirm, openPopup } from '@/components/overlay/dialogs'
import { toast, withLoading } from '@/core/feedback'
import { open } from '@/core/navigation'
import { okReply } from '@/core/request'
import { getReceiptView, listBillViewByIds, rejectReceipt, removeReceipt, type ReceiptRecord } from '../api/receipts'
import type { ReceiptOperation } from '../rules/receipts'
import { drawReceipt } from './receiptPicture'
import { sending } from './sending'

const VoidReceiptPopup = lazy(() => import('../components/VoidReceiptPopup.vue'))
const ReceiptBillsPopup = lazy(() => import('../components/ReceiptBillsPopup.vue'))

export async function showReceiptPicture(id: string): Promise<void> {
  // Reading and drawing are one promise, so a single loading notice covers both.
  async function draw() {
    const receipt = (await okReply(getReceiptView({ id })))?.data
    // A receipt without lines ends here as well, since `drawReceipt` throws for it.
    return receipt && drawReceipt(receipt).catch(() => toast('生成失败'))
  }
  const origin = await withLoading(draw(), '生成中')
  // The picture exists only as a data link, so its type is given along with it.
  if (origin) await previewFiles([{ origin, fileExt: 'png' }])
}

/**
 * A single bill is taken without a request or a question. For several, their views are read first,
 * and the popup answers which one is meant; if reading fails, the answer is undefined and no popup
 * opens.
 */
async function chooseBill(idList: string[]): Promise<string | undefined> {
  if (idList.length === 1) return idList[0]
  const bills = (await withLoading(okReply(listBillViewByIds({ idList }))))?.data
  return bills && openPopup(ReceiptBillsPopup, { bills })
}

export const receiptActions: Record<ReceiptOperation, (receipt: ReceiptRecord) => Promise<unknown>> = {
  goIssue: ({ id }) => open('pages/receipt/confirmReceiptInfo', { id }),
  // The reason typed by the user arrives as the argument of `submit`. The request takes a list, so
  // the one id is wrapped.
  goDisagreeIssue: ({ id, customerName, customerPhone }) =>
    askReason({
      title: '拒绝开具',
      danger: '拒绝',
      tips: `确定要拒绝「${customerName}/${customerPhone}」的开收据申请吗？`,
      position: 'bottom',
      input: { label: '拒绝原因', placeholder: '请输入拒绝原因' },
      submit: sending(rejectComment => rejectReceipt({ idList: [id], rejectComment })),
    }),
  async preViewBill({ billInfoList }) {
    const id = await chooseBill(billInfoList.map(({ billId }) => billId))
    // Without a chosen bill the user stays where they are.
    if (id) await open('pages/bill/billDetail', { id, goType: 'receipt' })
  },
  // The popup gets the whole receipt and does the voiding itself, so nothing is sent from here.
  goInvalidReceipt: receipt => openPopup(VoidReceiptPopup, { receipt }),
  deleteIssue: ({ id }) =>
    confirm({
      title: '确定删除该收据吗？',
      tips: '删除后将不可恢复',
      danger: '删除',
      submit: sending(() => removeReceipt({ id }), '删除成功！'),
    }),
}
