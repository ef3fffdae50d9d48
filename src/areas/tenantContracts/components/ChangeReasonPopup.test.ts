/*
 * Mounts the popup against a fake back end that knows a single reason, `far`, and checks what its
 * confirm button emits.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import type { ChangeReason } from '@/areas/afterRent/api/applications'
import { dictionary } from '@/core/dictionaries'
import { connectEndpoints } from '@/core/endpoint'
import ChangeReasonPopup from './ChangeReasonPopup.vue'

it('takes the recorded reason, and asks for one where the refused change tells none', async () => {
  connectEndpoints(async ({ url }) => ({
    code: 200,
    data: url.includes(dictionary.customerChangeReason) ? [{ id: 'far', name: '离公司太远' }] : [],
  }))
  async function confirm(initial: Partial<ChangeReason>) {
    const PopupButtons = { template: `<b @click="$emit('confirm')" />` }
    // Both slots are rendered so that the button is found whichever of them holds it; `get` throws
    // when there is no match.
    const OwnPopup = { template: '<div><slot /><slot name="bottom" /></div>' }
    const props = { show: true, title: '', initial: initial as ChangeReason }
    const popup = mount(ChangeReasonPopup, { props, global: { stubs: { OwnPopup, PopupButtons } } })
    await flushPromises()
    await popup.get('b').trigger('click')
    await flushPromises()
    // Undefined when `finish` was not emitted at all, which is how a confirmation without a reason
    // is told from one with it.
    return popup.emitted('finish')?.[0]?.[0]
  }
  const recorded = { changeReasonId: 'far', changeReasonType: 1 } as const
  expect(await confirm(recorded)).toEqual(recorded)
  expect(await confirm({ changeReasonId: '' })).toBeUndefined()
})
