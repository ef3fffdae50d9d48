/*
 * Checks what is told after a confirmation was answered with something other than success: a
 * message where the transaction is still open, none where the state already explains itself. The
 * fake back end tells the requests apart by the end of their address, and a password of six digits
 * sets the confirmation off.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { ScanResult } from '@/areas/wallet/codes'
import { connectEndpoints } from '@/core/endpoint'
import { toastText } from '@/core/feedback'
import { session, type Employee } from '@/core/session'
import { useScanConfirmation } from './useScanConfirmation'

it.each([
  ['a password that was turned away without a word', ScanResult.ok, '确认未成功，请重新输入安全密码'],
  ['nothing where the screen itself says why', ScanResult.locked, ''],
])('tells of %s', async (_, standing, text) => {
  session.setEmployee({ empId: 'e1' } as Employee)
  toastText.value = ''
  let checked: ScanResult = ScanResult.ok
  connectEndpoints(async ({ url }) => {
    if (url.endsWith('_info')) return { code: 200, data: { amount: 100 } }
    if (url.endsWith('_check')) return { code: 200, data: checked }
    // Any other address is the confirmation. From here on a check answers with the standing of the
    // case, so the one that follows the refusal finds ok or locked.
    checked = standing
    return { code: 200, data: 446 }
  })
  let confirmation!: ReturnType<typeof useScanConfirmation>
  mount({ setup: () => void (confirmation = useScanConfirmation('')), render: () => null })
  await flushPromises()
  confirmation.password.value = '111111'
  await flushPromises()
  expect([confirmation.state.value, toastText.value]).toEqual([standing, text])
})
