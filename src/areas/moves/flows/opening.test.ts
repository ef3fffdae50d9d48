import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import type { CheckInRecord } from '@/areas/checkIns/api'
import { CertificateKind } from '@/areas/people/codes'
import { useContractForm } from '@/areas/tenantContracts/flows/form/useContractForm'
import { formVariants } from '@/areas/tenantContracts/rules/variant'
import { connectEndpoints } from '@/core/endpoint'
import { beginAfterStay } from './opening'

vi.mock('@/components/overlay/dialogs')

it('keeps the passport and the co-residents of an occupant who signs a contract, though the company asks for neither', async () => {
  const fieldsObj = {
    customerInfo: { personal: { certificateType: { default: 1, unEditable: 1 } } },
    _mode: { togetherBasic: { isShow: 0 } },
  }
  connectEndpoints(async ({ url }) => ({
    code: 200,
    data: url.includes('module_field_config') ? { fieldsObj } : undefined,
  }))
  const perfectInfo = { name: 'Ann', phone: '13900000000', idType: CertificateKind.passport, idNo: 'E12345678' }
  const stay = {
    beginTime: 0,
    perfectInfo,
    annexList: [],
    togetherPersonList: [{ name: 'Ben' }],
  } as unknown as CheckInRecord
  const draft = effectScope().run(() => useContractForm({ variant: formVariants.roomChange, mode: 'new' }))!
  await beginAfterStay(draft, stay)
  expect(draft.form.signer).toMatchObject({ certificateType: CertificateKind.passport, certificateNo: 'E12345678' })
  const sent = await draft.finish(() => true)
  expect(sent?.contractSignerForm.togetherList).toMatchObject([{ name: 'Ben' }])
})
