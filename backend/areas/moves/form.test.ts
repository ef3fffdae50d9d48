/*
 * Drives the billing steps of a move as staff would and checks that their decisions outlive
 * whatever changes around them. `startMoving` sets up a paid contract and a place to move to, and
 * hands out `open`, which begins a settlement, and `fill`, which runs a list of acts on the bills
 * and returns what would be confirmed. The first test compares such results across orders of acts,
 * a corrected rent, lost sessions and a refused approval. The second changes the store behind an
 * open form. Both work on forms and endpoints over a store from `startForms`, with navigation and
 * the rights mark replaced.
 */
import { expect, it, vi } from 'vitest'
import { AuditStatus } from '@/areas/approvals/codes'
import type { QuitRequest } from '@/areas/endings/api'
import { useQuitForm, type LeavingQuit } from '@/areas/endings/flows/form/useQuitForm'
import { quitVariants } from '@/areas/endings/flows/variants'
import { billsOf } from '@/areas/billPlan/rules/plan'
import { FeeDirection } from '@/areas/bills/codes'
import { allRights } from '@/areas/fees/rules/lineRights'
import { getRefusedChange, moveEndpoints, type MoveRequest, type RefusedChange } from '@/areas/moves/api'
import type { MoveKind } from '@/areas/moves/codes'
import { useMoveBills, type ConfirmedMove } from '@/areas/moves/flows/useMoveBills'
import { useMoveSettlement } from '@/areas/moves/flows/useMoveSettlement'
import { ofNewRenter } from '@/areas/moves/rules/successor'
import { previewQuery } from '@/areas/moves/rules/previewQuery'
import type { KeptSteps } from '@/areas/moves/screens'
import { listHousesByIds } from '@/areas/tenantContracts/api/houses'
import { session } from '@/core/session'
import { addDays, addMonths, today } from '../../clock'
import { everyOrder, fillIn, startForms } from '../../testForms'
import { playApproval, sampleEmployee } from '../approvals/seed'
import { approvalOf } from '../approvals/state'
import { feeSubjects } from '../billPlan/generator'
import { addBill, collectBill } from '../bills/bills'
import { emptyBefore } from '../houses/testRooms'
import { addCustomer } from '../people/customers'
import { signTenantContract } from '../tenantContracts/actions'
import { empId, tenantId } from '../tenantContracts/testSetup'
import { contextOf, moveRequest } from './seed'

vi.mock('@/core/navigation', async original => ({
  ...(await original<object>()),
  // The forms run outside a real screen here, so they get empty parameters and no screen context.
  useScreen: () => ({}),
  useScreenContext: () => undefined,
}))
// Every mark counts as held on the app's side; what an employee may do is still decided by the
// backend, as the agent's save below needs.
vi.mock('@/core/session', async original => ({ ...(await original<object>()), hasMark: () => true }))

const { id: feeSubjectId, name: feeSubjectName } = feeSubjects.find(({ name }) => name === '赔偿金')!
const damage = { feeSubjectId, feeSubjectName, feeDirection: 1, systemFul: false, amount: 85_055, comment: '地板' }

/**
 * A side of the quit with no open questions, so a settlement built on it has nothing to ask about
 * the step before.
 */
const untouched = { open: [], decide: () => undefined }
/** The step before, left as it was sent. */
const entered = (request: QuitRequest): LeavingQuit => ({
  ...{ toRequest: () => request, areNewest: async () => true, own: untouched, owner: untouched },
})

