/*
 * Taps the row of a payee whose phone was typed into an empty record, and reads what the editor is
 * opened with; `open` is a mock, the rest of navigation stays real.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { open } from '@/core/navigation'
import { payeeLayouts } from '../rules/payee'
import QuitPayeeRow from './QuitPayeeRow.vue'

vi.mock('@/core/navigation', async original => ({ ...(await original<object>()), open: vi.fn() }))

it('lets what was typed into an empty field be corrected in its editor, also where the payee is locked', async () => {
  const limits = { required: [], locked: ['name', 'phone'] as ('name' | 'phone')[] }
  const known = [{ paymentName: '王芳', paymentPhone: '' }]
  const held = { typed: { paymentPhone: '13800000008' } }
  const model = { ...known[0], ...held.typed }
  const row = mount(QuitPayeeRow, { props: { model, known, held, layout: payeeLayouts.quit, limits } })
  await row.getComponent({ name: 'FormField' }).trigger('click')
  await flushPromises()
  // The name was on record and stays locked. The phone was empty there, so its lock is lifted.
  expect(vi.mocked(open).mock.lastCall).toMatchObject([
    'pages/contractSubcontract/tenant/rentCollectionInfo',
    {},
    { held, limits: { locked: ['name'] } },
  ])
})
