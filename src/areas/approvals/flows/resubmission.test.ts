import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import {
  cacheWorkflowResubmitAuditInstanceId,
  getWorkflowResubmitAuditInstanceId,
  markWorkflowResubmitted,
  openResubmission,
} from './resubmission'
import { setWorkFlowResubmitted } from '../api'

const stack = vi.hoisted(() => ({
  screens: [{ id: 'approval' }, { id: 'form' }],
  topScreen: { value: { id: 'approval' } },
}))
vi.mock('@/core/navigation', () => stack)
vi.mock('../api', () => ({ setWorkFlowResubmitted: vi.fn(() => Promise.reject(new Error('down'))) }))

beforeEach(() => {
  vi.useFakeTimers()
  cacheWorkflowResubmitAuditInstanceId('old')
})
afterEach(() => void vi.useRealTimers())

test('the form marks the approval that it replaces, once, whether or not that works', async () => {
  vi.advanceTimersByTime(29 * 60_000)
  await markWorkflowResubmitted()
  await markWorkflowResubmitted()
  expect(vi.mocked(setWorkFlowResubmitted).mock.calls).toEqual([[{ id: 'old' }]])
})

test('a form that was left without a save leaves no approval to the next one', async () => {
  await openResubmission('left', async () => {
    expect(getWorkflowResubmitAuditInstanceId()).toBe('left')
  })
  expect(getWorkflowResubmitAuditInstanceId()).toBeUndefined()
})

test('forgets it after half an hour, or when its screen was left', () => {
  vi.advanceTimersByTime(31 * 60_000)
  expect(getWorkflowResubmitAuditInstanceId()).toBeUndefined()
  cacheWorkflowResubmitAuditInstanceId('new')
  expect(getWorkflowResubmitAuditInstanceId()).toBe('new')
  stack.screens.shift()
  expect(getWorkflowResubmitAuditInstanceId()).toBeUndefined()
})
