/*
 * Checks that the popup for cancelling applications insists on a reason and then sends the notice
 * types it was given, SMS included.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { connectEndpoints } from '@/core/endpoint'
import { toastText } from '@/core/feedback'
import { NoticeType, NoticeWho } from '../codes'
import CancelApplicationsPopup from './CancelApplicationsPopup.vue'

it('sends an SMS again, as the last time', async () => {
  const sent: unknown[] = []
  connectEndpoints(async ({ url, data }) => {
    if (url.endsWith('/batch_cancel')) sent.push((data as { noticeTypeList: unknown }).noticeTypeList)
    return { code: 200, data: { isOpen: true } }
  })
  const notice = { noticeWhoList: [NoticeWho.applicant], noticeTypeList: [NoticeType.message, NoticeType.sms] }
  const popup = mount(CancelApplicationsPopup, {
    props: { idList: ['a'], count: 1, notice, show: true },
    global: { stubs: { teleport: true } },
  })
  // Lets whatever was called on mounting settle before the first click.
  await flushPromises()
  const save = () => popup.get('.confirm').trigger('click').then(flushPromises)
  await save()
  expect(toastText.value).toBe('请输入取消申请原因')
  await popup.get('textarea').setValue('重复申请')
  await save()
  // A single entry also proves that the first click, made without a reason, sent nothing: it would
  // have added a second one.
  expect(sent).toEqual([notice.noticeTypeList])
})
