/*
 * Pairs the endpoint that removes a follow-up note with the right this takes, and runs the removal
 * behind a question. `confirmRemoval` doesn't look at `mark`, so whoever offers the removal has to
 * check the right first.
 */
import { confirm, type MessageOptions } from '@/components/overlay/dialogs'
import type { ById, Endpoint } from '@/core/endpoint'
import { toast } from '@/core/feedback'
import type { Mark } from '@/core/marks'
import { okReply } from '@/core/request'
import { removeFollowUp, type FollowUpFamily } from '../api'
import { removalMark, type FollowUpSubject } from '../rules/removal'

/** How the notes of one record are removed. */
export interface FollowUpRemoval {
  mark: Mark | undefined
  remove: Endpoint<ById, void>
  question?: Pick<MessageOptions, 'title' | 'tips'>
  done?: string
}

export const followUpRemoval = (family: FollowUpFamily, subject?: FollowUpSubject): FollowUpRemoval => ({
  mark: removalMark(family, subject),
  remove: removeFollowUp[family],
})

/** Asks first; true when the note is gone. */
export async function confirmRemoval({ remove, question, done = '跟进记录删除成功' }: FollowUpRemoval, id: string) {
  const isRemoved = await confirm({
    icon: 'warning',
    title: '确定要删除所选的跟进记录吗?',
    tips: '删除后将不可恢复',
    danger: '确定',
    position: 'bottom',
    ...question,
    // A failed call leaves `okReply` with undefined, which becomes false here; the success toast
    // then depends on what `confirm` returns.
    submit: async () => (await okReply(remove({ id }))) !== undefined,
  })
  if (isRemoved) toast(done)
  return isRemoved
}
