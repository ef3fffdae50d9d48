import { reactive } from 'vue'
import { useDraft } from '@/components/form/useDraft'
import { useForm } from '@/components/form/useForm'
import { useSubmit } from '@/components/form/useSubmit'
import { picturesThenVideo, uploadedIds } from '@/components/media/files'
import type { UploadParams } from '@/components/media/uploadFile'
import type { FileRecord } from '@/core/api/files'
import { update } from '@/core/copy'
import { toast } from '@/core/feedback'
import { formatPath, useScreenContext } from '@/core/navigation'
import { okReply, type Envelope } from '@/core/request'

/** How a note on one record is written. */
export interface FollowUpWriting {
  /** Sends it. Without a reply the form stays as it is, and says nothing. */
  add: (note: { content: string; picIdList: string[] }) => Promise<Envelope | undefined>
  upload: UploadParams
  /** Where one screen takes notes on several records: what was typed for one is no draft for another. */
  recordId?: string
  /** What its kind adds to a note, as far as people chose it: it is kept with the text. */
  more?: object
  placeholder?: string
  /** 200 characters and 9 pictures by default. */
  maxlength?: number
  maxPictures?: number
  video?: boolean
  /** What a note must have; a text by default. */
  needs?: 'text' | 'textOrPicture' | 'nothing'
  waitText?: string
}

export interface FollowUpDraft {
  content: string
  files: FileRecord[]
}

export const newDraft = (): FollowUpDraft => reactive({ content: '', files: [] })

/** What was typed on sheets that were closed unsaved, by record. It goes with their screen. */
const unsaved = new WeakMap<object, Record<string, FollowUpDraft>>()

/** The note for a sheet, as it was left there. */
export function useLeftNote(recordId = ''): FollowUpDraft {
  const screen = useScreenContext()?.entry ?? {}
  const notes = unsaved.get(screen) ?? {}
  unsaved.set(screen, notes)
  return (notes[recordId] ??= newDraft())
}

/** The checks and the save of a note, for the sheet and the screen alike. A saved draft is emptied. */
export function useWriting(writing: () => FollowUpWriting, draft: FollowUpDraft, onAdded: () => void) {
  const screen = useScreenContext()
  const { recordId = '', more = {} } = writing()
  if (screen) {
    const name = `note/${formatPath(screen.entry)}/${recordId}`
    useDraft(name, draft)
    useDraft(`${name}/more`, more)
  }
  const needs = () => writing().needs ?? 'text'
  const { check } = useForm(
    draft,
    [
      { field: 'content', message: '输入跟进内容！', when: () => needs() === 'text' },
      {
        field: 'files',
        message: '跟进信息或图片不能为空',
        when: () => needs() === 'textOrPicture',
        test: ({ content, files }) => content.trim() !== '' || files.length > 0,
      },
    ],
    { alone: true },
  )

  return useSubmit(async () => {
    // A missing text is named before an upload that is still under way.
    if (!check('content') || !check()) return
    const picIdList = uploadedIds(picturesThenVideo(draft.files))
    if (
      !(await okReply(
        writing()
          .add({ content: draft.content.trim(), picIdList })
          .then(reply => reply ?? {}),
      ))
    )
      return
    toast('添加成功')
    onAdded()
    update(draft, newDraft())
    return true
  })
}
