import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { connectEndpoints } from '@/core/endpoint'
import { useReceiptForm } from './useReceiptForm'

vi.mock('@/core/navigation', async original => ({
  ...(await original<object>()),
  useScreen: () => ({ query: { id: 'r1' } }),
}))

it('issues a receipt over what was applied for, not over all that could be', async () => {
  const lines = [{ issueMoney: 500 }, { issueMoney: 0 }, { defaultAmount: 300 }, {}]
  const receiptDetailList = lines.map((line, id) => ({ id: String(id), availableAmount: 900, ...line }))
  connectEndpoints(async ({ url }) => ({
    code: 200,
    data: url.endsWith('/receipt/view') ? { id: 'r1', deptId: 'd1', receiptDetailList } : undefined,
  }))
  let receipt!: ReturnType<typeof useReceiptForm>
  mount({ setup: () => void (receipt = useReceiptForm()), render: () => null })
  await flushPromises()
  expect(receipt.form.lines.map(line => line.issueMoney)).toEqual([500, 0, 300, 900])
})
