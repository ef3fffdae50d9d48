/*
 * Checks that a lease whose rent rises halfway shows the same rent wherever it is read after an
 * alteration. A year's contract is signed and given two half-year stages, then one of the acts
 * alters it through the API. The table cases read the rent back from the detail view, the renewal
 * form and, for a change of terms, the bill reset, while the last test looks into the stored
 * stages. Amounts are in fen, hence the divisions by 100.
 */
import { expect, it } from 'vitest'
import type { RentStage } from '@/areas/billPlan/api'
import { newStage } from '@/areas/billPlan/rules/stages'
import { getRoomQuitFeeList } from '@/areas/endings/api'
import { QuitType } from '@/areas/endings/codes'
import { contractChanges } from '@/areas/ownerContracts/api/changes'
import { getRentDetail, saveReduction } from '@/areas/tenantContracts/api/changes'
import { addContractHouses } from '@/areas/tenantContracts/api/houses'
import { quitContractRoom } from '@/areas/tenantContracts/api/operations'
import { getTenantContractView } from '@/areas/tenantContracts/api/record'
import { fromView } from '@/areas/tenantContracts/rules/convert'
import { renewalOf } from '@/areas/tenantContracts/rules/entry'
import { formatDate } from '@/core/date'
import { addDays, addMonths, today } from '../../clock'
import { startForms } from '../../testForms'
import { emptyBefore, vacantRooms } from '../houses/testRooms'
import { addCustomer } from '../people/customers'
import { signTenantContract } from '../tenantContracts/actions'
import { empId, tenantId } from '../tenantContracts/testSetup'

const { viewBillReset, addChange } = contractChanges.tenant

/** Up to three rooms, of 3,000, 2,000 and 1,000, for a year at 6,000 a month, and from the seventh month on at 6,600. */
async function startLease(monthsAgo: number, size: number) {
  const { store } = await startForms()
  const rooms = vacantRooms(store).slice(0, 4)
  for (const [index, price] of [300_000, 200_000, 100_000, 150_000].entries()) rooms[index]!.price = price
  const [begin, roomIds] = [addMonths(today(store), -monthsAgo), rooms.map(({ id }) => id)]
  emptyBefore(store, roomIds, begin)
  const customerId = addCustomer(store, { tenantId, name: '沈佳宜', phone: '13612345678' }).id
  // The end is the last day included, so a lease begun on the 1st ends on the last day of its
  // twelfth month.
  const terms = { tenantId, customerId, begin, end: addDays(addMonths(begin, 12), -1), signEmpId: empId }
  const contract = signTenantContract(store, { ...terms, roomIds: roomIds.slice(0, size), price: 600_000 })
  // Stage 0 runs from the beginning to the day before month 6 and stage 1 from month 6 on, so they
  // adjoin without sharing a day.
  contract.details.customizeInfoList = [600_000, 660_000].map((price, half): RentStage => {
    const from = addMonths(begin, 6 * half)
    const stage = { price, periodMonth: 1 }
    return newStage(formatDate(from), formatDate(addDays(addMonths(from, 6), -1)), stage, {
      ...stage,
      beginTime: '',
      endTime: '',
    })
  })
  // With a size of at most 3 the fourth room is never in the contract at signing, so it is free to
  // join. The third is in it only when the size is 3.
  return { contract, now: today(store), leaving: roomIds[2]!, joining: roomIds[3]! }
}
type Lease = Awaited<ReturnType<typeof startLease>>

const acts = {
  // Sends the contract's own term and price as the original ones, so that the rent is all that
  // changes.
  change: ({ contract: { id, begin, end, price } }: Lease) =>
    addChange({
      ...{ renterContractId: id, originBeginTime: begin, originEndTime: end, originPrice: price },
      ...{ newBeginTime: begin, newEndTime: end, newPrice: 700_000, comment: '' },
    }),
  join: ({ contract, joining, now }: Lease) =>
    addContractHouses({
      id: contract.id,
      houseIdList: [joining],
      beginTime: now,
      endTime: contract.end,
      price: 0,
      deposit: 0,
    }),
  // The room goes by contract id and room id joined with a tilde. Its fee list is fetched first,
  // because quitting hands those lines back as bill details.
  async leave({ contract, leaving, now }: Lease) {
    const day = { id: `${contract.id}~${leaving}`, terminateType: QuitType.normal, quiteDate: formatDate(now) }
    const { detailList: billDetails } = (await getRoomQuitFeeList(day)).data!
    return quitContractRoom({ ...day, billDetails })
  },
  async reduce({ contract: { id }, leaving, now }: Lease) {
    const houses = { id, houseIdList: [leaving] }
    const { detailList: billDetails } = (await getRentDetail({ ...houses, quiteDate: now })).data!
    return saveReduction({ ...houses, reduceLeaseDate: now, reduceLeaseReason: '', billDetails })
  },
}

// A room of 1,500 joins, or one leaves that pays a sixth.
it.each([
  ['change', 'before', 7000, [7000, 6600]],
  ['change', 'after', 7000, [6000, 7000]],
  ['join', 'before', 7500, [7500, 8100]],
  ['join', 'after', 7500, [7500, 8100]],
  ['leave', 'before', 5000, [5000, 5500]],
  ['leave', 'after', 5000, [5000, 5500]],
  ['reduce', 'before', 5000, [5000, 5500]],
  ['reduce', 'after', 5000, [5000, 5500]],
] as const)('keeps one rent: %s %s a rise', async (act, when, price, stages) => {
  // One month in, the first stage is in force, eight months in the second. A change replaces just
  // that one, while joining and leaving alter both: 6,600 + 1,500 = 8,100, and 6,600 less a sixth
  // is 5,500.
  const lease = await startLease(when === 'before' ? 1 : 8, act === 'change' ? 1 : 3)
  const { id } = lease.contract
  expect(await acts[act](lease)).toMatchObject({ code: '200' })
  const form = fromView((await getTenantContractView({ id })).data!)
  const rentsOf = (list: readonly RentStage[]) => list.map(stage => stage.price / 100)
  expect([form.price! / 100, rentsOf(form.customizeInfoList)], 'detail and reset').toEqual([price, stages])
  // A renewal takes up the rent of the last stage, even while the first is still in force.
  expect(renewalOf(form, id, '').price! / 100).toBe(stages[1])
  // Bills alone can be made anew for one room.
  if (act === 'change') expect(rentsOf((await viewBillReset({ id })).data!.stagedList)).toEqual(stages)
})

it('changes a rent anew that begins only with the next bill', async () => {
  const lease = await startLease(1, 1)
  // The contract now says 6,600 while today's stage still says 6,000. With 6,600 sent as the
  // original price both stages must become 7,000, whereas the table's case leaves the second at
  // 6,600.
  lease.contract.price = 660_000
  expect(await acts.change(lease)).toMatchObject({ code: '200' })
  expect(lease.contract.details.customizeInfoList.map(({ price }) => price)).toEqual([700_000, 700_000])
})
