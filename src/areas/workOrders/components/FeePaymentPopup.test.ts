import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { openedPopups } from '@/components/overlay/dialogs'
import { connectEndpoints } from '@/core/endpoint'
import FeePaymentPopup from './FeePaymentPopup.vue'

it('pays the colleague in whose name somebody only slipped, and asks before it pays somebody else by their phone', async () => {
  const payee = { payName: '赵敏', payPhone: '13800000001', userId: 'e1' }
  const popup = mount(FeePaymentPopup, { props: { payee, role: '维修人', show: true } })
  async function payeeNamed(name: string, isTheirs?: boolean) {
    await popup.get('[data-field$=payName] input').setValue(name)
    popup.getComponent({ name: 'OwnPopup' }).vm.$emit('save')
    await flushPromises()
    openedPopups.at(-1)?.settle(isTheirs)
    await flushPromises()
    return popup.emitted('finish')?.at(-1)
  }
  expect(await payeeNamed('王磊')).toBeUndefined()
  expect(await payeeNamed('赵敏')).toEqual([payee])
  expect(await payeeNamed('王磊', true)).toEqual([{ ...payee, payName: '王磊', userId: '' }])
})

it('leaves a colleague’s phone with them when a namesake is chosen whose own came masked', async () => {
  connectEndpoints(async () => ({ code: 200, data: [{ id: 'e2', name: '赵敏', phone: '139****0002' }] }))
  const payee = { payName: '赵敏', payPhone: '13800000001', userId: 'e1' }
  const popup = mount(FeePaymentPopup, { props: { payee, role: '维修人', show: true } })
  await popup.get('[data-field$=payName] input').trigger('focus')
  await vi.waitUntil(() => popup.find('.suggestion').exists())
  await popup.get('.suggestion').trigger('click')
  expect(popup.get<HTMLInputElement>('[data-field$=payPhone] input').element.value).toBe('')
})
