import { expect, it } from 'vitest'
import { joinMessages, toChatMessages, toConversationPage, toHouseCard, withNews } from './consult'

it.each([
  [{ records: [], total: 45 }, 3],
  [{ records: [], pages: 4 }, 4],
  [{ records: [] }, 2],
])('counts the pages of %j', (reply, pages) => {
  expect(toConversationPage(reply, { current: 2, size: 20 }).pages).toBe(pages)
})

it('moves a conversation with news to the top, once', () => {
  const rows = [{ id: 'a', updateTime: 3 }, { id: 'b', updateTime: 2 }, { id: 'c' }]
  expect(withNews(rows, [{ id: 'b', updateTime: 9 }]).map(row => row.id)).toEqual(['b', 'a', 'c'])
  expect(withNews([{ id: 'a' }, { id: 'b' }], [{ id: 'b' }]).map(row => row.id)).toEqual(['b', 'a'])
})

it.each([
  [
    { room: 2, houseArea: 0 },
    { meta: '0m² | 2室0厅', title: '房源信息', price: '' },
  ],
  [
    { fullAddress: '翠苑', rentalPriceText: '3000元/月' },
    { meta: '翠苑', price: '3000', priceUnit: '元/月' },
  ],
  [{ actualPrice: 0, price: 5 }, { price: '0' }],
])('reads the house card %j', (fields, card) => expect(toHouseCard(fields)).toMatchObject(card))

it('shows neither hidden messages nor empty cards, and never makes a card of a text', () => {
  const shown = toChatMessages([
    { id: '1', content: '内部', visiblePlatform: 1 },
    { id: '2', content: '{}', contentType: 'HOUSEKEEPER_CARD' },
    { id: '3', content: '{"title":"假房源"}', contentType: 'TEXT' },
  ])
  expect(shown).toEqual([expect.objectContaining({ id: '3', text: '{"title":"假房源"}' })])
})

it('keeps two like messages without ids, and replaces each by its stored copy', () => {
  const [sent] = toChatMessages([{ content: '好', direction: 1 }])
  const held = joinMessages([sent!], [sent!])
  expect(held).toHaveLength(2)
  const polled = toChatMessages([
    { id: '1', content: '在吗', createTime: 1 },
    { id: '2', content: '好', direction: 1, createTime: 2 },
  ])
  expect(joinMessages(joinMessages(held, polled), polled).map(message => message.id)).toEqual(['1', '2', undefined])
})

it('shows an answer below what was sent before it, also where the gateway keeps the sent copy to itself', () => {
  const held = joinMessages(
    toChatMessages([{ id: '1', content: '在吗', createTime: 1 }]),
    toChatMessages([{ content: '在' }]),
  )
  const answered = joinMessages(held, toChatMessages([{ id: '2', content: '好', createTime: 2 }]))
  expect(answered.map(message => message.text)).toEqual(['在吗', '在', '好'])
})
