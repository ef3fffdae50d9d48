/*
 * Mounts the opening state with a wallet that still says `toSign` while the faked backend already
 * answers `inUse`, and expects `changed` to be emitted more than once within four seconds of fake
 * time.
 */
import { mount } from '@vue/test-utils'
import { expect, it, onTestFinished, vi } from 'vitest'
import { connectEndpoints } from '@/core/endpoint'
import type { WalletAccount } from '@/areas/wallet/api/accounts'
import { OpeningCheck, Platform, WalletStatus } from '@/areas/wallet/codes'
import OpeningState from './OpeningState.vue'

it('goes on asking while the list of wallets lags behind the platform', async () => {
  vi.useFakeTimers()
  // Real timers come back even when an expectation fails.
  onTestFinished(() => void vi.useRealTimers())
  connectEndpoints(async () => ({ code: 200, data: { status: WalletStatus.inUse, phoneAuth: OpeningCheck.passed } }))
  const wallet = { id: 'w', platform: Platform.yeepay, status: WalletStatus.toSign } as WalletAccount
  const state = mount(OpeningState, { props: { wallet } })
  await vi.advanceTimersByTimeAsync(4000)
  expect(state.emitted('changed')?.length).toBeGreaterThan(1)
  state.unmount()
})
