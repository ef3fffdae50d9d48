/*
 * Mounts the edit button inside an editing context and checks that a second tap, made while the
 * first click is still pending, begins nothing more.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { defineComponent, h } from 'vue'
import { expect, it } from 'vitest'
import { provideEditing } from '@/components/frame/editing'
import type { RecordState } from '@/components/frame/useRecord'
import EditLink from './EditLink.vue'

it('begins one editor, however long that takes to open', async () => {
  let begun = 0
  // This promise never settles, so the editor is still opening when the second tap comes.
  const onClick = () => new Promise(() => void begun++)
  const record = { data: 'saved', failure: '', reload: async () => {} } as unknown as RecordState<string>
  const detail = mount(
    defineComponent(() => {
      provideEditing(record)
      return () => h(EditLink, { what: '签约信息', onClick })
    }),
  )
  for (let tap = 0; tap < 2; tap++) {
    await detail.find('button').trigger('click')
    await flushPromises()
  }
  expect(begun).toBe(1)
})