/** The bills of a move, as staff go through them in the app. The steps before are what they have sent. */
async function startMoving(kind: MoveKind) {
  const { store, actAs } = await startForms()
  // Applications without a target room, or with one that isn't found, drop out through the empty
  // array.
  const targets = store.applications
    .all()
    .flatMap(({ targetRoomId = '' }) => store.houses.rooms.get(targetRoomId) ?? [])
  // The seed must hold a target room besides h1 and outside d112, or the setup throws here.
  const to = targets.find(({ id, home }) => id !== 'h1' && home.deptId !== 'd112')!.id
  const begin = addDays(today(store), -14)
  // The room is emptied before the signing, so that no earlier tenancy overlaps the new contract.
  // That one started 14 days ago and runs for twelve months less a day: from 10 March to 9 March
  // of the next year.
  emptyBefore(store, ['h1'], begin)
  const old = signTenantContract(store, {
    ...{ tenantId, begin, roomIds: ['h1'], price: 300_000, periodMonth: 3, signEmpId: empId },
    customerId: addCustomer(store, { tenantId, name: '沈佳宜', phone: '13612345678' }).id,
    end: addDays(addMonths(begin, 12), -1),
  })
  // With the first bill collected, the old contract has been paid ahead, and its settlement has
  // something to give back.
  collectBill(store, { billId: old.plannedBillIds[0]!, empId })
  // Rights over a contract are checked against the maintainer of its room, so this lets the agent
  // save the move later on.
  store.houses.rooms.get('h1')!.home.maintainerId = sampleEmployee(store, 'agent').empId
  const houses = (await listHousesByIds({ houseIdList: [to], current: 1, size: 1 })).data!.records
  const renter = ofNewRenter({ newRenterName: '顾念恩', newRenterPhone: '13900005555' })
  const changes = kind === 'change' ? { houses } : renter
  const context = contextOf(store, sampleEmployee(store, 'administrator'))
  const requestAt = (price: number): MoveRequest =>
    moveRequest(context, kind, old, { ...changes, price, deposit: 300_000 })

  // Begins the settlement on the step before, which is the request as sent unless a live `quit` is
  // passed. `steps` is where decisions are kept between openings.
  async function open(steps: KeptSteps, price: number, refused?: RefusedChange, quit?: LeavingQuit) {
    const { addInfo, quitInfo } = requestAt(price)
    const settlement = useMoveSettlement(steps, {
      ...{ quit: quit ?? entered(quitInfo), mayCarry: true, carries: true, refused },
      // The preview goes through the real endpoint, whereas the line editor is replaced by one
      // that appends the damage line each time it is opened.
      preview: query => moveEndpoints[kind].preview(previewQuery(kind, addInfo, query, true), { silent: true }),
      ...{ lineRights: allRights, editLines: async lines => [...lines, damage] },
    })
    expect(await settlement.begin()).toBe(true)
    return settlement
  }
  type Bills = ReturnType<typeof useMoveBills> & {
    record: { data: true }
    settlement: Awaited<ReturnType<typeof open>>
  }
  // Runs the acts on a newly opened form and returns a plain copy of what it confirms. Passing the
  // same `steps` again plays a return to the step; leaving them out starts with none kept, so
  // whatever comes back then was kept elsewhere.
  async function fill(
    acts: readonly ((bills: Bills) => unknown)[],
    steps: KeptSteps = {},
    price = 400_000,
    refused?: RefusedChange,
  ) {
    const settlement = await open(steps, price, refused)
    const { lineRights, ...input } = { word: '换房', oldId: old.id, settlement, lineRights: allRights } as const
    const sides = [0, 1].map(side => ({ name: String(side), facts: [] })) as never
    const rights = { mayCarry: true, settlesLines: true, settles: true, editable: true, lineRights }
    return fillIn(
      () => {
        const bills = useMoveBills({ ...input, ...rights, sides, save: async () => true })
        // Waits until a payment method has been filled in, which happens some time after the form
        // opens.
        const settled = () => expect.poll(() => bills.confirmed().payInfo.paymentMethod).toBeTruthy()
        return { ...bills, settlement, settled, record: { data: true } as const }
      },
      acts,
      bills => JSON.parse(JSON.stringify(bills.confirmed())) as ConfirmedMove,
    )
  }
  return { store, actAs, old, requestAt, open, fill }
}
type Act = Parameters<Awaited<ReturnType<typeof startMoving>>['fill']>[0][number]

/**
 * Gives -1 when no line has the name, and matches on a part of it.
 */
const lineOf = ({ settlement }: Parameters<Act>[0], name: string) =>
  settlement.own.lines.findIndex(({ feeSubjectName }) => feeSubjectName?.includes(name))

/**
 * The tests pick these by position: 0 switches the carry-over off, 1 adds the damage line, 2 ticks
 * the deposit line of the settlement, 3 ticks the deposit bill of the new plan, and 4 writes the
 * payment note.
 */
const acts: Act[] = [
  ({ settlement }) => settlement.switchCarryOver(false),
  ({ settlement }) => settlement.changeLines(),
  bills => bills.settlement.tickLine(lineOf(bills, '押金')),
  ({ plan }) => plan.toggle(plan.groups.find(({ name }) => name.includes('押金'))!.bills[0]!),
  ({ payment }) => void (payment.paymentNote = '现场收款'),
]

