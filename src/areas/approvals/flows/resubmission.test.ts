/*
 * Runs a resubmission against a mocked navigation stack and an API that always rejects, and reads
 * from the API mock's calls which approvals were marked. Before each test an 'old' resubmission is
 * begun, and its form stays open until `leaveForm` is called.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { markWorkflowResubmitted, openResubmission } from './resubmission'
import { setWorkFlowResubmitted } from '../api'

/**
 * Vitest lifts `vi.mock` above the imports, so what its factory spreads has to be hoisted as well.
 */
const stack = vi.hoisted(() => ({
  screens: [{ id: 'approval' }, { id: 'form' }],
  topScreen: { value: { id: 'approval' } },
}))
vi.mock('@/core/navigation', async original => ({ ...(await original<object>()), ...stack }))
vi.mock('../api', () => ({ setWorkFlowResubmitted: vi.fn(() => Promise.reject(new Error('down'))) }))

const marked = () => vi.mocked(setWorkFlowResubmitted).mock.calls.map(([{ id }]) => id)
let leaveForm: () => void

beforeEach(() => {
  vi.useFakeTimers()
  vi.mocked(setWorkFlowResubmitted).mockClear()
  // `leaveForm` is set by the time this line ends, because `openResubmission` runs without a pause
  // up to its call of the form.
  void openResubmission('old', () => new Promise<void>(resolve => (leaveForm = resolve)))
  return () => vi.useRealTimers()
})

test('the form marks the approval that it replaces, once, whether or not that works', async () => {
  vi.advanceTimersByTime(29 * 60_000)
  await markWorkflowResubmitted()
  await markWorkflowResubmitted()
  expect(marked()).toEqual(['old'])
})

test('a form that was left without a save leaves no approval to the next one', async () => {
  leaveForm()
  // Gives the code after `await openForm()` its turn; until then 'old' would still be stored.
  await Promise.resolve()
  await markWorkflowResubmitted()
  expect(marked()).toEqual([])
})

test('marks it also after another one was sent anew over its form', async () => {
  // The inner form marks 'other' and clears the key, then `openResubmission` puts 'old' back,
  // which gives the order below.
  await openResubmission('other', markWorkflowResubmitted)
  await markWorkflowResubmitted()
  expect(marked()).toEqual(['other', 'old'])
})

test('forgets it after half an hour, or when its screen was left', async () => {
  vi.advanceTimersByTime(31 * 60_000)
  await markWorkflowResubmitted()
  void openResubmission('new', () => new Promise(() => {}))
  // The array is shared and isn't refilled, so a test placed after this one would start without
  // the 'approval' screen.
  stack.screens.shift()
  await markWorkflowResubmitted()
  expect(marked()).toEqual([])
})
