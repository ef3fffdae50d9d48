/*
 * Checks that a half-typed new customer survives opening the sheet a second time. The book search
 * is mocked away, so the test deals with the form alone.
 */
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import InquirePerson from './inquire-person.vue'

vi.mock('@/core/navigation', async original => ({
  ...(await original<object>()),
  useScreen: () => ({ query: {} }),
  useScreenContext: () => undefined,
}))
vi.mock('./components/useBookSearch', () => ({ useBookSearch: () => ({ search: {}, list: {} }) }))

it('still holds what was typed of a new customer when their sheet is opened again', async () => {
  // The popup stub renders its content whether open or not, which is why the input can be found
  // before the first click.
  const stubs = {
    ListScreen: { template: '<div><slot name="footer" /></div>' },
    OwnPopup: { template: '<div><slot /></div>' },
  }
  const page = mount(InquirePerson, { global: { stubs } })
  const name = page.get<HTMLInputElement>('[data-field$=" name"] input')
  await page.get('.van-button').trigger('click')
  await name.setValue('王小明')
  // The second press opens the sheet again; a form that was reset on opening would empty the name
  // here.
  await page.get('.van-button').trigger('click')
  expect(name.element.value).toBe('王小明')
})
