/*
 * Plays a user who types a note, leaves the form without sending it and comes back to find the
 * text still there. The first test then sends the note and deletes it again. The second reads its
 * contract id out of the app's store, so that the address fits the data it holds.
 */
import { currentContract } from '../backend/areas/tenantContracts/actions'
import { expect, test } from './app'

test('a note outlasts its closed sheet, shows on the house, and only its writer removes it', async ({ app }) => {
  const { screen } = app
  const press = (name: string) => screen.getByRole('button', { name, exact: true }).last().click()
  const latest = screen.getByRole('link', { name: /^跟进/ })
  await app.signIn()
  await app.visit('pages/house/index/share-detail?houseId=h11a')
  await latest.click()
  await press('添加跟进记录')
  await screen.getByPlaceholder('输入跟进记录').fill('周六带看')
  await press('关闭')
  await expect(screen.getByPlaceholder('输入跟进记录')).toBeHidden()
  await press('添加跟进记录')
  await press('确定')
  await expect(latest).toContainText('周六带看')

  await latest.click()
  // Exactly one delete button: a note that somebody else wrote must not offer one.
  await expect(screen.getByRole('button', { name: '删除' })).toHaveCount(1)
  await press('删除')
  await press('确定')
  await expect(latest).not.toContainText('周六带看')
})

test('a note on a contract outlasts a look at its other tabs', async ({ app }) => {
  const { screen, store } = app
  const tab = (name: string) => screen.getByRole('tab', { name, exact: true }).click()
  const note = screen.getByPlaceholder('输入跟进记录')
  await app.signIn()
  await app.visit(`pages/contract/tenant/detail?id=${currentContract(store, 'h2')!.id}&tabSign=records`)
  await screen.getByText('添加跟进记录').click()
  await note.fill('下月涨租')
  await screen.getByRole('button', { name: '关闭' }).click()
  await tab('合同详情')
  await tab('合同记录')
  await screen.getByText('添加跟进记录').click()
  await expect(note).toHaveValue('下月涨租')
})
