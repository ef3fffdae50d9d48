import { effectScope, reactive } from 'vue'
import { expect, it, vi } from 'vitest'
import { session } from '@/core/session'
import { usePartDraft } from './usePartDraft'

const way = vi.hoisted(() => [
  { id: '1', route: 'pages/house', query: {} },
  { id: '2', route: 'pages/prices', query: {} },
])
vi.mock('@/core/navigation', async original => ({
  ...(await original<object>()),
  screens: way,
  useScreenContext: () => ({ entry: way[1] }),
}))

/** Opens a part of a house's form, types a price into it, and loses the session. */
function open(houseId: string, price: number, typed = price): number {
  way[0]!.query = { houseId }
  const part = reactive({ price })
  const scope = effectScope()
  scope.run(() => usePartDraft(part))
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
