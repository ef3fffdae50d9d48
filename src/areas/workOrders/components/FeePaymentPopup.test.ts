import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import FeePaymentPopup from './FeePaymentPopup.vue'

it('pays the colleague in whose name somebody only slipped, and nobody else by their phone', async () => {
  const payee = { payName: '赵敏', payPhone: '13800000001', userId: 'e1' }
  const popup = mount(FeePaymentPopup, { props: { payee, role: '维修人', show: true } })
  const payeeNamed = async (name: string) => {
    await popup.get('[data-field$=payName] input').setValue(name)
    popup.getComponent({ name: 'OwnPopup' }).vm.$emit('save')
    return popup.emitted('finish')?.at(-1)
  }
  expect(await payeeNamed('赵敏敏')).toBeUndefined()
  expect(await payeeNamed('赵敏')).toEqual([payee])
})
