import { nextTick } from 'vue'
import { expect, it, vi } from 'vitest'
import { openings } from '../overlay/openings'
import { useOperating } from './useOperating'

it('begins one operation at a time, also while an earlier one that has shown something ends', async () => {
  const { begin } = useOperating()
  let end = () => {}
  const earlier = begin(() => new Promise<void>(resolve => (end = resolve)))
  openings.value++
  await nextTick()
  const next = vi.fn(() => new Promise(() => {}))
  void begin(next)
  end()
  await earlier
  void begin(next)
  expect(next).toHaveBeenCalledOnce()
})
