/*
 * Mounts the handover row of a form against canned replies and checks when it loads, which
 * readings it fills in, and when it shows as filled in or required. Where the value matters later,
 * the update handler hands it back as a prop, as a parent's `v-model` would. Replies arrive
 * asynchronously, so each check first flushes the pending promises.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { connectEndpoints } from '@/core/endpoint'
import type { PropertyDelivery } from '../api'
import HandoverField from './HandoverField.vue'

it('asks again with the next tap for the meters that a lost connection has kept back, and once only', async () => {
  // One answer fails and one succeeds. A request beyond these two would find the queue empty.
  const answers = [Promise.reject(new Error('lost')), Promise.resolve({ code: 200, data: {} })]
  connectEndpoints(() => answers.shift()!)
  // The handler refers to `field` before it is assigned. That works only because the update comes
  // after `mount` has returned.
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
  // The first tap fetches what the failed request left out; after the second the value must still
  // be there.
  for (let tap = 0; tap < 2; tap++) {
    dispatchEvent(new Event('pointerdown'))
    expect(await hasCome()).toBe(true)
  }
})

it('begins with the readings that the company has set, whenever that comes, and for persons alone', async () => {
  connectEndpoints(async () => ({ code: 200, data: { roomEnergyDeliveryList: [{ name: '电表', brand: 0 }] } }))
  const field = mount(HandoverField, {
    props: {
      ...{ holder: 'tenantContract', query: { houseId: 'h1' }, presetsReadings: true },
      'onUpdate:modelValue': (modelValue: unknown) => field.setProps({ modelValue } as object),
    } as never,
    global: { stubs: { FormField: true } },
  })
  const readings: unknown[] = []
  // Props that a step doesn't name stay as they were, so the last step still has the config with 7
  // and switches off only `presetsReadings`. The reading goes from undefined to 7 and back to
  // undefined.
  for (const props of [{}, { config: { electMeter: { value: 7 } } }, { presetsReadings: false }]) {
    await field.setProps(props as object)
    await flushPromises()
    const { modelValue } = field.props() as unknown as { modelValue: PropertyDelivery }
    readings.push(modelValue.roomEnergyDeliveryList[0]!.value)
  }
  expect(readings).toEqual([undefined, 7, undefined])
})

it('takes the handover of what is made anew as filled in, and none of a renewal or a new one', async () => {
  connectEndpoints(async () => ({ code: 200, data: { comment: '钥匙两把' } }))
  // All rows get the same reply. Only the first has both the flag and a `bizId`; the second lacks
  // the flag, and the third names a house instead of a record.
  const rows = [
    { isMadeAnew: true, query: { bizId: 'c1' } },
    { query: { bizId: 'c1' } },
    { isMadeAnew: true, query: { houseId: 'h1' } },
  ].map(props =>
    mount(HandoverField, {
      props: { holder: 'tenantContract', ...props } as never,
      global: { stubs: { FormField: true } },
    }),
  )
  await flushPromises()
  expect(rows.map(row => row.html().includes('已填写'))).toEqual([true, false, false])
})

it('shows a star where only a meter has to be read', async () => {
  // The reply holds no goods and a water meter without a value, so the star can only come from
  // `waterMeter.required`.
  connectEndpoints(async () => ({ code: 200, data: { roomEnergyDeliveryList: [{ name: '水表', brand: 0 }] } }))
  const field = mount(HandoverField, {
    props: {
      ...{ holder: 'ownerContract', query: { houseId: 'h1' }, config: { waterMeter: { required: 1 } } },
      'onUpdate:modelValue': (modelValue: unknown) => field.setProps({ modelValue } as object),
    } as never,
    global: { stubs: { FormField: true } },
  })
  await flushPromises()
  // The stub renders the prop as an attribute, hence the string 'true'.
  expect(field.findComponent({ name: 'FormField' }).attributes('required')).toBe('true')
})
