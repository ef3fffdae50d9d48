/*
 * Holds what is typed for a comment on one approval, checks it, sends it, and reports success
 * through `onDone`. The caller supplies the surroundings and binds its fields to `form`.
 */
import { reactive } from 'vue'
import { useDraft } from '@/components/form/useDraft'
import { useForm } from '@/components/form/useForm'
import { useSubmit } from '@/components/form/useSubmit'
import { uploadedIds } from '@/components/media/files'
import type { FileRecord } from '@/core/api/files'
import type { IdName } from '@/core/endpoint'
import { toast } from '@/core/feedback'
import { okReply } from '@/core/request'
import { addApprovalComment } from '../api'
import { stillMentioned } from '../rules/comments'

/** The form of a comment, whether it stands in a sheet or on a screen. */
export function useComment(auditInstanceId: string, onDone: () => void) {
  const form = reactive({ content: '', mentioned: [] as IdName[], files: [] as FileRecord[] })
  // The approval's id is part of the key, so drafts for two approvals stay apart: 'a1' gives
  // `comment/a1`.
  useDraft(`comment/${auditInstanceId}`, form)
  const { check } = useForm(form, [{ field: 'content', message: '评论内容不能为空' }])

  const { busy, submit } = useSubmit(async () => {
    if (!check()) return false
    const { content, mentioned, files } = form
    // People are picked apart from the text, so someone whose mention was deleted afterwards has
    // to be dropped before sending.
    const relationPeopleIdList = stillMentioned(content, mentioned).map(({ id }) => id)
    const comment = { auditInstanceId, content, relationPeopleIdList, fileIds: uploadedIds(files) }
    // A failed call ends here, before the toast and `onDone`, so the surroundings aren't told of a
    // success.
    if (!(await okReply(addApprovalComment(comment)))) return false
    toast('操作成功')
    onDone()
    return true
  })

  return { form, busy, submit }
}
