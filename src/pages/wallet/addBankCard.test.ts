import { flushPromises, mount } from '@vue/test-utils'
import { h } from 'vue'
import { expect, it, vi } from 'vitest'
import { Platform } from '@/areas/wallet/codes'
import { connectEndpoints } from '@/core/endpoint'
import { open } from '@/core/navigation'
import { provideScreen } from '@/core/navigation/screen'
import { session } from '@/core/session'
import CardForm from './addBankCard.vue'

vi.mock('@/core/navigation', async original => ({ ...(await original<object>()), open: vi.fn() }))

const banks = { '6225885710230001': '招商银行', '6222021202007741265': '中国工商银行' }
const branch = { branchName: '招商银行西湖支行', branchNumber: '308331012345' }

async function startForm(query: object = {}, isNew = true) {
  const wallet = { id: 'w', platform: Platform.allinpay, userType: 1, isOwner: 1, status: 1 }
  const sent: unknown[] = []
  connectEndpoints(async ({ url, data }) => {
    if (url.includes('bind')) sent.push(data)
    if (url.includes('get_bank_name')) return { code: 200, data: banks[url.split('=')[1] as keyof typeof banks] ?? '' }
    return { code: 200, data: url.includes('get_owner_info') ? { name: '王芳' } : [wallet] }
  })
  const entry = { id: 'screen', route: 'pages/wallet/addBankCard', query: { id: 'w', ...query }, forms: new Set() }
  const host = mount({ setup: () => (provideScreen(entry as never), () => h(CardForm)) })
  await flushPromises()
  const input = (name: string) => host.get<HTMLInputElement>(`[data-field$=${name}] input`)
  async function type(no: string) {
    await input('bankCardNo').setValue(no)
    await input('bankCardNo').trigger('blur')
    await flushPromises()
    return input('branchBankName').element.value
  }

  async function choose() {
    vi.mocked(open).mockResolvedValueOnce(branch as never)
    await host.get('[aria-label=查找支行]').trigger('click')
    await flushPromises()
  }

  if (isNew) {
    await type('6225885710230001')
    await choose()
  }
  return { host, input, type, choose, sent }
}

it('keeps a branch while its card is put right, and lets it go with the bank', async () => {
  const { host, input, type, choose, sent } = await startForm()
  expect(await type('1')).toBe(branch.branchName)
  expect(await type('6225885710230001')).toBe(branch.branchName)
  expect(await type('6222021202007741265')).toBe('')
  expect(await type('6225885710230001')).toBe(branch.branchName)

  // One that is typed has no number.
  await choose()
  await input('branchBankName').setValue('西湖支行')
  await input('bankReservedPhone').setValue('13800000001')
  await host.get('.van-button--block').trigger('click')
  await flushPromises()
  expect(sent).toMatchObject([{ branchBankName: '西湖支行', branchNumber: '' }])
})

it("asks for another branch where a company's account turns out to be at a bank that only its holder can tell", async () => {
  const { input, type, choose } = await startForm({ isPublicAccount: '1' })
  await type('33050161624700000123')
  async function name(bank: string) {
    await input('bankName').setValue(bank)
    await input('bankName').trigger('blur')
    return input('branchNumber').element.value
  }
  expect(await name('农商银行')).toBe('')
  await choose()
  expect(await name('萧山农商银行')).toBe(branch.branchNumber)
  expect(await name('杭州银行')).toBe('')
})

it('lets the branch of a restored form go with its bank', async () => {
  const before = await startForm({ isPublicAccount: '1' })
  session.end()
  before.host.unmount()
  const { input } = await startForm({ isPublicAccount: '1' }, false)
  expect(input('branchNumber').element.value).toBe(branch.branchNumber)
  await input('bankName').setValue('杭州银行')
  await input('bankName').trigger('blur')
  expect(input('branchNumber').element.value).toBe('')
})

it('asks for the bank of a restored card again: its number may have been put right last', async () => {
  const before = await startForm()
  await before.input('bankCardNo').setValue('6222021202007741265')
  session.end()
  before.host.unmount()
  const { input } = await startForm({}, false)
  await input('bankCardNo').trigger('blur')
  await flushPromises()
  expect([input('bankName').element.value, input('branchBankName').element.value]).toEqual(['中国工商银行', ''])
})
