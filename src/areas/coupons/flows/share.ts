import { openPopup } from '@/components/overlay/dialogs'
import type { ById } from '@/core/endpoint'
import { withLoading } from '@/core/feedback'
import { okReply } from '@/core/request'
import { getCouponShareLink } from '../api'
import ShareSheet from '../components/ShareSheet.vue'

export async function shareCoupon({ id }: ById): Promise<void> {
  const link = (await withLoading(okReply(getCouponShareLink({ id }))))?.data
  if (link) await openPopup(ShareSheet, { link })
}
