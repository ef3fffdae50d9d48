/*
 * Runs uploadFile against a fake XMLHttpRequest and fake timers, so that time-outs, queueing and
 * replies happen on command. A test calls start, then plays the server by setting responseText and
 * calling onload, or lets time pass.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { session } from '@/core/session'
import { uploadFile } from './uploadFile'

/**
 * Vitest moves vi.mock above the imports, so what its factory uses has to be hoisted too.
 */
const platform = vi.hoisted(() => ({ isPhone: false }))
vi.mock('@/core/navigation')
// A getter, so that a test can turn the platform into a phone after the modules have loaded.
vi.mock('@/platform/result', async original =>
  Object.defineProperty({ ...(await original<object>()) }, 'isPhone', { get: () => platform.isPhone }),
)

class FakeTransfer {
  /**
   * Set by open, so it shows which transfer began last; an upload that waits in the queue leaves
   * it unchanged.
   */
  static latest: FakeTransfer
  upload: { onprogress?: (progress: object) => void } = {}
  status = 200
  responseText = ''
  onload?: () => void
  onabort?: (event: object) => void
  open = () => void (FakeTransfer.latest = this)
  send = () => {}
  /**
   * Made anew for each transfer, so the headers of one aren't mixed with those of another.
   */
  setRequestHeader = vi.fn()
  getResponseHeader = () => null
  abort = () => this.onabort?.({})
}

function start(file = new File(['x'], 'a.png')) {
  // The clock is replaced before the upload starts, or its time-out would run in real time.
  vi.useFakeTimers()
  vi.stubGlobal('XMLHttpRequest', FakeTransfer)
  const ended = vi.fn()
  void uploadFile(file, { bizType: 1, subBizType: 1 }).then(ended)
  return { ended, transfer: FakeTransfer.latest }
}
afterEach(() => {
  vi.useRealTimers()
  platform.isPhone = false
})

it('goes on while bytes move, and fails once they have stood still for the time-out', async () => {
  const { ended, transfer } = start()
  await vi.advanceTimersByTimeAsync(25_000)
  transfer.upload.onprogress!({ loaded: 1, total: 2 })
  await vi.advanceTimersByTimeAsync(25_000)
  expect(ended).not.toHaveBeenCalled()
  // 50 seconds have passed by now, but only 25 since the last progress; these 6 make it 31 and end
  // the upload.
  await vi.advanceTimersByTimeAsync(6_000)
  expect(ended).toHaveBeenCalledWith({ msg: '上传失败，请重试' })
})

it('gives a phone, which tells of no progress, the time that a large file needs', async () => {
  platform.isPhone = true
  const { ended } = start(new File([new Uint8Array(10_000_000)], 'a.png'))
  await vi.advanceTimersByTimeAsync(200_000)
  expect(ended).not.toHaveBeenCalled()
  // Ten million bytes are still under way after 200 seconds and given up by 231.
  await vi.advanceTimersByTimeAsync(31_000)
  expect(ended).toHaveBeenCalled()
})

it('lets photos pass a video that is on its way, and sends what has waited with the newest token', async () => {
  session.renew('first')
  const video = new File([new Uint8Array(11_000_000)], 'a.mp4')
  const { transfer: first } = start(video)
  start(video)
  // The second video has opened nothing yet, while the photo below starts at once.
  expect(FakeTransfer.latest).toBe(first)
  const { transfer: photo } = start()
  expect(photo).not.toBe(first)
  session.renew('second')
  first.responseText = '{"code":"200"}'
  first.onload!()
  await vi.advanceTimersByTimeAsync(0)
  // The end of the first video lets the waiting one open, and its header carries the token renewed
  // meanwhile.
  expect(FakeTransfer.latest).not.toBe(photo)
  expect(FakeTransfer.latest.setRequestHeader).toHaveBeenCalledWith('Authorization', 'Bearer second')
})

it('ends the session as any other request does', async () => {
  session.renew('token')
  const { transfer } = start()
  transfer.responseText = '{"code":"401"}'
  transfer.onload!()
  await vi.advanceTimersByTimeAsync(0)
  expect(session.isSignedIn.value).toBe(false)
})
