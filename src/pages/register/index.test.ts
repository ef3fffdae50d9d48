import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { toastText } from '@/core/feedback'
import Register from './index.vue'

it('tells what a hidden password leaves out', async () => {
  const AppScreen = { template: '<div><slot /><slot name="footer" /></div>' }
  const password = mount(Register, { global: { stubs: { AppScreen } } }).get<HTMLInputElement>('[type="password"]')
  await password.setValue('abc12345')
  expect(toastText.value).toBe('')
  await password.setValue('abc@12345')
  expect(password.element.value).toBe('abc12345')
  expect(toastText.value).toContain('其他字符没有填入')
})
