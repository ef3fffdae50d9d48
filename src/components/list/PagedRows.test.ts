import { flushPromises, mount } from '@vue/test-utils'
import { defineComponent, h, type PropType } from 'vue'
import { expect, it, vi } from 'vitest'
import PagedRows from './PagedRows.vue'
import { usePagedList, type PagedList } from './usePagedList'

it('loads on when its end comes near, however many notices of it arrive together', async () => {
  type Notify = (notices: { isIntersecting: boolean }[]) => void
  const observers: Notify[] = []
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      constructor(notify: Notify) {
        observers.push(notify)
      }
      observe() {}
      unobserve() {}
      disconnect() {}
    },
  )
  const pages: number[] = []
  const screen = mount({
    setup() {
      const list = usePagedList({
        async fetch({ current, size }) {
          pages.push(current)
          return {
            code: '200',
            data: {
              records: Array.from({ length: size }, (_, index) => ({ id: current * 100 + index })),
              total: 25,
              pages: 3,
            },
          }
        },
      })
      return () => h(PagedRows, { list }, { row: ({ row }: { row: { id: number } }) => h('b', row.id) })
    },
  })
  await flushPromises()
  expect(
    screen
      .findAll('b')
      .map(row => row.text())
      .at(-1),
  ).toBe('109')

  observers.at(-1)!([{ isIntersecting: false }, { isIntersecting: true }])
  await flushPromises()
  expect(pages).toEqual([1, 2])
})

it("says so in place of a row that can't be drawn, until it can", async () => {
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      observe() {}
      unobserve() {}
      disconnect() {}
    },
  )
  vi.spyOn(console, 'error').mockImplementation(() => {})
  type Row = { id: number; labels?: string[] }
  const records: Row[] = [{ id: 1, labels: ['a'] }, { id: 2 }]
  const Card = defineComponent({
    props: { row: { type: Object as PropType<Row>, required: true } },
    setup: props => () => h('b', props.row.labels!.join()),
  })
  let list!: PagedList<Row>
  const screen = mount({
    setup() {
      list = usePagedList<Row>({ fetch: async () => ({ code: '200', data: { records, total: 2, pages: 1 } }) })
      return () => h(PagedRows<Row>, { list }, { row: ({ row }: { row: Row }) => h(Card, { row }) })
    },
  })
  await flushPromises()
  const shown = () => screen.findAll('.row').map(row => row.text())
  expect(shown()).toEqual(['a', '部分内容无法显示'])
  list.patchRow(2, { labels: ['b'] })
  await flushPromises()
  expect(shown()).toEqual(['a', 'b'])
})
