/*
 * Checks that a note cut off by the end of the session comes back for the same record and for no
 * other. Each call of `writeOn` mounts a new sheet with an empty draft, so text can only come from
 * what was kept.
 */
import { mount } from '@vue/test-utils'
import { h } from 'vue'
import { expect, it } from 'vitest'
import { provideScreen } from '@/core/navigation/screen'
import { session } from '@/core/session'
import { newDraft, useWriting, type FollowUpWriting } from './writing'

/** Begins a note on a row of a list, and loses the session over what is typed. */
function writeOn(recordId: string, typed = ''): string {
  const entry = { id: 'screen', route: 'pages/source/index', query: {} }
  const writing: FollowUpWriting = { add: () => Promise.resolve({}), upload: { bizType: 24, subBizType: 1 }, recordId }
  const note = newDraft()
  const sheet = {
    setup() {
      useWriting(
        () => writing,
        note,
        () => {},
      )
      return () => null
    },
  }
  const host = mount({ setup: () => (provideScreen(entry as never), () => h(sheet)) })
  // Read before this call types anything, so it holds only what `useWriting` restored.
  const shown = note.content
  note.content ||= typed
  session.end()
  host.unmount()
  return shown
}

it('keeps a note for the record that it was typed for', () => {
  writeOn('first', '周六带看')
  expect(writeOn('second')).toBe('')
  expect(writeOn('first')).toBe('周六带看')
})
