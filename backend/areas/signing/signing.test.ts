// @vitest-environment node
import { expect, it } from 'vitest'
import type { SignInvitation } from '@/areas/signing/api'
import { DAY } from '../../clock'
import { stateOf } from '../bills/bills'
import { pressOnPage, readPage } from '../outside/testVisit'
import { signTenantContract } from '../tenantContracts/actions'
import { startLetting } from '../tenantContracts/testSetup'

const INVITE = '/app2b/renter_contract/invite_to_sign'

/**
 * The contract starts unsigned, because an invitation for a signed one is refused. `invite`
 * returns just the link and takes further query fields.
 */
async function startSigning() {
  const backend = await startLetting()
  const contract = signTenantContract(backend.store, { ...backend.terms, roomIds: ['h1'], isSigned: false })
  const invite = async (more = {}) => (await backend.ask<SignInvitation>(INVITE, { id: contract.id, ...more })).signUrl
  return { ...backend, contract, invite }
}

// The second invitation names no template, so it reuses the document and its link, this time with
// a text message.
it('is signed behind the latest link only, and once', async () => {
  const { store, contract, invite } = await startSigning()
  const first = await invite({ templateId: 'tpl-lease' })
  expect(await invite({ isSendSignUrlSms: 1 })).toBe(first)
  expect(store.outbox.at(-1)).toMatchObject({ to: '13612345678', text: expect.stringContaining(first) })

  // `isResign` sends a new document and withdraws the one before, which is why the first link
  // stops working.
  const second = await invite({ isResign: 1 })
  expect((await pressOnPage(first, 'sign')).msg).toContain('链接已失效')
  expect(contract.isSigned).toBe(false)
  expect((await pressOnPage(second, 'sign')).data).toBe('签署成功')
  expect(contract.isSigned).toBe(true)
  expect((await pressOnPage(second, 'refuse')).code).not.toBe('200')
})

// Both ways to lapse end in the flag 0. The new document sent after the refusal brings it back to
// 1.
it('lapses when it is refused or a week old', async () => {
  const { ask, wait, contract, invite, signIn, post } = await startSigning()
  await pressOnPage(await invite(), 'refuse', { reason: '租期不对' })
  expect(await ask('/econtract/biz_valid_sign', { id: contract.id })).toBe(0)
  const link = await invite({ isResign: 1 })
  expect(await ask('/econtract/biz_valid_sign', { id: contract.id })).toBe(1)
  // Eight days is one more than `LINK_LIFE` allows.
  wait(8 * DAY)
  const { token } = await signIn('13800000001')
  expect((await post('/econtract/biz_valid_sign', { id: contract.id }, token)).data).toBe(0)
  expect(await readPage(link)).toContain('链接已失效')
})

// This template has two places. Without texts 0 of 2 are filled and the request fails; with two it
// goes out, and the markup in the first must arrive escaped.
it('wants the places of a template filled, and shows them as plain text', async () => {
  const { post, token, contract, invite } = await startSigning()
  const templateId = 'tpl-lease-custom'
  expect((await post(INVITE, { id: contract.id, templateId }, token)).msg).toBe('请先完善合同信息')
  const page = await readPage(await invite({ templateId, customContentList: ['<img src=x>', '可养猫'] }))
  expect(page).toContain('可养猫')
  expect(page).not.toContain('<img')
})

// The invitation carries no texts itself, so they have to come from the contract's
// `customParamList`; without them the two places would count as empty.
it('sends out what was filled in while the contract still waited for its approval', async () => {
  const { contract, invite } = await startSigning()
  contract.customParamList = JSON.stringify({ customContentList: ['自住', '可养猫'] })
  expect(await readPage(await invite({ templateId: 'tpl-lease-custom' }))).toContain('可养猫')
})

// The bill's link is fetched while nothing is paid yet. After payment through the contract page it
// must refuse, and the second bill must stay at 0.
it('takes the money for a bill once, whichever link it comes by', async () => {
  const { store, ask, origin, contract } = await startSigning()
  const [first, second] = store.bills.by('source', contract.id)
  const { h5PayUrl } = await ask<{ h5PayUrl: string }>('/app2b/bill/get_bill_pay_link', { id: first!.id })
  const contractPage = `${origin}/gateway/#/pages/transfer/jumpcmas?&path=pages/contract/contractDetail&query=id=${contract.id}$contractType=houseContract`
  expect((await pressOnPage(contractPage, 'pay')).data).toBe('支付成功')
  expect((await pressOnPage(h5PayUrl, 'pay')).msg).toBe('账单已结清')
  expect([first!, second!].map(bill => stateOf(store, bill).occurred)).toEqual([600_000, 0])
})
