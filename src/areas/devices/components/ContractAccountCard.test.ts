/*
 * Mounts the card over a faked endpoint and checks what it shows after a good reply, after a
 * refusal, and when the balance changes between loading and clearing.
 */
import { flushPromises, shallowMount } from '@vue/test-utils'
import { ref } from 'vue'
import { expect, it, vi } from 'vitest'
import { connectEndpoints } from '@/core/endpoint'
import { session } from '@/core/session'
import ContractAccountCard from './ContractAccountCard.vue'

// The card is mounted outside any page, so the screen hooks are replaced by ones that are always
// active; the rest of the module stays real.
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
  // A shallow mount would leave out what stands in the slot, so SectionCard gets a stub that
  // renders it.
  const card = shallowMount(ContractAccountCard, {
    props,
    global: { stubs: { SectionCard: { template: '<section><slot /></section>' } } },
  })
  await flushPromises()
  expect([card.find('dl').exists(), card.text().includes('水费剩余余额')]).toEqual([isShown, isShown])
  expect(card.find('section').exists()).toBe(isShown)
})

it('clears a balance as it is by now', async () => {
  let enterpriseWaterAccount = 1000
  const reply = () => ({ code: 200, data: { deviceAccountSetting: 1, enterpriseWaterAccount } })
  connectEndpoints(vi.fn(async () => reply()) as never)
  session.marks.value = new Set(['mk_contract_tenant_sdzzhql'])
  const shows = { template: '<section><slot /></section>' }
  const global = { stubs: { SectionCard: shows, OwnPopup: shows, VanButton: shows, VanCheckbox: shows } }
  const card = shallowMount(ContractAccountCard, { props: { contractId: 'c1', deptId: 'd1', signerName: '' }, global })
  await flushPromises()
  // Changes after the card has loaded 1000. The popup must show 50.0000, from 5000; an amount kept
  // from the first load would read 10.0000.
  enterpriseWaterAccount = 5000
  await card
    .findAll('section')
    .find(button => button.text() === '清零')!
    .trigger('click')
  await flushPromises()
  expect(card.text()).toContain('水表总账户（余额50.0000元）')
})
