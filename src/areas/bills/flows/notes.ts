/*
 * Builds the settings with which the follow-up form writes notes on a bill; `add` joins the bill's
 * id to the note.
 */
import type { FollowUpWriting } from '@/areas/followUps/components/writing'
import { addBillNote } from '../api/operations'

export const billNoteWriting = (id: string, bizType = 24): FollowUpWriting => ({
  add: note => addBillNote({ id, ...note }),
  upload: { bizType, subBizType: 1 },
  placeholder: '添加跟进记录',
  maxlength: 100,
  needs: 'textOrPicture',
})
