import { expect, test } from 'vitest'
import { arrange, emphasisOf, type BarLayout } from './arrange'

const names = (items: { name: string }[]) => items.map(item => item.name).join('')

test.each<[BarLayout, number, number, string]>([
  ['sorted', 0, 2, '||'],
  ['sorted', 2, 2, '||21'],
  ['sorted', 3, 3, '||321'],
  ['sorted', 4, 2, '|43|21'],
  ['sorted', 6, 2, '56|43|21'],
  ['listed', 1, 2, '||1'],
  ['listed', 5, 2, '|543|21'],
  ['listed', 6, 2, '56|43|21'],
])('%s, %i operations, %i of them large: %s', (layout, count, large, expected) => {
  const operations = Array.from({ length: count }, (_, index) => ({ name: `${index + 1}`, sort: index + 1 }))
  const given = layout === 'sorted' ? operations.toReversed() : operations
  const arranged = arrange(given, layout, large)
  expect([arranged.more, arranged.small, arranged.large].map(names).join('|')).toBe(expected)
})

test('puts what destroys at the end of the list', () => {
  const operations = ['1', '2', '3', '4', '删除', '5', '作废', '6'].map(name => ({ name }))
  expect(names(arrange(operations, 'listed').more)).toBe('56删除作废')
})

test.each([
  ['收款', 'main'],
  ['置为无效', 'red'],
  ['申请驳回', 'red'],
  ['解绑账号', 'red'],
  ['断电', 'red'],
  ['取消工单', 'red'],
])('%s, asked for as the main button, looks %s', (name, look) => {
  expect(emphasisOf({ name, emphasis: 'main' }, true)).toBe(look)
})
