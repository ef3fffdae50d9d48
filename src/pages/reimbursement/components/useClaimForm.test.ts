import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { ClaimStatus } from '@/areas/payments/codes'
import { connectEndpoints } from '@/core/endpoint'
import { useClaimForm } from './useClaimForm'

vi.mock('@/components/overlay/dialogs', async original => ({
  ...(await original<object>()),
  confirm: async () => false,
}))
vi.mock('@/core/navigation', async original => ({
  ...(await original<object>()),
  useScreen: () => ({ query: { type: 'editIndex', id: 'c1' } }),
}))

it.each([
  ['as it did', '李四', '李四'],
  ['now the one who makes it', '张三', '王五'],
])('a claim that another employee makes anew pays %s', async (_whom, payerName, paid) => {
  const stored = { id: 'c1', status: ClaimStatus.refused, applyId: 'e1', applyEmpName: '张三', payerName }
  connectEndpoints(async ({ url }) => ({
    code: 200,
    data: url.endsWith('/audit_view') ? { ...stored, feeInfoList: [], fileList: [] } : undefined,
  }))
  let claim!: ReturnType<typeof useClaimForm>
  mount({ setup: () => void (claim = useClaimForm()), render: () => null })
  await flushPromises()
  Object.assign(claim.parties, { applyId: 'e2', applyEmpName: '王五' })
  await claim.changeApplicant('张三')
  expect(claim.payee.payerName).toBe(paid)
})

it('a number that was typed gives way once the department numbers its claims itself', async () => {
  const stored = { id: 'c1', status: ClaimStatus.refused, reimbursementNo: 'BX1', applyDeptId: 'd1' }
  connectEndpoints(async ({ url, data }) => ({
    code: 200,
    data: url.endsWith('/audit_view')
      ? { ...stored, feeInfoList: [], fileList: [] }
      : url.includes('number')
        ? Number((data as { deptId: string }).deptId === 'd2')
        : undefined,
  }))
  let claim!: ReturnType<typeof useClaimForm>
  mount({ setup: () => void (claim = useClaimForm()), render: () => null })
  await flushPromises()
  claim.form.reimbursementNo = 'BX2'
  expect(claim.form.reimbursementNo).toBe('BX2')
  claim.parties.applyDeptId = 'd2'
  await flushPromises()
  expect(claim.form.reimbursementNo).toBe('BX1')
})

it('asks for what came masked of the employee who gets the money, and keeps what was typed for them', async () => {
  const known = {
    name: '李四',
    phone: '138****1234',
    idCardNo: '330106********1234',
    payeePaymentNo: '6222021202007741265',
  }
  const paid = { payerName: '王五', payerPhone: '13800001111', paymentAccount: '6228480010001234567' }
  let isLost = true
  connectEndpoints(async ({ url }) => {
    if (url.endsWith('/audit_view')) return { code: 200, data: { id: 'c1', ...paid, feeInfoList: [], fileList: [] } }
    if (isLost && url.includes('employee')) throw new Error('offline')
    return { code: 200, data: url.includes('employee') ? known : undefined }
  })
  let claim!: ReturnType<typeof useClaimForm>
  mount({ setup: () => void (claim = useClaimForm()), render: () => null })
  await flushPromises()
  await claim.choosePayee({ id: 'e1', name: '王五', phone: paid.payerPhone })
  expect(claim.payee.paymentAccount).toBe(paid.paymentAccount)
  await claim.choosePayee({ id: 'e2', name: '李四' })
  expect(claim.payee.paymentAccount).toBe('')
  isLost = false
  await claim.choosePayee({ id: 'e2', name: '李四' })
  const account = { payerName: '李四', payerPhone: '', payerIdNo: '', paymentAccount: known.payeePaymentNo }
  expect({ ...claim.payee }).toMatchObject(account)
  claim.payee.paymentAccount = '6217000010001234567'
  await claim.choosePayee({ id: 'e2', name: '李四' })
  expect(claim.payee.paymentAccount).toBe('6217000010001234567')
  await claim.choosePayee({ id: 'e3', name: '李四' })
  expect(claim.payee.paymentAccount, 'of the same name').toBe(known.payeePaymentNo)
})
