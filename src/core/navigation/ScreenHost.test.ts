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
