/*
 * Checks, on fake timers, which hits a keyword search shows while answers are late or overtaken,
 * and which parts of a text a keyword marks.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { ref } from 'vue'
import { highlightSegments } from '../common/highlight'
import { useKeywordSearch } from './useKeywordSearch'

afterEach(() => vi.useRealTimers())

it('shows the answer to the present text only', async () => {
  vi.useFakeTimers()
  const keyword = ref('slow')
  const search = useKeywordSearch<string>(
    () => keyword.value,
    text => new Promise(done => setTimeout(done, text === 'slow' ? 900 : 10, { code: 200, data: [text] })),
  )
  await vi.advanceTimersByTimeAsync(50)
  keyword.value = 'quick'
  await vi.advanceTimersByTimeAsync(1000)
  expect(search.rows).toEqual(['quick'])

  // The old hits stay for the pause plus `QUICK`, 200 + 500 = 700 ms: they stand at 300 and are
  // gone at 800, before the answer due at 1100.
  keyword.value = 'slow'
  await vi.advanceTimersByTimeAsync(300)
  expect(search.rows).toEqual(['quick'])
  await vi.advanceTimersByTimeAsync(500)
  expect(search).toMatchObject({ rows: [], state: 'searching' })
  keyword.value = ''
  await vi.advanceTimersByTimeAsync(1000)
  expect(search).toMatchObject({ rows: [], state: 'idle' })
})

// With `true` both matches are marked, otherwise the first alone.
it.each([
  ['A栋a座', 'a', '[A]栋a座'],
  ['1.5室(东)', '(东', '1.5室[(东])'],
  ['105室', '.', '105室'],
  ['A栋a座', 'a', '[A]栋[a]座', true],
])('finds in %s the keyword %s', (text, keyword, marked, all = false) => {
  const segments = highlightSegments(text, keyword, all)
  expect(segments.map(part => (part.highlight ? `[${part.text}]` : part.text)).join('')).toBe(marked)
})
