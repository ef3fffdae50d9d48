import { mount } from '@vue/test-utils'
import { h } from 'vue'
import { expect, it } from 'vitest'
import { provideScreen } from '@/core/navigation/screen'
import { session } from '@/core/session'
import MessageBox from './MessageBox.vue'

/** Asks why a row of a list is to be undone, and loses the session over what is typed. */
function askAbout(recordId: string, typed?: string): string {
  const options = { title: '撤销充值', recordId, input: { type: 'textarea' } } as const
  const entry = { id: 'screen', route: 'pages/smart-meter/detail', query: { id: 'm1' } }
  const host = mount({
    setup() {
      provideScreen(entry as never)
      return () => h(MessageBox, { options, show: true })
    },
  })
  const field = host.findComponent({ name: 'van-field' })
  const shown = field.props('modelValue') as string
  if (typed) field.vm.$emit('update:modelValue', typed)
  session.end()
  host.unmount()
  return shown
}

it('keeps a reason for the row that it was typed for', () => {
  askAbout('first', '金额填错')
  expect(askAbout('second')).toBe('')
  expect(askAbout('first')).toBe('金额填错')
})
