import { afterEach, expect, it, vi } from 'vitest'
import { session } from '@/core/session'
import { uploadFile } from './uploadFile'

vi.mock('@/core/navigation')

class FakeTransfer {
  static latest: FakeTransfer
  upload: { onprogress?: (progress: object) => void } = {}
  status = 200
  responseText = ''
  onload?: () => void
  onabort?: (event: object) => void
  open = () => void (FakeTransfer.latest = this)
  send = () => {}
  setRequestHeader = () => {}
  getResponseHeader = () => null
  abort = () => this.onabort?.({})
}

function start() {
  vi.useFakeTimers()
  vi.stubGlobal('XMLHttpRequest', FakeTransfer)
  const ended = vi.fn()
  void uploadFile(new File(['x'], 'a.png'), { bizType: 1, subBizType: 1 }).then(ended)
  return { ended, transfer: FakeTransfer.latest }
}
afterEach(() => void vi.useRealTimers())

it('goes on while bytes move, and fails once they have stood still for the time-out', async () => {
  const { ended, transfer } = start()
  await vi.advanceTimersByTimeAsync(25_000)
  transfer.upload.onprogress!({ loaded: 1, total: 2 })
  await vi.advanceTimersByTimeAsync(25_000)
  expect(ended).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(6_000)
  expect(ended).toHaveBeenCalledWith({ msg: '上传失败，请重试' })
})

it('ends the session as any other request does', async () => {
  session.renew('token')
  const { transfer } = start()
  transfer.responseText = '{"code":"401"}'
  transfer.onload!()
  await vi.advanceTimersByTimeAsync(0)
  expect(session.isSignedIn.value).toBe(false)
})
