/*
 * Fills in the forms for bills and claims as a person would and compares the requests that they
 * send. startForms supplies the store, and just the two saving endpoints are replaced by mocks
 * that record their input. Each test lists acts on the form, enter runs them and submits, and the
 * last recorded call is examined. The mocks and screen are shared by all tests, so what one test
 * sets there stays until it is set again.
 */
import { expect, it, vi } from 'vitest'
import { addBillRequest } from '@/areas/bills/api/editing'
import { BillParty } from '@/areas/bills/codes'
import { addReimbursement } from '@/areas/payments/api/claims'
import { chooseRecord } from '@/components/pickers/chooseRecord'
import { employeeViewInfo } from '@/core/api/staff'
import { loadings } from '@/core/feedback'
import { open } from '@/core/navigation'
import { session, type Employee } from '@/core/session'
import { useAdding } from '@/pages/bill/components/useAdding'
import { useClaimForm } from '@/pages/reimbursement/components/useClaimForm'
import { everyOrder, fillIn, startForms } from '../../testForms'
import { sampleEmployee } from '../approvals/seed'

const houseId = 'h7'
// Vitest lifts these mocks above the imports. That houseId is declared outside does no harm, since
// it is read only when a form calls useScreen.
vi.mock('@/core/navigation', async original => ({
  ...(await original<object>()),
  open: vi.fn(),
  // The input is read at each call, so a test has to set it before it enters the form. Finishing
  // and redirecting do nothing.
  useScreen: () => ({ query: { houseId }, input: screen.input, finish() {}, redirect() {} }),
  useScreenContext: () => undefined,
}))
vi.mock('@/core/session', async original => ({ ...(await original<object>()), hasMark: () => true }))
vi.mock('@/components/overlay/dialogs', async original => ({
  ...(await original<object>()),
  // Whatever a form asks for confirmation is answered with no.
  confirm: async () => false,
}))
vi.mock('@/components/pickers/chooseRecord')
/**
 * The factories of the mocks run before the ordinary constants of this file exist, so what they
 * use has to be hoisted with them.
 */
const { heard, screen } = vi.hoisted(() => ({
  screen: { input: undefined as object | undefined },
  /** The endpoint takes note of what it is sent, and says that all is well. */
  heard: <Endpoint extends object>(endpoint: Endpoint) =>
    Object.assign(
      vi.fn(async () => ({ code: 200, msg: '' })),
      endpoint,
    ),
}))
// The rest of the module stays real. The mock also carries the endpoint's own properties, for code
// that reads them.
vi.mock('@/areas/bills/api/editing', async original => {
  const api = await original<{ addBillRequest: object }>()
  return { ...api, addBillRequest: heard(api.addBillRequest) }
})
vi.mock('@/areas/payments/api/claims', async original => {
  const api = await original<{ addReimbursement: object }>()
  return { ...api, addReimbursement: heard(api.addReimbursement) }
})

async function startEntering() {
  const { store, settled } = await startForms()
  // The order matters: the first becomes the person signed in, the other two are there to be
  // chosen.
  const people = (['administrator', 'agent', 'bookkeeper'] as const).map(role => sampleEmployee(store, role))
  const [me, agent, bookkeeper] = people.map(({ empId, name }) => ({ id: empId, name }))
  session.employee.value = {
    empId: me!.id,
    name: me!.name,
    deptId: 'd111',
    deptName: '总部',
    deptIsEnable: 1,
  } as Employee
  // Submitting is the last step here, so the acts hold only what somebody chooses or types.
  const enter = <Form extends { submit: () => Promise<unknown> }>(use: () => Form, acts: ((form: Form) => unknown)[]) =>
    fillIn(
      () => ({ ...use(), record: { data: true }, settled }),
      acts,
      form => form.submit(),
    )
  return { store, agent: agent!, bookkeeper: bookkeeper!, enter }
}

type Adding = ReturnType<typeof useAdding>

