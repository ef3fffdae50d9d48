/*
 * Takes goods, photos and meter readings through the handover editor, for moving in (scene 1) and
 * moving out (scene 2), and follows the damages of a moving out to a bill. The contracts and
 * meters are looked up in the store by their traits and not by fixed ids. What was entered is
 * checked on the reopened page or, at the end, in the stored bill and handover.
 */
import { stateOf } from '../backend/areas/bills/bills'
import { handoverOf } from '../backend/areas/handover/actions'
import { expect, test, told } from './app'
import { formOf } from './forms'

const EDITOR = 'pages/contractSubcontract/tenant/property-edit'

test('keeps goods, photos and readings of a moving out, and marks the meter that fails', async ({ app }) => {
  const { page, screen, store } = app
  // A meter that gives no reading is wanted, so that one row fails while the electric meter of the
  // same room succeeds.
  const { roomId } = store.meters.all().find(meter => meter.isSilent)!
  const [contract] = store.tenantContracts.by('room', roomId)
  const meter = (name: string) => screen.getByRole('group', { name, exact: true }).first()
  const save = () => screen.getByRole('button', { name: '保存' }).click()
  await app.signIn()
  await app.visit(`${EDITOR}?bizId=${contract!.id}&sceneType=2`)

  await screen.getByRole('button', { name: '获取最新读数' }).click()
  await expect(meter('水表')).toContainText('读取失败')
  const reading = String(store.meters.get(`electric_${roomId}`)!.reading)
  await expect(meter('电表').getByRole('textbox')).toHaveValue(reading, { timeout: 10_000 })
  await page.goBack()

  await meter('燃气表').getByRole('button', { name: '燃气表的图片和备注' }).click()
  // The wait for the file chooser starts before the click that opens it; started afterwards, it
  // could miss the event.
  const chooser = page.waitForEvent('filechooser')
  await screen.getByRole('button', { name: '上传图片' }).click()
  await (await chooser).setFiles({ name: '表盘.png', mimeType: 'image/png', buffer: await page.screenshot() })
  await expect(screen.getByText('上传中')).toBeHidden()
  await expect(screen.locator('img')).toBeVisible()
  await save()
  await expect(meter('燃气表')).toBeVisible()
  await save()
  await told(page, '请检查必填项')
  // A photo alone isn't enough: the gas meter needs a reading too, which is why the save before
  // was refused.
  await meter('燃气表').getByRole('textbox').fill('88.5')
  await save()
  await told(page, '编辑成功')

  await app.visit(`${EDITOR}?bizId=${contract!.id}&sceneType=2`)
  await expect(meter('电表').getByRole('textbox')).toHaveValue(reading)
  await expect(meter('燃气表').getByRole('textbox')).toHaveValue('88.5')
  await expect(meter('燃气表').getByRole('button', { name: '燃气表的图片和备注' })).toHaveText('1')
})

test('a reading of the moving in stays as it is, though the meter has run on since', async ({ app }) => {
  const { page, screen, store } = app
  // Takes a moving in whose first meter already has a reading. The visit to the picture page and
  // back must not replace it by the meter's current one.
  const { bizId, lists } = store.handovers.all().find(one => one.lists.roomEnergyDeliveryList[0]?.meterRead)!
  const { name, value } = lists.roomEnergyDeliveryList[0]!
  const meter = screen.getByRole('group', { name, exact: true }).first()
  await app.signIn()
  await app.visit(`${EDITOR}?bizId=${bizId}&sceneType=1`)
  await meter.getByRole('button', { name: /的图片和备注/ }).click()
  await expect(page).toHaveURL(/pic-comment/)
  await page.goBack()
  await expect(meter.getByRole('textbox')).toHaveValue(String(value))
})

test('bills the damages of one house of several, less the money left on its meter', async ({ app }) => {
  const { page, screen, store } = app
  const { id: bizId, roomIds } = store.tenantContracts.all().find(contract => contract.roomIds.length > 1)!
  const roomId = roomIds[0]!
  const gas = screen.getByRole('group', { name: '燃气表' })
  const save = () => screen.getByRole('button', { name: '保存' }).click()
  await app.signIn()

  for (const [sceneType, money] of [
    ['1', '20'],
    ['2', '50'],
  ] as const) {
    await app.visit(`${EDITOR}?bizId=${bizId}&sceneType=${sceneType}&deliveryId=${roomId}`)
    await gas.getByRole('radio', { name: '金额' }).click()
    await gas.getByRole('textbox').fill(money)
    // The moving out stays open and unsaved, as the damages are still to be entered in it.
    if (sceneType === '2') break
    await save()
    await told(page, /交割成功|编辑成功/)
  }
  await screen
    .getByRole('button', { name: /的图片和备注/ })
    .first()
    .click()
  await screen.getByRole('radio', { name: '有损坏' }).click()
  await save()
  await told(page, '请输入需租客赔偿金额')
  await screen.locator('.form-field', { hasText: '维修金额' }).locator('input').fill('120.5')
  // A slip to the other choice loses nothing, neither here nor on the bill.
  for (const name of ['无损坏', '有损坏']) await screen.getByRole('radio', { name }).click()
  await save()
  await expect(screen).toContainText('维修费120.5元')
  await save()

  // The gas meter held 20 at the moving in and 50 at the moving out, so 30 goes back to the
  // tenant: 120.50 - 30 = 90.50.
  await expect(screen.locator('.cell', { hasText: '合计' })).toContainText('+90.50')
  const remark = screen.locator('textarea')
  await remark.fill('床板断裂')
  const { choose, row } = formOf(app)
  // Each of the two kinds of bill keeps its own remark: what is typed for the merged bill must not
  // overwrite that of the separate one, which is back after the switch.
  await choose('账单类型', '合并到指定账单内')
  await remark.fill('含维修')
  // Choosing the bill that is already chosen must leave the remark alone.
  await choose('合并账单', await row('合并账单').locator('.van-field__control').innerText())
  await expect(remark).toHaveValue('含维修')
  await choose('账单类型', '独立账单')
  await expect(remark).toHaveValue('床板断裂')
  await screen.getByRole('button', { name: '确认交割' }).click()
  await told(page, '物业交割交割成功')
  // Bills are kept in hundredths, so 90.50 is 9050.
  expect(stateOf(store, store.bills.by('source', bizId).at(-1)!).total).toBe(9050)
  expect(handoverOf(store, { bizId, roomId, scene: 2 })!.lists.roomGoodsDeliveryList[0]!.isAlreadyGenDamages).toBe(1)
})
