// @vitest-environment node
import { expect, it, vi } from 'vitest'
import { change, connectEndpoints, get, post } from './endpoint'

it.each([
  ['no query', () => get('/a')(), { method: 'get', url: '/a' }],
  ['a tail', () => get<{ text: string }>('/a/:text')({ text: '上/?' }), { method: 'get', url: '/a/%E4%B8%8A%2F%3F' }],
  [
    'fields in the address',
    () => post<object>('/a?id&mark&unset')({ id: 'x&y', mark: 1, size: 2 }),
    { method: 'post', url: '/a?id=x%26y&mark=1', data: { size: 2 } },
  ],
  [
    'fields that always go along',
    () => post<object>('/a', { always: { type: 1, size: 10 }, silent: true })({ size: 2 }, { silent: false }),
    { method: 'post', url: '/a', data: { type: 1, size: 2 }, silent: false },
  ],
  ['a list', () => change<string[]>('/a')(['x']), { method: 'post', url: '/a', data: ['x'], change: true }],
])('sends %s', async (_name, call, request) => {
  const carrier = vi.fn(() => Promise.resolve({}))
  connectEndpoints(carrier)
  await call()
  expect(carrier.mock.calls).toMatchObject([[request]])
})
