import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { newStage, type Stage } from '../rules/stages'
import StageTable from './StageTable.vue'

const { picked } = vi.hoisted(() => ({ picked: { key: '', rows: undefined as number[] | undefined } }))
vi.mock('@/components/pickers/pick', () => ({
  pickTime: async () => picked,
  /** Wheels begin at the top where they don't have the present row. */
  pickRows: async (_title: string, columns: string[][], indexes: number[]) =>
    picked.rows ?? indexes.map((index, column) => (columns[column]![index] ? index : 0)),
}))

it('waives no rent once a stage is no longer rent-free throughout', async () => {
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
  expect(months).toEqual([6, 0])
})

it('leaves rent-free days as they are that were only looked at, also where they are more than a month has', async () => {
  const terms = { beginTime: '2024-01-01', endTime: '2026-12-31', price: 300_000, periodMonth: 3 }
  const stage = newStage(terms.beginTime, terms.endTime, terms, terms, { freeMonth: 0, freeDays: 45 })
  const table = mount(StageTable, { props: { terms, modelValue: [stage] } })
  await table
    .findAll('.van-field')
    .find(row => row.text().includes('免租期'))!
    .trigger('click')
  await flushPromises()
  expect(table.emitted('update:modelValue')).toBeUndefined()
})
