import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { getBatchOssUrl, getOssUrl } from '@/core/api/files'
import { viewDocument } from '@/platform/documents'
import { getOssUrls, openDocument } from './fileLinks'

vi.mock('@/core/api/files')
vi.mock('@/platform/documents')
vi.mock('./request', () => ({ isOk: (reply?: { code?: string }) => reply?.code === '200' }))

beforeEach(() => {
  vi.useFakeTimers()
  vi.mocked(getOssUrl).mockImplementation(({ url }) => Promise.resolve({ code: '200', data: `${url}&signed` }))
  vi.mocked(getBatchOssUrl).mockImplementation(({ urlList }) =>
    Promise.resolve({ code: '200', data: Object.fromEntries(urlList.map(url => [url, `${url}&signed`])) }),
  )
})
afterEach(() => vi.useRealTimers())

it('keeps a signed link as long as it was signed for, whatever a later caller asks', async () => {
  expect(await getOssUrls('a?ext=1_', 60)).toBe('a?ext=1_&signed')
  vi.advanceTimersByTime(59_000)
  await getOssUrls('a?ext=1_', 1800)
  expect(getOssUrl).toHaveBeenCalledTimes(1)
  vi.advanceTimersByTime(2_000)
  await getOssUrls('a?ext=1_', 1800)
  expect(getOssUrl).toHaveBeenCalledTimes(2)
})

it('signs what is private and new in a list with one request', async () => {
  await getOssUrls('b?ext=1_')
  expect(await getOssUrls(['open', 'b?ext=1_', 'c?ext=1_', 'd?ext=1_'])).toEqual([
    'open',
    'b?ext=1_&signed',
    'c?ext=1_&signed',
    'd?ext=1_&signed',
  ])
  expect(getBatchOssUrl).toHaveBeenCalledExactlyOnceWith({ urlList: ['c?ext=1_', 'd?ext=1_'], validSeconds: 1800 })
  expect(await getOssUrls('d?ext=1_&signed')).toBe('d?ext=1_&signed')
})

it('shows the link as it is when it cannot be signed', async () => {
  vi.mocked(getOssUrl).mockRejectedValueOnce(new Error('no connection'))
  expect(await getOssUrls('e?ext=1_')).toBe('e?ext=1_')
  expect(await getOssUrls('e?ext=1_')).toBe('e?ext=1_&signed')
})

it('opens documents on the web only', async () => {
  vi.mocked(viewDocument).mockResolvedValue({ ok: true, value: undefined })
  for (const link of ['javascript:alert(1)', 'file:///etc/passwd', 'https://files.example/a.pdf'])
    await openDocument(link)
  expect(vi.mocked(viewDocument).mock.calls.map(([link]) => link)).toEqual(['https://files.example/a.pdf'])
})
