/*
 * Mounts the card form against a faked backend to check two things: a picked branch is dropped
 * when the card number changes, and a branch name typed by hand goes out without the number of the
 * picked one. `startForm` answers the requests, fills in a first card with its branch unless told
 * otherwise, and returns helpers that work on the same mounted form. What the binding request
 * carries is collected in `sent`.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { h } from 'vue'
import { expect, it, vi } from 'vitest'
import { Platform } from '@/areas/wallet/codes'
import { connectEndpoints } from '@/core/endpoint'
import { open } from '@/core/navigation'
import { provideScreen } from '@/core/navigation/screen'
import CardForm from './addBankCard.vue'

vi.mock('@/core/navigation', async original => ({ ...(await original<object>()), open: vi.fn() }))

const banks = { '6225885710230001': '招商银行', '6222021202007741265': '中国工商银行' }
const branch = { branchName: '招商银行西湖支行', branchNumber: '308331012345' }

async function startForm(query: object = {}, isNew = true) {
  const wallet = { id: 'w', platform: Platform.allinpay, userType: 1, isOwner: 1, status: 1 }
  const sent: unknown[] = []
  connectEndpoints(async ({ url, data }) => {
    if (url.includes('bind')) sent.push(data)
    // The card number is read from the address, as the text after its first `=`; a number that
    // `banks` doesn't list gets an empty bank name.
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
    // This holds for one call, so each `choose` has to set the picked branch again before its
    // click.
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

it('lets a branch go with the number of its card', async () => {
  const { host, input, type, choose, sent } = await startForm()
  expect(await type('6222021202007741265')).toBe('')

  // One that is typed has no number.
  await choose()
  // Typing over the picked name has to clear `308331012345`, or the request would pair that number
  // with another branch.
  await input('branchBankName').setValue('西湖支行')
  await input('bankReservedPhone').setValue('13800000001')
  await host.get('.van-button--block').trigger('click')
  await flushPromises()
  expect(sent).toMatchObject([{ branchBankName: '西湖支行', branchNumber: '' }])
})