it.each<MoveKind>(['change', 'sublet'])(
  'keeps what was decided on the bills of a %s, whatever changes before',
  async kind => {
    const { store, actAs, requestAt, fill } = await startMoving(kind)
    // The result of all the acts in their listed order, against which the later runs are measured.
    const whole = await fill(acts)
    expect([whole.isBreakDeduct, whole.lines.at(-1)!.amount, whole.payInfo.paymentNote]).toEqual([
      0,
      85_055,
      '现场收款',
    ])
    // Only the deposit line was ticked; the added damage line must not count as paid.
    expect(whole.lines.filter(line => line.isOccur)).toHaveLength(1)
    // What the refund pays can't be ticked, so the switch comes first.
    for (const order of everyOrder(acts.slice(1)))
      expect(await fill([acts[0]!, ...order]), order.map(String).join()).toEqual(whole)

    // The acts are done at a rent of 410_000. The second run does nothing at 400_000 and must
    // still match, so the decisions hold while the sums follow the new rent.
    const steps = {}
    await fill(acts, steps, 410_000)
    expect(await fill([], steps), 'a corrected rent').toEqual(whole)
    // The session ends after the first two acts. The last run gets no steps and performs only the
    // other three, so the first two have to come back by themselves.
    const left = {}
    await fill(acts.slice(0, 2), left)
    await fill([() => session.end()], left)
    expect(await fill(acts.slice(2)), 'a lost session').toEqual(whole)
    await fill([...acts, () => session.end()])
    expect(await fill([]), 'a session that was lost last').toEqual(whole)
    const open: KeptSteps = {}
    // Read while the form is still open, to show that a tick reaches `steps` at once and not only
    // when the step is left.
    const isTicked = () => billsOf(open.bills!.plan!.billInfos).some(bill => bill.isDealWith)
    await fill([acts[0]!, acts[3]!, () => expect(isTicked(), 'while the step is open').toBe(true)], open)

    if (kind === 'sublet') return
    // An agent may not say that anything was paid.
    const unpaid = await fill(acts.slice(0, 2))
    // From here on the agent acts, both as the submitter and as the one who reads the refusal,
    // since `getRefusedChange` answers the submitter alone. The plan saved has no ticked bills, as
    // a tick would call for the right to collect.
    actAs('agent')
    const request = requestAt(400_000)
    const saved = await moveEndpoints.change.save({
      ...{ ...request, isBreakDeduct: 0, payInfo: {}, carryOverMoney: unpaid.balance },
      addInfo: { ...request.addInfo, billInfos: unpaid.billInfos },
      quitInfo: { ...request.quitInfo, billDetails: unpaid.lines },
    })
    const { id } = saved.data!
    const instanceId = approvalOf(store, id)!.id
    playApproval(store, id, AuditStatus.rejected)
    const refused = (await getRefusedChange({ instanceId })).data!
    // The switch isn't touched in this run, so the 0 can only come from the refused request.
    const again = await fill([acts[1]!], {}, 400_000, refused)
    expect([again.isBreakDeduct, again.billInfos], 'a refusal').toEqual([0, unpaid.billInfos])
    // A gateway may have marked what it carried over.
    const billDetails = unpaid.lines.map(line => ({ ...line, isDealWith: 1 as const }))
    // The refused move now claims a carry-over with all its lines marked as paid. Once the
    // carry-over is switched off, those marks must not turn into ticks of the staff.
    const carried = { ...refused, isBreakDeduct: 1 as const, quitInfo: { ...refused.quitInfo!, billDetails } }
    const { lines } = await fill([acts[0]!], {}, 400_000, carried)
    expect(lines.filter(line => line.isOccur)).toEqual([])
  },
)

it('stops once where a bill was collected while the move was entered, and asks what holds of the changes', async () => {
  const { store, old, open } = await startMoving('change')
  const line = { subjectId: feeSubjectId, subjectName: feeSubjectName, direction: FeeDirection.receive, money: 85_055 }
  // A second bill beside the collected one, copied from it but with a single line of 85_055 still
  // to be paid.
  const bill = addBill(store, { ...store.bills.get(old.plannedBillIds[0]!)!, name: '赔偿金', lines: [line] })
  await fillIn(
    () => useQuitForm(quitVariants.roomChange, { id: old.id }),
    [
      async ({ own }) => {
        // The sum identifies the line of that bill, which staff then lower to 50_000. This edit is
        // what the later question is about.
        const at = own.lines.findIndex(({ amount }) => amount === 85_055)
        await own.edit(async lines => lines.with(at, { ...lines[at]!, amount: 50_000 }), at)
      },
      async quit => {
        // Built on the live quit form, not on a request as sent, so changes in the store can reach
        // it.
        const settlement = await open({}, 400_000, undefined, quit)
        const { net } = settlement.own
        // Taken before the bill is collected, for the comparison at the end.
        expect(await settlement.areNewest()).toBe(true)
        collectBill(store, { billId: bill.id, empId })
        expect(await settlement.areNewest()).toBe(false)
        expect(settlement.open.value).toHaveLength(1)
        await settlement.decide(settlement.open.value[0]!, false)
        // Turning the edit down settles the question, so the check passes again. The net falls by
        // 50_000, the edited amount, and not by the bill's 85_055.
        expect([await settlement.areNewest(), net - settlement.own.net]).toEqual([true, 50_000])
      },
    ],
    quit => quit.toRequest(),
  )
})
