import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import * as navigator from './navigator'
import {
  addBackHandler,
  back,
  finishScreen,
  goBack,
  goBackOver,
  HOME,
  isFormOpen,
  noteAsker,
  resetNavigation,
  screens,
  settled,
  showings,
  startNavigation,
} from './navigator'
import type { Route } from './declarations'
import { registerScreens } from './routes'

// The screens of this test are made up, so no area declares them.
type Go = (route: string, query?: object) => Promise<unknown>
const { open, jumpTo, redirect, relaunch } = navigator as unknown as Record<
  'open' | 'jumpTo' | 'redirect' | 'relaunch',
  Go
>

/** As a browser's: `go` answers later, and pushing forgets what lay ahead. */
class FakeHistory {
  entries: { state: unknown; url: string }[] = [{ state: null, url: '' }]
  index = 0
  get state() {
    return this.entries[this.index]!.state
  }
  pushState(state: unknown, _title: string, url: string) {
    this.entries.splice(++this.index, Infinity, { state: structuredClone(state), url })
  }
  replaceState(state: unknown, _title: string, url: string) {
    this.entries[this.index] = { state: structuredClone(state), url }
  }
  go(delta: number) {
    setTimeout(() => {
      if (!this.entries[this.index + delta]) return
      this.index += delta
      dispatchEvent(new PopStateEvent('popstate', { state: this.state }))
    })
  }
}

const names = () => screens.map(screen => screen.route)
const step = async (delta: number) => {
  fake.go(delta)
  await new Promise(resolve => setTimeout(resolve, 5))
  await settled()
}
let first: Route = HOME
const start = () => startNavigation({ first: () => ({ route: first }), unknownRoute: unknown, exit: () => {} })
const unknown = vi.fn()
let fake: FakeHistory

beforeEach(() => {
  registerScreens({ [HOME]: {}, a: {}, b: {}, c: {}, d: {}, 'pages/login/index': {} })
  vi.stubGlobal('history', (fake = new FakeHistory()))
  start()
})
afterEach(resetNavigation)

describe('the stack and the browser', () => {
  it('follows back, forward and reload', async () => {
    for (const route of ['a', 'b', 'c', 'd']) void open(route, { id: '1&2' })
    await settled()
    expect(fake.entries[4]!.url).toBe('#/d?id=1%262')
    await step(-2)
    expect(names()).toEqual([HOME, 'a', 'b'])
    await step(1)
    expect(names()).toEqual([HOME, 'a', 'b', 'c'])
    resetNavigation()
    start()
    expect(names()).toEqual([HOME, 'a', 'b', 'c'])
    expect(screens[3]!.query).toEqual({ id: '1&2' })
  })

  it('follows what opens at whatever moment after another change', async () => {
    for (let moments = 0; moments < 9; moments++) {
      void relaunch(HOME)
      await settled()
      void relaunch(HOME)
      for (let moment = 0; moment < moments; moment++) await undefined
      void open('a')
      await settled()
      expect(fake.entries[fake.index]!.url).toBe('#/a')
    }
  })

  it('asks what lies over the lowest screen before it lets the browser leave', async () => {
    dispatchEvent(new Event('click'))
    await settled()
    const close = addBackHandler(() => true)
    await step(-1)
    expect(fake.entries[fake.index]!.url).toBe(`#/${HOME}`)
    close()
    await step(-1)
    expect(fake.index).toBe(0)
  })

  it('does not lead back into an ended session', async () => {
    void open('a')
    void open('b')
    await settled()
    relaunch('pages/login/index')
    await settled()
    await step(1)
    expect(names()).toEqual(['pages/login/index'])
    expect(fake.index).toBe(0)
  })

  it('lets an open popup take the step back, whichever way it comes', async () => {
    void open('a')
    await settled()
    const closed = vi.fn()
    const remove = addBackHandler(() => {
      remove()
      closed()
      return true
    })
    await step(-1)
    expect(closed).toHaveBeenCalledOnce()
    expect(names()).toEqual([HOME, 'a'])
    expect(fake.index).toBe(1)
    goBack()
    expect(names()).toEqual([HOME])
  })

  it('goes back to an earlier step of a flow unless something holds the last one', () => {
    for (const route of ['a', 'b', 'c']) void open(route)
    const letGo = addBackHandler(() => true)
    goBackOver(2)
    expect(names()).toEqual([HOME, 'a', 'b', 'c'])
    letGo()
    goBackOver(2)
    expect(names()).toEqual([HOME, 'a'])
  })
})

