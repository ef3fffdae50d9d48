import { reactive } from 'vue'
import { openPopup } from '@/components/overlay/dialogs'
import { toast } from '@/core/feedback'
import { isOk, type Envelope } from '@/core/request'
import type { FollowUpWriting } from '@/areas/followUps/components/writing'
import { clueApi, type NoteDetails, type UsualNote } from '../api'
import { REMINDER, VIEWING, type ClueKind } from '../codes'
import NotePopup from '../components/NotePopup.vue'
import { setGatewayNow } from './clock'

/** A note on a lead while it is written: its own rows, and how it is sent. */
export function newNote(kind: ClueKind, id: string, isReminder = false) {
  const details = reactive<NoteDetails>({})
  const usual = reactive<UsualNote>({ followType: isReminder ? REMINDER : undefined })
  const writing: FollowUpWriting = {
    upload: { bizType: kind === 'renter' ? 24 : 25, subBizType: 1, ...(isReminder && { isPrivate: 1 }) },
    recordId: id,
    more: details,
    maxPictures: 6,
    ...(isReminder && { needs: 'nothing', placeholder: '请输入提醒备注', waitText: '图片上传中，请稍后！' }),
    async add(note) {
      const { followType = usual.followType, reserveSeeTime, ...house } = details
      const reply: Envelope & { isTimeOut?: number | string; nowTime?: number } = await clueApi[kind].followUp({
        ...note,
        followType,
        reserveSeeTime,
        [`${kind}ClueId`]: id,
        ...(kind === 'renter' && followType === VIEWING && house),
        ...(!isReminder && { isManual: 1 }),
      })
      if (!isOk(reply) || String(reply.isTimeOut) !== '0') return reply
      // By the gateway's clock the time is over, and nothing was saved.
      if (reply.nowTime) setGatewayNow(reply.nowTime)
      details.reserveSeeTime = undefined
      return void toast('提醒时间已过，请重新选择')
    },
  }
  return { details, usual, writing }
}

/** Opens the sheet for a lead, and answers whether a note was added. One that is closed unsaved waits whole. */
export function useNoteSheet(kind: ClueKind) {
  const unsaved = new Map<string, ReturnType<typeof newNote>>()
  return async (id: string): Promise<boolean> => {
    const note = unsaved.get(id) ?? newNote(kind, id)
    unsaved.set(id, note)
    return !!(await openPopup(NotePopup, { kind, ...note })) && unsaved.delete(id)
  }
}
