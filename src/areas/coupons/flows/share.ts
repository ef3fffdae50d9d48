/*
 * Fetches a coupon's link and opens the share sheet with it; a reply without a link gives a toast,
 * no reply gives nothing here.
 */
import { openPopup } from '@/components/overlay/dialogs'
import type { ById } from '@/core/endpoint'
import { toast, withLoading } from '@/core/feedback'
import { okReply } from '@/core/request'
import { getCouponShareLink } from '../api'
import ShareSheet from '../components/ShareSheet.vue'

export async function shareCoupon({ id }: ById): Promise<void> {
  const reply = await withLoading(okReply(getCouponShareLink({ id })))
  if (reply?.data) await openPopup(ShareSheet, { link: reply.data })
  else if (reply) toast('加载失败')
}
