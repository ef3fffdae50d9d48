import { flushPromises, mount } from '@vue/test-utils'
import { defineComponent, h, reactive } from 'vue'
import { expect, it } from 'vitest'
import { provideEditing, useEditing } from './editing'
import type { RecordState } from './useRecord'

it('begins an edit once, with what a colleague has saved meanwhile, and not where that is unknown', async () => {
  const record = reactive({
    data: 'shown',
    failure: '',
    async reload(): Promise<void> {
      record.data = 'saved meanwhile'
    },
  })
  const begun: string[] = []
  const Part = defineComponent({
    props: { text: { type: String, required: true } },
    setup(props) {
      const begin = useEditing()
      return () => h('button', { onClick: () => begin(() => begun.push(props.text)) })
    },
  })
  const detail = mount({
    setup() {
      provideEditing(record as unknown as RecordState<string>)
      return () => h(Part, { text: record.data })
    },
  })
  const button = detail.find('button')
  void button.trigger('click')
  void button.trigger('click')
  await flushPromises()
  expect(begun).toEqual(['saved meanwhile'])
  record.failure = '网络错误'
  await button.trigger('click')
  await flushPromises()
  expect(begun).toHaveLength(1)
})