it('adds the same bill, whatever was chosen first', async () => {
  const { store, agent, enter } = await startEntering()
  vi.mocked(open).mockResolvedValue({ houseId, fullAddress: '锦绣花园' } as never)
  // It takes the last choice, so that a choice made by hand can be told from the one the form
  // makes itself.
  vi.mocked(chooseRecord).mockImplementation(async ({ choices }) => choices.at(-1)!.value)
  const former = store.tenantContracts.by('room', houseId)
  // The department has to stay second, because the slips below take it out by its position.
  const choices: ((adding: Adding) => unknown)[] = [
    ({ chooseTarget }) => chooseTarget(),
    ({ form }) => void (form.deptId = 'd112'),
    ({ form }) => void (form.maintainerId = agent.id),
    ({ payer }) => void (payer.value.form.payerName = '维修公司'),
    ({ form }) => void (form.feeInfoList = [{ feeDirection: 2, feeSubjectId: 'f', originalMoney: 32_145 }]),
    ({ advance }) => void (advance.form.isOn = true),
  ]
  async function sent(acts: typeof choices) {
    await enter(useAdding, acts)
    return vi.mocked(addBillRequest).mock.lastCall![0]
  }
  const whole = await sent(choices)
  // Without this, all orders could agree on a form that had lost the same choices.
  expect(whole).toMatchObject({ deptId: 'd112', maintainerId: agent.id, payerName: '维修公司', replacePayment: 1 })
  for (const acts of everyOrder(choices)) expect(await sent(acts)).toEqual(whole)
  const kind = (party: BillParty) => (adding: Adding) => adding.chooseParty(party)
  const name = ({ chooseTarget }: Adding) => {
    // This answers one opening only; after it, the house set above is the answer again.
    vi.mocked(open).mockResolvedValueOnce({ name: '王一' } as never)
    return chooseTarget()
  }
  // A detour to a tenant, with a name chosen there, must leave no trace in the bill of the house.
  expect(await sent([...choices, kind(BillParty.tenant), name, kind(BillParty.house)]), 'a slip').toEqual(whole)

  // A department that was chosen for a bill of another kind is none of the house's.
  const other = ({ form }: Adding) => void (form.deptId = 'd999')
  // The house's own department is left out, d999 is chosen under the other party, and then the
  // form returns to the house.
  const slips = [...choices.toSpliced(1, 1), kind(BillParty.other), other, kind(BillParty.house)]
  // The department must be the one the form takes when nobody chooses any, not d999.
  expect((await sent(slips)).deptId).toBe((await sent(choices.toSpliced(1, 1))).deptId)

  // Another party has contracts of its own, and each keeps whom somebody chose there.
  const party = (bizType: BillParty) => (adding: Adding) => void (adding.advance.form.bizType = bizType)
  // A contract is picked for the tenant, then the party goes to the owner and back.
  const chosen = await sent([
    ...choices,
    ({ advance }) => advance.choose(),
    party(BillParty.owner),
    party(BillParty.tenant),
  ])
  expect(former.map(({ id }) => id)).toContain(chosen.replaceInfo?.bizId)
  // It differs from the contract that the form takes by itself, which shows that the pick was kept
  // and not merely made again.
  expect(chosen.replaceInfo?.bizId).not.toBe(whole.replaceInfo?.bizId)
})

it("follows whoever is typed in as the tenant, but never puts one person's account under another's name", async () => {
  const { enter } = await startEntering()
  const line = ({ form }: Adding) =>
    void (form.feeInfoList = [{ feeDirection: 2, feeSubjectId: 'f', originalMoney: 32_145 }])
  const about = (name: string) => (adding: Adding) => {
    vi.mocked(open).mockResolvedValue({ name } as never)
    return adding.chooseTarget()
  }
  // The acts start once the party is the tenant, and only the name and the account that were sent
  // are returned.
  async function payerOf(...acts: ((adding: Adding) => unknown)[]) {
    await enter(useAdding, [line, ({ chooseParty }) => chooseParty(BillParty.tenant), ...acts])
    const { payerName, paymentAccount } = vi.mocked(addBillRequest).mock.lastCall![0]
    return [payerName, paymentAccount]
  }
  const typed = ({ payer }: Adding) => void (payer.value.form.paymentAccount = '6222')
  expect(await payerOf(about('王一'), about('李二'))).toEqual(['李二', ''])
  // 6222 was typed while 王一 was the payer, so it must go when 李二 takes that place.
  expect(await payerOf(about('王一'), typed, about('李二'))).toEqual(['李二', ''])
  const kind = (party: BillParty) => (adding: Adding) => adding.chooseParty(party)
  // Here the account belongs to 李二 as the owner. Back at the tenant, 王一 must return without it.
  const slip = [kind(BillParty.owner), about('李二'), typed, kind(BillParty.tenant)]
  expect(await payerOf(about('王一'), ...slip)).toEqual(['王一', ''])
})

