import { flushPromises, shallowMount } from '@vue/test-utils'
import { ref } from 'vue'
import { expect, it, vi } from 'vitest'
import { connectEndpoints } from '@/core/endpoint'
import ContractAccountCard from './ContractAccountCard.vue'

vi.mock(import('@/core/navigation'), async original => ({
  ...(await original()),
  useScreenContext: (() => ({ active: ref(true) })) as never,
  useScreen: (() => ({ active: ref(true), onShow: vi.fn(), onPullDown: vi.fn() })) as never,
}))

it.each([
  ['an account', { code: 200, data: { deviceAccountSetting: 1 } }, true],
  ['a refusal', { code: 500, msg: '未开通' }, false],
])('shows what a tenant has paid ahead, and nothing after a refusal: %s', async (_, reply, isShown) => {
  connectEndpoints(vi.fn(async () => reply) as never)
  const props = { contractId: 'c1', deptId: 'd1', signerName: '林小满' }
  const card = shallowMount(ContractAccountCard, {
    props,
    global: { stubs: { SectionCard: { template: '<section><slot /></section>' } } },
  })
  await flushPromises()
  expect([card.find('dl').exists(), card.text().includes('水费剩余余额')]).toEqual([isShown, isShown])
  expect(card.find('section').exists()).toBe(isShown)
})
