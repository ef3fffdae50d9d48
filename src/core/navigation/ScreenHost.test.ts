import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { HOME, openPath, resetNavigation, screens, startNavigation } from './navigator'
import { registerScreens } from './routes'
import { useScreen } from './screen'
import ScreenHost from './ScreenHost.vue'

afterEach(resetNavigation)

it('leaves a screen whose input is lost before that does anything', async () => {
  const goOn = vi.fn()
  const picker = defineComponent(() => {
    goOn(useScreen({ needsInput: true }))
    return () => h('p')
  })
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  registerScreens({ picker })
  startNavigation({ first: () => ({ route: HOME }), unknownRoute: () => {}, exit: () => {} })
  openPath('picker')
  mount(ScreenHost, { props: { entry: screens[1]! } })
  await flushPromises()
  expect(goOn).not.toHaveBeenCalled()
  expect(screens.map(({ route }) => route)).toEqual([HOME])
})

it('says so when a screen breaks, and tries again', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const error = vi.spyOn(console, 'error').mockImplementation(() => {})
  let isSound = false
  const bill = defineComponent(() => {
    if (!isSound) throw new Error('No flows')
    return () => h('p', '账单')
  })
  registerScreens({ bill })
  startNavigation({ first: () => ({ route: HOME }), unknownRoute: () => {}, exit: () => {} })
  openPath('bill')
  const host = mount(ScreenHost, {
    props: { entry: screens[1]! },
    global: {
      stubs: { AppIcon: true, VanButton: { template: '<button><slot /></button>' } },
      config: { errorHandler() {} },
    },
  })
  await expect.poll(() => host.text()).toBe('页面出错了重试返回')
  expect(error).toHaveBeenCalled()
  isSound = true
  await host.find('button').trigger('click')
  await expect.poll(() => host.text()).toBe('账单')
})
