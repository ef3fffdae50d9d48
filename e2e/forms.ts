/*
 * Finds a field by the text of its label and works it as a user would, so that tests need no
 * selectors of their own. The helpers are bound to one app, and typing, spinning and choosing
 * start from the same row lookup.
 */
import { expect, told, type App } from './app'

/** Ways to fill in the long forms, row by row. */
export function formOf({ page, screen }: App) {
  const row = (label: string) =>
    screen
      .locator('.form-field')
      .filter({ has: page.locator('.van-field__label', { hasText: label }) })
      .last()
  const press = (name: string) => screen.getByRole('button', { name }).last().click()

  async function type(label: string, text: string) {
    await row(label).locator('input').fill(text)
    await row(label).locator('input').blur()
  }

  async function spin(label: string, ...items: string[]) {
    await row(label).click()
    // The click event is dispatched because items of the wheel may lie out of view, where an
    // ordinary click would wait in vain.
    for (const item of items)
      await screen.locator('.van-picker-column__item').getByText(item, { exact: true }).dispatchEvent('click')
    await press('确定')
    await expect(screen.locator('.van-picker').first()).toBeHidden()
  }

  async function choose(label: string, option: string) {
    await row(label).click()
    await screen.locator('.sheet').getByText(option, { exact: true }).click()
    await expect(screen.locator('.sheet')).toBeHidden()
  }

  async function fillBasics(phone = '13711112222') {
    await type('姓名', '林小满')
    await type('手机号', phone)
    // With no items given, the date that the picker opens with is confirmed as it is.
    await spin('开始日期')
    await press('1年')
  }

  return {
    row,
    press,
    type,
    spin,
    choose,
    fillBasics,
    told: (text: string) => told(page, text),
  }
}
