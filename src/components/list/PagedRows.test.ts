import { flushPromises, mount } from '@vue/test-utils'
import { h } from 'vue'
import { expect, it, vi } from 'vitest'
import PagedRows from './PagedRows.vue'
import { usePagedList } from './usePagedList'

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
