import { expect, STEWARD, test, type App } from './app'

const tap = ({ page }: App, text: string) =>
  page.getByText(text, { exact: true }).locator('visible=true').last().click()
const type = ({ screen }: App, label: string, text: string) =>
  screen.locator('.form-field', { hasText: label }).locator('input').fill(text)

test('a lead is entered into the public pool, taken behind the slide check, and leads to a reservation', async ({
  app,
}) => {
  const { page, screen } = app
  await app.signIn()
  await app.visit('pages/source/addsource/index')
  await tap(app, '公客')
  await type(app, '姓名', '林小满')
  await type(app, '手机号', '13912340001')
  await tap(app, '保存')
  await expect(page.getByText('保存成功')).toBeVisible()

  await app.visit('pages/source/index?type=2')
  await screen.getByText('林小满 139****0001').click()
  await expect(screen.getByText('录入线索')).toBeVisible()
  await tap(app, '抢单')
  await page.locator('.knob').hover()
  await page.mouse.down()
  await page.mouse.move(385, 420, { steps: 4 })
  await page.mouse.up()
  await expect(page.getByText('确定将该线索转为您的私客吗？')).toBeVisible()
  await page.getByRole('button', { name: /^确[定认]$/ }).click()
  await expect(screen.getByText('私客详情')).toBeVisible()

  await tap(app, '更多')
  await tap(app, '预定')
  await expect
    .poll(() => screen.locator('input').evaluateAll(inputs => inputs.map(input => (input as { value?: string }).value)))
    .toContain('13912340001')
})

test('an employee without the right sees no pool', async ({ app }) => {
  await app.signIn(STEWARD)
  await app.visit('pages/source/index?type=2')
  await expect(app.page.getByText('暂无查看权限，请向管理员申请')).toBeVisible()
})
