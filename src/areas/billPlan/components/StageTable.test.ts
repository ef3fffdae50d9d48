import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { newStage, type Stage } from '../rules/stages'
import StageTable from './StageTable.vue'

it('waives no more rent than before once a stage is no longer rent-free throughout', async () => {
  const terms = { beginTime: '2024-01-01', endTime: '2024-06-30', price: 300_000, periodMonth: 3 }
  const stage = newStage(terms.beginTime, terms.endTime, terms, terms, { freeMonth: 1, freeDays: 0 })
  const table = mount(StageTable, {
    props: {
      ...{ terms, modelValue: [stage] },
      'onUpdate:modelValue': (modelValue: Stage[]) => table.setProps({ modelValue }),
    },
  })
  const months = []
  for (const isOn of [true, false]) {
    table.findComponent({ name: 'SwitchField' }).vm.$emit('update:modelValue', isOn)
    await table.vm.$nextTick()
    months.push(table.props('modelValue')[0]!.freeMonth)
  }
  expect(months).toEqual([6, 1])
})
