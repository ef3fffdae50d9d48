import { lazy } from '@/components/common/lazy'
import { openPopup } from '@/components/overlay/dialogs'
import { withLoading } from '@/core/feedback'
import { open } from '@/core/navigation'
import { okReply } from '@/core/request'
import { listReceiptLines, listReceiptLinesForFlag } from '../api/receipts'

const ReceiptLinesPopup = lazy(() => import('../components/ReceiptLinesPopup.vue'))

/** Lets the user choose among the lines of a bill or of a flow, and goes on to the receipt's form. */
export async function chooseReceiptLines(id: string, of: 'bill' | 'flow' = 'bill'): Promise<void> {
  const ask = of === 'bill' ? listReceiptLines : listReceiptLinesForFlag
  const lines = (await withLoading(okReply(ask({ idList: [id] }))))?.data?.billDetailList
  const chosen = lines && (await openPopup(ReceiptLinesPopup, { lines }))
  if (chosen) await open('pages/receipt/confirmReceiptInfo', { source: 'applyBillPreview' }, chosen)
}
