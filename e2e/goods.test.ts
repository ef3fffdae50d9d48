/*
 * Moves goods between a room and a warehouse through the screens, puts a house on letting
 * platforms and looks at what stock a new house may draw on. The tests press buttons and read the
 * messages, and add faults to the store where a reply has to go wrong. The first one also checks
 * the stock that is left in the store.
 */
import { goodsOf } from '../backend/areas/goods/state'
import { expect, test, told, type App } from './app'

/**
 * The last match is taken because a sheet opened over the page may repeat a button's name.
 */
const tap = ({ screen }: App, name: string) => screen.getByRole('button', { name, exact: true }).last().click()

test('five chairs go to the warehouse, two come back into the room, and one is scrapped', async ({ app }) => {
  const { page, screen, store } = app
  const chairs = screen.locator('.asset', { hasText: '椅子' })
  const field = (label: string) => screen.locator('.form-field', { hasText: label })
  await app.signIn()
  await app.visit('pages/house/detail?houseId=h1')
  await tap(app, '查看明细')
  await tap(app, '添加物品')
  await field('物品').click()
  await tap(app, '椅子')
  await screen.getByRole('spinbutton').fill('5')
  await tap(app, '保存')

  await chairs.click()
  await tap(app, '调配')
  await screen.getByRole('radio', { name: '库房' }).click()
  await field('调配地址').click()
  await screen.getByText('西湖总仓').click()
  // One more than the five in the room, to see the limit named and the field marked before the
  // right number is sent.
  await field('调配数量').getByRole('textbox').fill('6')
  await tap(app, '保存')
  await told(page, '调配数量不能超过5')
  await expect(field('调配数量')).toHaveClass(/failed/)
  await field('调配数量').getByRole('textbox').fill('5')
  await tap(app, '保存')

  await tap(app, '库房调取')
  await screen.locator('.list-card', { hasText: '椅子' }).click()
  await screen.getByRole('spinbutton').fill('2')
  await expect(screen.getByText('西湖总仓 - 调取 【椅子*2】')).toBeVisible()
  await tap(app, '确定')
  await chairs.click()
  await tap(app, '报废')
  // The reply has the code of a success but carries no data, and the app must not take that for a
  // scrapping. The fault holds once, so the next try goes through.
  store.faults.add({ path: '/app2b/assets/scrapped', times: 1, reply: { code: '200' } })
  await tap(app, '确定')
  await told(page, '未报废任何物品')
  await screen.getByText('直接丢弃').click()
  await field('丢弃数量').getByRole('textbox').fill('1')
  await tap(app, '确定')

  // 5 - 5 + 2 - 1 = 1 chair is left in the room.
  await expect(chairs).toContainText('× 1')
  await page.goBack()
  await expect(screen.getByText('椅子 X 1')).toBeVisible()
  // The warehouse got 5 and gave 2 back, which leaves 3; the scrapped chair came out of the room.
  expect(goodsOf(store, 'wh1')).toContainEqual(expect.objectContaining({ name: '椅子', quantity: 3 }))
})

test('lists a house on two platforms, of which one refuses', async ({ app }) => {
  const { page, screen, store } = app
  await app.signIn()
  await app.visit('pages/house/detail?houseId=h1&tabIndex=11')
  await tap(app, '上架')
  await tap(app, '确定')
  await told(page, '请选择平台!')
  for (const name of ['闲鱼租房', '诸葛找房']) await tap(app, name)
  const reply = { code: '400', msg: '平台繁忙' }
  // Only the first attempt is refused. The chosen platforms must survive that, since the second
  // attempt doesn't choose them again.
  store.faults.add({ path: '/app2b/promotion_house/list_put_on', times: 1, reply })
  for (const name of ['确定', '同意并上架']) await tap(app, name)
  await told(page, reply.msg)
  for (const name of ['确定', '同意并上架', '我知道了']) await tap(app, name)
  await expect(screen.locator('.event', { hasText: '诸葛找房' })).toContainText('平台账号未开通', { timeout: 10_000 })
  await expect(screen.locator('.event', { hasText: '闲鱼租房' })).toContainText('成功')
})

test('a room of a new house is offered what its other rooms leave in the warehouse', async ({ app }) => {
  const { screen } = app
  const conditioners = screen.locator('.list-card', { hasText: '空调' }).first()
  async function lookInto(room: string) {
    await screen.getByText(room, { exact: true }).click()
    await screen.getByRole('button', { name: '空调' }).click()
    await tap(app, '库房调取')
  }
  await app.signIn()
  await app.visit('pages/houseExd/addhouse/hezu')
  await lookInto('房间A')
  await expect(conditioners).toContainText('3件')
  await conditioners.click()
  await screen.getByRole('spinbutton').fill('2')
  await tap(app, '确定')
  await expect(screen.getByRole('button', { name: '空调' })).toContainText('2')
  await tap(app, '保存')
  await lookInto('房间B')
  // 3 in stock less the 2 taken for room A.
  await expect(conditioners).toContainText('1件')
})
