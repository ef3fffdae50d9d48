import { computed, reactive, ref } from 'vue'
import { addShareRecord, editShareRecord, type ShareSettings } from '@/areas/marketing/api/promotion'
import { update } from '@/core/copy'
import { webPageBase } from '@/core/edition'
import { toast, withLoading } from '@/core/feedback'
import { isOk, type Envelope } from '@/core/request'
import { buildSettings } from '@/core/settings'

/** A share as the back end keeps it. Every change is saved at once, so that its link always shows what is set. */
export function useShareRecord<Form extends ShareSettings>(first: Form) {
  const form = reactive({ ...first }) as Form
  const id = ref('')
  const isSaving = ref(false)
  let savedText = ''
  let saving = Promise.resolve(true)

  async function send(): Promise<boolean> {
    const { title, visibleScope, shareTarget, empId, selectHouseIdList } = form
    const settings = { title, visibleScope, shareTarget, empId, selectHouseIdList }
    if (JSON.stringify(settings) === savedText) return true
    isSaving.value = true
    // Why the former settings were refused says nothing of these.
    toast('')
    const request: Promise<Envelope> = id.value
      ? editShareRecord({ ...settings, id: id.value })
      : addShareRecord(settings)
    const reply: Envelope = await request.catch(() => ({}))
    isSaving.value = false
    if (isOk(reply)) id.value ||= String(reply.data ?? '')
    if (isOk(reply) && id.value) {
      savedText = JSON.stringify(settings)
      return true
    }
    const problem = isOk(reply) ? '分享信息未生成，请稍后重试' : reply.msg || '分享信息保存失败'
    toast(problem.includes('当前可见范围没有房源信息') ? '暂无本人归属房源，请切换房源可见范围' : problem, 4000)
    return false
  }

  /** One save after the other; true when the record is as the form has it. */
  const save = () => (saving = saving.then(send))

  /** A change that can't be saved is taken back. */
  async function change(changes: Partial<Form>): Promise<void> {
    const before = { ...form }
    update(form, changes)
    if (!(await withLoading(save(), '生成中'))) update(form, before)
  }

  const link = computed(
    () =>
      id.value &&
      `${webPageBase()}/#/pages/transfer/jumpcmas?wxMaAppId=${buildSettings.sharing.appId}&path=pages/index/share&query=shareId=${id.value}`,
  )

  return { form, id, link, isSaving, save, change }
}
