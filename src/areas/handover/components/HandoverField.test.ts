import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { connectEndpoints } from '@/core/endpoint'
import HandoverField from './HandoverField.vue'

it('asks again with the next tap for the meters that a lost connection has kept back, and once only', async () => {
  const answers = [Promise.reject(new Error('lost')), Promise.resolve({ code: 200, data: {} })]
  connectEndpoints(() => answers.shift()!)
  const field = mount(HandoverField, {
    props: {
      holder: 'checkIn',
      query: { houseId: 'h1' },
      'onUpdate:modelValue': (modelValue: unknown) => field.setProps({ modelValue } as object),
    } as never,
    global: { stubs: { FormField: true } },
  })
  const hasCome = async () => {
    await flushPromises()
    return Boolean((field.props() as { modelValue?: unknown }).modelValue)
  }
  expect(await hasCome()).toBe(false)
  for (let tap = 0; tap < 2; tap++) {
    dispatchEvent(new Event('pointerdown'))
    expect(await hasCome()).toBe(true)
  }
})
