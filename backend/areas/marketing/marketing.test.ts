// @vitest-environment node
import { expect, it } from 'vitest'
import { HouseType } from '@/areas/houses/codes'
import type { PromotionHouse } from '@/areas/marketing/api/promotion'
import { EquityType, PlatformCode, ShelfState } from '@/areas/marketing/codes'
import type { Page } from '@/core/endpoint'
import { startLetting } from '../tenantContracts/testSetup'
import { availableIn } from '../wallet/state'
import { book } from './equity'

/**
 * The running program is driven through its HTTP paths here, with a clock the tests set
 * themselves.
 */
const HOUSES = '/app2b/promotion_house'
const { fang, xianyu } = PlatformCode

// Follows one house through a paid listing on two platforms, then empties the coin balance and
// tries again.
it('charges for a listing, gives the coins of a refused one back, and lists nothing without coins', async () => {
  const { ask, post, token, store } = await startLetting()
  // Asks anew on each call, so the expectations below compare the balance at different moments.
  const coins = async () =>
    (await ask<{ nimcoinQuantity: number }>('/bizconfig/tenant_equity/get_simple')).nimcoinQuantity
  const list = async (query: object) =>
    (await ask<Page<PromotionHouse>>(`${HOUSES}/list`, { size: 500, ...query })).records
  // Takes a shared house that platform 1 already lists; the `!` makes the test fail here if the
  // seeded data has none.
  const { houseId } = (await list({ platform: 1, onShelfStatus: ShelfState.listed })).find(
    ({ houseType }) => houseType === HouseType.shared,
  )!
  const before = await coins()

  // One house on two platforms is two listings, and both are charged at once: 400 coins go, 200
  // for each.
  await ask(`${HOUSES}/list_put_on`, { houseIdList: [houseId], platformList: [xianyu, fang] })
  expect(await coins()).toBe(before - 400)
  // Fixed once and then returned by every call, so the clock jumps a minute and stands still
  // there. The platforms' answers show only after that time.
  const later = store.now() + 60_000
  store.now = () => later
  // One of the two listings was refused, so its 200 come back and 200 stay spent.
  expect(await coins()).toBe(before - 200)
  expect(await list({ platform: xianyu, onShelfStatus: ShelfState.listed })).toMatchObject([{ houseId }])
  expect(await list({ platform: fang, onShelfStatus: ShelfState.refused })).toMatchObject([{ houseId }])

  const { tenantId } = store.houses.rooms.get(houseId)!.home
  // Books away the whole balance, so that the next listing meets exactly 0 coins.
  book(store, { tenantId, equityType: EquityType.coins, changeType: 1, amount: await coins(), summary: '' })
  // Uses `post` where the other calls use `ask`, because the message of the refusal itself is
  // looked at.
  const refusal = await post(`${HOUSES}/one_key_put_on`, { platform: 1, selectedPlatform: [xianyu] }, token)
  expect([refusal.msg, await coins()]).toEqual(['推广币余额不足', 0])
})

it('leaves a house that was never listed as it is when all are taken off', async () => {
  const { ask, store } = await startLetting()
  const counts = () => ask<Record<number, number>>(`${HOUSES}/status_stat`, { platform: 1 })
  const before = await counts()
  await ask(`${HOUSES}/one_key_put_off`, { platform: 1, selectedPlatform: [1] })
  const later = store.now() + 60_000
  store.now = () => later
  // Taking all off must not turn houses that were never listed into ones that were taken off, so
  // their count stays equal.
  expect((await counts())[ShelfState.never]).toBe(before[ShelfState.never])
  const left = await ask<Page<PromotionHouse>>(`${HOUSES}/list`, { platform: 1, onShelfStatus: ShelfState.listed })
  // Locked houses may still be listed afterwards; any other house left in the list is an error.
  expect(left.records.filter(({ isLocked }) => !isLocked)).toEqual([])
})

it('books coins that are paid out of a wallet once the payment is confirmed', async () => {
  const { ask, store } = await startLetting()
  const held = async () => ({
    coins: (await ask<{ nimcoinQuantity: number }>('/bizconfig/tenant_equity/get_simple')).nimcoinQuantity,
    money: availableIn(store, 'w-main'),
  })
  const before = await held()
  const order = { accountId: 'w-main', amount: 10_000, equityType: EquityType.coins }
  const started = await ask<object>('/wallet/biz/universal_payment_apply', order)
  // Applying for the payment moves neither coins nor money; both wait for the confirmation.
  expect(await held()).toEqual(before)
  // The code is read out of the text message sent last, so no other message may be sent between
  // the application and this line.
  const smsVerifyCode = /验证码 (\d{6})/.exec(store.outbox.at(-1)!.text)![1]
  await ask('/wallet/biz/transaction_confirm', { ...started, smsVerifyCode })
  // Coins and money move by the same number: 10,000 more of the one, 10,000 less of the other.
  expect(await held()).toEqual({ coins: before.coins + 10_000, money: before.money - 10_000 })
})