describe('results', () => {
  it('go to the opener of the lowest screen left, also past a redirect', async () => {
    const result = open('a')
    void open('b')
    back()
    redirect('c')
    void open('d')
    back(2, 'chosen')
    expect(await result).toBe('chosen')
    expect(names()).toEqual([HOME])
  })

  it('close their own screen and no other, also when it is covered', async () => {
    const result = open('a')
    void open('b')
    finishScreen(screens[1]!, 'saved')
    expect([await result, names()]).toEqual(['saved', [HOME, 'b']])
  })

  it('still arrive when the user left during the save, and close nothing then', async () => {
    void open('a')
    const result = open('b')
    const form = screens[2]!
    form.saving = new Promise(resolve => setTimeout(resolve, 5)).then(() => finishScreen(form, 'saved'))
    const shown = showings.value
    back()
    expect([await result, names()]).toEqual(['saved', [HOME, 'a']])
    await settled()
    expect(showings.value).toBe(shown + 1)
  })

  it('close the steps that led to a save, also when the user has gone back to one of them meanwhile', () => {
    for (const step of ['a', 'b', 'c']) void open(step)
    const [form, last] = [screens[2]!, screens[3]!]
    form.saving = Promise.resolve()
    Object.assign(last, { saving: Promise.resolve(), isSending: true })
    goBack()
    expect(form.isSending).toBe(true)
    void open('d')
    finishScreen(last, undefined, 2)
    expect(names()).toEqual([HOME, 'a', 'd'])
    // Home is no such step, however many there should have been.
    finishScreen(screens[1]!)
    finishScreen(last, undefined, 4)
    expect(names()).toEqual([HOME, 'd'])
  })

  it('are undefined when the user just went back', async () => {
    const result = open('a')
    await settled()
    await step(-1)
    expect(await result).toBeUndefined()
  })
})

it('opens nothing for an answer that the user has not waited for', async () => {
  void open('a')
  const later = noteAsker()
  goBack()
  later()
  noteAsker()()
  void open('b')
  void jumpTo('b')
  expect(names()).toEqual([HOME])
  await new Promise(resolve => setTimeout(resolve))
  void open('b')
  const saved = noteAsker()
  finishScreen(screens[1]!)
  saved()
  void open('c')
  expect(names()).toEqual([HOME, 'c'])
  const ofRecord = noteAsker()
  jumpTo('a')
  ofRecord()
  void open('b')
  expect(names()).toEqual([HOME, 'c', 'a'])
  await new Promise(resolve => setTimeout(resolve))
  goBack()
  ofRecord()
  void open('b')
  expect(names()).toEqual([HOME, 'c', 'b'])
})

it.each([
  ['an answer', 'whoever stays', [HOME, 'a', 'b']],
  ['an answer', 'nobody who leaves', [HOME]],
  ['a tap', 'whoever leaves', [HOME, 'b']],
])('opens nothing over the question whether to leave, and then what %s leads to for %s', async (from, who, after) => {
  void open('a')
  const form = screens[1]!
  let decide = () => {}
  form.leaving = new Promise(resolve => (decide = () => resolve(true)))
  void form.leaving.then(() => {
    form.leaving = undefined
    if (who !== 'whoever stays') goBack()
  })
  if (from === 'an answer') noteAsker()()
  void open('b')
  expect(names()).toEqual([HOME, 'a'])
  await new Promise(resolve => setTimeout(resolve))
  decide()
  await new Promise(resolve => setTimeout(resolve, 5))
  expect(names()).toEqual(after)
})

it('counts what was typed as lost with the page until a save has sent it, also under the next step of the form', () => {
  void open('a')
  const form = screens[1]!
  form.forms.add(() => true)
  form.saving = new Promise(() => {})
  void open('b')
  expect(isFormOpen()).toBe(true)
  screens[2]!.isSending = true
  expect(isFormOpen()).toBe(false)
})

it('opens what a save or a tap leads to, though an answer for a screen that was left has come just before', () => {
  void open('a')
  const [unwanted, saved] = [noteAsker(), noteAsker(true)]
  goBack()
  unwanted()
  saved()
  void open('b')
  unwanted()
  document.body.click()
  void open('c')
  expect(names()).toEqual([HOME, 'b', 'c'])
})

it('retraces a trail of related records, of which the first stay as they were left', async () => {
  void open('a')
  for (let id = 1; id <= 14; id++) jumpTo('b', { id })
  expect(screens).toHaveLength(14)
  const kept = screens.slice(2, 13)
  const ids = []
  for (goBack(); screens.length > 2; goBack()) ids.push(screens.at(-1)!.query.id)
  expect(ids).toEqual(Array.from({ length: 13 }, (_, index) => `${13 - index}`))
  expect(kept.map(({ query }) => query.id)).toEqual(ids.reverse().slice(0, 11))
  expect(names()).toEqual([HOME, 'a'])
})

it('leads back and reloads to the record that a screen has gone on to', async () => {
  void open('a', { id: 1, tab: 2 })
  await settled()
  navigator.readdress(screens[1]!, { id: 3, tab: undefined })
  void open('b')
  await settled()
  goBack()
  resetNavigation()
  await step(-1)
  start()
  expect(screens[1]!.query).toEqual({ id: '3' })
})

it('says so when no screen has the route', async () => {
  expect(await open('nowhere')).toBeUndefined()
  expect(unknown).toHaveBeenCalledWith('nowhere')
})

it('goes back to home instead of opening it twice', () => {
  void open('a')
  void open('b')
  void open('pages/index/mine')
  expect(names()).toEqual([HOME])
  relaunch('a')
  void open('pages/index/mine')
  expect(screens.map(({ route, query }) => [route, query])).toEqual([[HOME, { key: 'user' }]])
})

it('opens a screen once for two quick taps', () => {
  void open('a', { id: 1 })
  void open('a', { id: 1 })
  expect(names()).toEqual([HOME, 'a'])
})

it('goes back from a lone screen to where the app begins now', () => {
  relaunch('a')
  first = 'pages/login/index'
  goBack()
  first = HOME
  expect(names()).toEqual(['pages/login/index'])
})
