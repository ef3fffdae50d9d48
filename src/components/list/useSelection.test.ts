/*
 * Drives useSelection through a ref of rows, with no component around it. Each test swaps the
 * array in the ref and reads the selection on the very next line, which works because the watcher
 * inside flushes synchronously. The three tests differ in options: the defaults, onlyListed and
 * grows.
 */
import { expect, it } from 'vitest'
import { shallowRef } from 'vue'
import { useSelection } from './useSelection'

const bill = (id: string, due = 100) => ({ id, due })

it('keeps what was ticked across filters, as the list last showed it', () => {
  const rows = shallowRef([bill('a'), bill('b'), bill('paid', 0)])
  const selection = useSelection({ rows: () => rows.value, key: row => row.id, selectable: row => row.due > 0 })
  selection.toggleAll()
  expect([selection.keys, selection.state]).toEqual([['a', 'b'], 'all'])

  rows.value = [bill('c'), bill('d')]
  selection.toggle(bill('c'))
  expect(selection.state).toBe('some')
  selection.toggleAll()
  selection.toggleAll()
  // The second toggleAll unticks only c and d, which are listed; a and b stay because the present
  // list doesn't hold them.
  expect([selection.keys, selection.state]).toEqual([['a', 'b'], 'none'])

  rows.value = [bill('a', 40), bill('b', 0)]
  // The listed a replaces the kept one, so 40 stands for 100; b is due 0, no longer selectable,
  // and drops out.
  expect(selection.rows).toEqual([bill('a', 40)])
})

it('drops what has left a list of which nothing else counts', () => {
  const rows = shallowRef([bill('a'), bill('b')])
  const selection = useSelection({ rows: () => rows.value, key: row => row.id, onlyListed: true })
  selection.toggleAll()
  rows.value = [bill('a', 200), bill('c')]
  expect(selection.rows).toEqual([bill('a', 200)])
})

it('ticks later rows only after all were asked for, not where each was ticked by hand', () => {
  const rows = shallowRef([bill('a')])
  const selection = useSelection({ rows: () => rows.value, key: row => row.id, grows: true })
  const load = (id: string) => (rows.value = [...rows.value, bill(id)])
  selection.toggle(bill('a'))
  load('b')
  expect(selection.keys).toEqual(['a'])
  selection.toggleAll()
  load('c')
  expect(selection.keys).toEqual(['a', 'b', 'c'])
  selection.toggle(bill('a'))
  load('d')
  // Unticking a ended the growing, so d comes in unticked.
  expect(selection.keys).toEqual(['b', 'c'])

  rows.value = [bill('e')]
  selection.toggleAll()
  rows.value = [bill('f'), bill('g')]
  // With grows, toggleAll first forgets b and c, and the next list then takes the place of e.
  expect(selection.keys).toEqual(['f', 'g'])
})
