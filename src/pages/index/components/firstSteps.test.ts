/*
 * Checks, on a mocked Android phone with a fingerprint reader, that the suggestions come one at a
 * time and in order, and that a second token brings none of them back.
 */
import { expect, it, vi } from 'vitest'
import { notice, openedPopups } from '@/components/overlay/dialogs'
import { session, type Employee } from '@/core/session'
import { suggestFirstSteps } from './firstSteps'

vi.mock('@/platform/result', async original => ({ ...(await original<object>()), phoneSystem: 'android' }))
vi.mock('@/platform/biometrics', () => ({ supportedBiometrics: async () => ({ ok: true, value: ['fingerPrint'] }) }))

it('offers signing in by finger also to whoever wants no password, after that, and in one company only', async () => {
  session.adopt({ token: 'first' })
  const employee = { isPasswordSet: 0 } as Employee
  for (const title of ['设置登录密码', '开通指纹登录']) {
    void notice('您还没有开启通知权限')
    // Of two calls at once the second has to return without opening a popup, while the first waits
    // behind the notice. That is why exactly one popup is expected below.
    const suggested = suggestFirstSteps(employee)
    await suggestFirstSteps(employee)
    await new Promise(done => setTimeout(done))
    expect(openedPopups).toHaveLength(1)
    openedPopups.pop()
    await expect.poll(() => openedPopups).toMatchObject([{ props: { title } }])
    openedPopups.pop()!.settle()
    await suggested
  }
  await suggestFirstSteps(employee)
  session.adopt({ token: 'second' })
  await suggestFirstSteps(employee)
  expect(openedPopups).toEqual([])
})
