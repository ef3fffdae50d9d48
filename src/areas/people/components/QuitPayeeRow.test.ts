import { flushPromises, mount } from '@vue/test-utils'
import { reactive } from 'vue'
import { expect, it, vi } from 'vitest'
import { open } from '@/core/navigation'
import { payeeLayouts, type QuitPayee } from '../rules/payee'
import QuitPayeeRow from './QuitPayeeRow.vue'

vi.mock('@/core/navigation', async original => ({ ...(await original<object>()), open: vi.fn() }))

it('lets what was typed into an empty field be corrected in its editor, also where the payee is locked', async () => {
  const model: QuitPayee = reactive({ paymentName: '王芳', paymentPhone: '' })
  const limits = { required: [], locked: ['name', 'phone'] as ('name' | 'phone')[] }
  const row = mount(QuitPayeeRow, { props: { model, layout: payeeLayouts.quit, limits } })
  vi.mocked(open).mockResolvedValueOnce({ paymentName: '王芳', paymentPhone: '13800000008' })
  for (let visit = 0; visit < 2; visit++) {
    await row.getComponent({ name: 'FormField' }).trigger('click')
    await flushPromises()
  }
  expect(vi.mocked(open).mock.lastCall).toMatchObject([
    'pages/contractSubcontract/tenant/rentCollectionInfo',
    {},
    { payee: { paymentPhone: '13800000008' }, limits: { locked: ['name'] } },
  ])
})
