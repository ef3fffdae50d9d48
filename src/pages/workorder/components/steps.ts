import { computed, ref } from 'vue'
import { picturesThenVideo, uploadedIds } from '@/components/media/files'
import type { FileRecord } from '@/core/api/files'
import { timeTodate } from '@/core/date'
import { useScreen } from '@/core/navigation'

// What the forms of an order's steps share.

const yesOrNo = (yes: string, no: string) => [
  { id: 1, name: yes },
  { id: 0, name: no },
]
export const solutions = yesOrNo('已解决', '未解决')
export const deliveryResults = yesOrNo('已完成', '未完成')
export const liabilities = yesOrNo('有责', '无责')
export const verdicts = yesOrNo('通过', '驳回')

const thisMinute = () => timeTodate('Y-m-d H:i', Date.now())

/** When the work was done: `time` once somebody has chosen it, until then the minute in which the screen was last shown. */
export function useWorkTime(form: { time: string }) {
  const present = ref(thisMinute())
  useScreen().onShow(() => (present.value = thisMinute()))
  return computed({
    get: () => form.time || present.value,
    set: (chosen: string | null | undefined) => (form.time = chosen ?? ''),
  })
}

export const UPLOAD_WAIT = '图片正在上传中，请稍后'
export const fileIds = (files: FileRecord[]) => uploadedIds(picturesThenVideo(files))
