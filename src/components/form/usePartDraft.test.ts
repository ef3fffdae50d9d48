import { effectScope, reactive } from 'vue'
import { expect, it, vi } from 'vitest'
import { session } from '@/core/session'
import { useDraft } from './useDraft'
import { usePartDraft } from './usePartDraft'

const way = vi.hoisted(() => [
  { id: '1', route: 'pages/house', query: {} },
  { id: '2', route: 'pages/prices', query: {} },
])
vi.mock('@/core/navigation', async original => ({
  ...(await original<object>()),
  screens: way,
  useScreenContext: () => ({ entry: way.at(-1) }),
}))

/** Opens a part of a house's form, types a price into it, and loses the session. */
function open(houseId: string, price: number, typed = price, place?: string): number {
  way[0]!.query = { houseId }
  const part = reactive({ price })
  const scope = effectScope()
  scope.run(() => usePartDraft(part, place))
  const opened = part.price
  part.price = typed
  session.end()
  scope.stop()
  return opened
}

it("keeps what was typed into a part of a record's form for that part alone", () => {
  open('a', 1000, 3000)
  expect([open('b', 1000), open('a', 1200), open('a', 1000)]).toEqual([1000, 1200, 3000])
})

it('keeps it apart from a part that looks the same, and drops it with the form around', () => {
  open('a', 1000, 3000, '厨房')
  expect(open('a', 1000, 1000, '卧室')).toBe(1000)
  const [form, part] = way.splice(0)
  way.push(form!)
  const scope = effectScope()
  scope.run(() => useDraft('house', reactive({ name: '' })))
  way.pop()
  scope.stop()
  way.push(form!, part!)
  expect(open('a', 1000, 1000, '厨房')).toBe(1000)
})