it('is for the house that was chosen last, also where one contract is about several', async () => {
  const { enter } = await startEntering()
  const line = ({ form }: Adding) =>
    void (form.feeInfoList = [{ feeDirection: 2, feeSubjectId: 'f', originalMoney: 32_145 }])
  const about = (room: string) => (adding: Adding) => {
    vi.mocked(open).mockResolvedValue({ bizId: 'c1', houseId: room, name: '王一' } as never)
    return adding.chooseTarget()
  }
  // Both picks carry contract c1 and differ only in the room. A form that compared contracts alone
  // would see no change and stay with h1.
  await enter(useAdding, [line, ({ chooseParty }) => chooseParty(BillParty.tenant), about('h1'), about('h2')])
  expect(vi.mocked(addBillRequest).mock.lastCall![0]).toMatchObject({ bizId: 'c1', houseId: 'h2' })
})

it('finds the contract and the keeper of a house also for whoever left before they had come', async () => {
  const { store, enter } = await startEntering()
  const ids = store.tenantContracts.by('room', houseId).map(({ id }) => id)
  screen.input = { house: { houseId, fullAddress: '锦绣花园', maintainerId: 'keeper' } }
  const line = ({ form }: Adding) =>
    void (form.feeInfoList = [{ feeDirection: 2, feeSubjectId: 'f', originalMoney: 32_145 }])
  // Neither call is awaited, so the form is back at the house while the lookup for the tenant may
  // still be running.
  const leave = ({ chooseParty }: Adding) => {
    void chooseParty(BillParty.tenant)
    void chooseParty(BillParty.house)
  }
  await enter(useAdding, [line, leave, ({ chooseParty }) => chooseParty(BillParty.tenant)])
  // The screen is shared, so later tests must not find this house in it.
  screen.input = undefined
  const { bizId, maintainerId } = vi.mocked(addBillRequest).mock.lastCall![0]
  expect(ids).toContain(bizId)
  // The keeper came with the screen's input, and it must outlast the hasty change of party.
  expect(maintainerId).toBe('keeper')
})

it("pays a claim to its applicant, and never mixes two people's accounts", async () => {
  const { agent, bookkeeper, enter } = await startEntering()
  type Claim = ReturnType<typeof useClaimForm>
  const line = ({ form }: Claim) =>
    void (form.feeInfoList = [{ originalMoney: 100, fileList: [{ id: 'receipt' }] } as never])
  // The former name has to be taken before it is overwritten, since changeApplicant is told whom
  // the new one replaces.
  const applyAs = (person: typeof agent) => (claim: Claim) => {
    const { applyEmpName } = claim.parties
    Object.assign(claim.parties, { applyId: person.id, applyEmpName: person.name })
    return claim.changeApplicant(applyEmpName)
  }
  const account = { paymentAccountType: 2, paymentAccount: 'repairs@example.com' }
  const typed = ({ payee }: Claim) => void Object.assign(payee, { payerName: '维修公司', ...account })
  const files = ({ form }: Claim) => void (form.fileList = [{ id: 'file' } as never])
  async function sent(...acts: ((claim: Claim) => unknown)[]) {
    await enter(useClaimForm, [line, files, ...acts])
    return vi.mocked(addReimbursement).mock.lastCall![0]
  }
  // This endpoint isn't mocked, so the phone expected below is the one the form can look up too.
  const known = (await employeeViewInfo({ id: bookkeeper.id })).data!
  const own = { payerName: bookkeeper.name, payerPhone: known.phone }
  // Somebody chosen as payee replaces what was typed for the company, name and phone alike.
  expect(await sent(typed, ({ choosePayee }) => choosePayee(bookkeeper))).toMatchObject(own)
  const applyUnderCover = (claim: Claim) => {
    const isPayeeKnown = applyAs(bookkeeper)(claim)
    // This is looked at before the promise is awaited, while the new applicant's details are still
    // on their way.
    expect(loadings, 'a save would still pay the former applicant').toHaveLength(1)
    return isPayeeKnown
  }
  expect(await sent(applyAs(agent), applyAs(bookkeeper)), 'a slip').toMatchObject(own)
  // The account is filled in only if the lookup brought none, and the payee must still be the
  // bookkeeper.
  expect(await sent(applyUnderCover, ({ payee }) => void (payee.paymentAccount ||= '6222'))).toMatchObject(own)
  // A payee chosen by hand stays when the applicant changes: the bookkeeper applies and the agent
  // is paid.
  const chosen = [({ choosePayee }: Claim) => choosePayee(agent), applyAs(bookkeeper)]
  expect(await sent(...chosen)).toMatchObject({ applyId: bookkeeper.id, payerName: agent.name })
  // The same holds for a payee that was typed: the company keeps its name and its account.
  expect(await sent(typed, applyAs(agent))).toMatchObject({ applyId: agent.id, payerName: '维修公司', ...account })
})
