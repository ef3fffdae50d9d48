import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { change, post } from '@/core/endpoint'
import { goBack, HOME, openPath, registerScreens, screens, startNavigation } from '@/core/navigation'
import { resetNavigation } from '@/core/navigation/navigator'
import '.'
// On a busy machine, loading it with the first request would take too long.
import './wireReader'

const lookUp = post<object>('/look_up')
const save = change<{ note: string }>('/save')
let answer = () => {}
const saved: string[] = []

beforeEach(() => {
  saved.length = 0
  const answered = new Promise<void>(resolve => (answer = resolve))
  vi.stubGlobal('fetch', async (url: string, { body }: { body: string }) => {
    if (url.endsWith('/save')) saved.push((JSON.parse(body) as { note: string }).note)
    else await answered
    return new Response('{"code":"200"}')
  })
  registerScreens({ form: defineComponent(() => () => h('div')) })
  startNavigation({ first: () => ({ route: HOME }), unknownRoute: () => {}, exit: () => {} })
})
afterEach(() => {
  resetNavigation()
  vi.unstubAllGlobals()
})

/** Opens a form whose save first looks something up. */
function saveForm(note: string) {
  openPath(`form?note=${note}`)
  screens.at(-1)!.saving = lookUp({}).then(() => save({ note }))
}

it.each([
  ['answer', false],
  ['question whether to leave', true],
])('sends no save that was given up, though the next one has waited for the same %s', async (_name, isAsked) => {
  saveForm('first')
  goBack()
  saveForm('corrected')
  if (isAsked) screens.at(-1)!.leaving = new Promise(stay => setTimeout(stay, 100, false))
  answer()
  await expect.poll(() => saved).not.toEqual([])
  expect(saved).toEqual(['corrected'])
})
