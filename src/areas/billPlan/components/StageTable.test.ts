/*
 * Drives the stage table as a user would, with the pickers replaced by a mock that answers at
 * once. The tests feed emitted stages back as props where a later step builds on them, because the
 * table's parent owns the list.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { h, reactive } from 'vue'
import { expect, it, vi } from 'vitest'
import { newStage, type Stage } from '../rules/stages'
import StageTable from './StageTable.vue'

/**
 * Vitest moves `vi.mock` above the imports, so the object its factory uses has to be hoisted too.
 * Tests set `key` before they click.
 */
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
    // The new props must have arrived before the stage is read.
    await table.vm.$nextTick()
    months.push(table.props('modelValue')[0]!.freeMonth)
  }
  // The term runs from January to June, so switching on frees 6 months. Switching off gives 0, not
  // the 1 it began with.
  expect(months).toEqual([6, 0])
})

it('leaves rent-free days as they are that were only looked at, also where they are more than a month has', async () => {
  const terms = { beginTime: '2024-01-01', endTime: '2026-12-31', price: 300_000, periodMonth: 3 }
  // 45 days are more than a month's wheel can show, so confirming unchanged wheels could easily
  // overwrite them.
  const stage = newStage(terms.beginTime, terms.endTime, terms, terms, { freeMonth: 0, freeDays: 45 })
  const table = mount(StageTable, { props: { terms, modelValue: [stage] } })
  await table
    .findAll('.van-field')
    .find(row => row.text().includes('免租期'))!
    .trigger('click')
  await flushPromises()
  expect(table.emitted('update:modelValue')).toBeUndefined()
})

it('has the later stages with their rents again once a last day that was a slip is put right', async () => {
  const terms = { beginTime: '2024-01-01', endTime: '2026-12-31', price: 300_000, periodMonth: 3 }
  const years = [2024, 2025, 2026].map((year, index) =>
    newStage(`${year}-01-01`, `${year}-12-31`, { ...terms, price: 300_000 + index * 10_000 }, terms),
  )
  // Reactive, so that each emitted list renders the table again before the next click.
  const form = reactive({ stages: years })
  const take = (stages: Stage[]) => void (form.stages = stages)
  const table = mount(() => h(StageTable, { terms, modelValue: form.stages, 'onUpdate:modelValue': take }))
  // `find` takes the first end date, that of the first stage. Ending it on the term's last day
  // leaves 1 stage; an earlier day brings back all 3.
  for (const [day, count] of [
    ['2026-12-31', 1],
    ['2025-06-30', 3],
    ['2024-12-31', 3],
  ] as const) {
    picked.key = day
    await table
      .findAll('.van-field')
      .find(row => row.text().includes('结束日期'))!
      .trigger('click')
    await flushPromises()
    expect(form.stages).toHaveLength(count)
  }
  // Compares whole stages, so the rents of 310,000 and 320,000 must have returned as well.
  expect(form.stages).toEqual(years)
})
