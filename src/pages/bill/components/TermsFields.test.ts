/*
 * Switches the terms of a new bill between standing alone and joining an existing bill. The chosen
 * bill and its remark must return for the same tenant, while another tenant calls for a new
 * choice.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { reactive } from 'vue'
import { BillParty } from '@/areas/bills/codes'
import { newTerms } from '@/areas/bills/rules/adding'
import SegmentSwitch from '@/components/form/SegmentSwitch.vue'
import { chooseRecord } from '@/components/pickers/chooseRecord'
import { connectEndpoints } from '@/core/endpoint'
import TermsFields from './TermsFields.vue'

vi.mock('@/components/pickers/chooseRecord', () => ({ chooseRecord: vi.fn() }))

it('has the chosen bill back with the remark that was typed for it, but not for another tenant', async () => {
  const bill = { id: 'b2', billName: '第2期租金', beginTime: '2027-02-28', endTime: '2027-05-29' }
  connectEndpoints(async () => ({ code: 200, data: [bill] }))
  // Only the first call gets this bill; a later one resolves to nothing.
  vi.mocked(chooseRecord).mockResolvedValueOnce(bill)
  const terms = reactive(newTerms('2026-12-31'))
  const of = (bizId: string) => ({ bizType: BillParty.tenant, bizId })
  const fields = mount(TermsFields, { props: { modelValue: terms, scope: of('c1') } })
  async function turn(kind: number) {
    fields.getComponent(SegmentSwitch).vm.$emit('update:modelValue', kind)
    await flushPromises()
    return terms.joined?.comment
  }
  await turn(1)
  terms.joined!.comment = '并入维修费'
  // The calls run from left to right: 0 takes the joined bill away, 1 brings it back with its
  // remark.
  expect([await turn(0), await turn(1)]).toEqual([undefined, '并入维修费'])
  await turn(0)
  await fields.setProps({ scope: of('c2') })
  await turn(1)
  // One call for c1 and one for c2; going back and forth within c1 added none.
  expect(chooseRecord).toHaveBeenCalledTimes(2)
})
