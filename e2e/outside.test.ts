import { stateOf } from '../backend/areas/bills/bills'
import { addCustomer } from '../backend/areas/people/customers'
import { book } from '../backend/areas/reservations/actions'
import { expect, test, told, type App } from './app'

function reserveWithoutHouse({ store }: App) {
  const tenantId = '26800138'
  const customerId = addCustomer(store, { tenantId, name: '沈佳宜', phone: '13612345678' }).id
  return book(store, { tenantId, customerId, money: 50_000, signDate: Date.now(), signEmpId: 'e138001' })
}

test('a reservation is tied to the house that was picked last', async ({ app }) => {
  const { screen, page } = app
  const reservation = reserveWithoutHouse(app)
  await app.signIn()
  await app.visit(`pages/reserve/associated?id=${reservation.id}&fullAddress=翠苑那边的两室`)
  const link = screen.getByRole('button', { name: '关联房源' })
  await screen.getByRole('textbox').fill('翠苑 三区')
  await screen
    .getByRole('button', { name: /承租人/ })
    .first()
    .click()
  await screen.locator('.van-field__clear').tap()
  await expect(link).toBeHidden()

  await screen.getByRole('textbox').fill('1栋2单元1301')
  await screen.getByRole('button', { name: /翠苑三区1栋2单元1301室/ }).click()
  await link.click()
  await told(page, '关联房源成功')
  expect(reservation.roomId).toBe('h1')
})

test('a payer settles a bill on the page behind a link that the app builds', async ({ app }) => {
  const { page, store } = app
  const { id } = reserveWithoutHouse(app)
  await page.goto(
    `${store.origin}/gateway/#/pages/transfer/jumpcmas?&path=pages/contract/contractDetail&query=id=${id}`,
  )
  await expect(page.getByText('¥500.00')).toBeVisible()
  await page.getByRole('button', { name: '确认支付' }).click()
  await told(page, '支付成功')
  expect(stateOf(store, store.bills.by('source', id)[0]!).outstanding).toBe(0)
})

test('a page that the app shows takes the whole screen', async ({ app }) => {
  await app.signIn()
  await app.visit(`pages/contract/webView?url=${app.store.origin}/gateway/isc/outside/page/old`)
  await expect(app.screen.frameLocator('iframe').getByText('链接已失效')).toBeVisible()
  expect((await app.screen.locator('iframe').boundingBox())!.height).toBeGreaterThan(700)
})
