import { FeeDirection } from '@/areas/bills/codes'
import { CustomerType } from '@/areas/people/codes'
import { SigningKind } from '@/areas/tenantContracts/codes'
import { addDays, addMonths, at, HOUR, today } from '../../clock'
import { entryId } from '../../core/dictionaries'
import type { Store } from '../../store'
import { sampleEmployee } from '../approvals/seed'
import { feeSubjects } from '../billPlan/generator'
import { addBill, collectBill, depositSubject } from '../bills/bills'
import { payBills } from '../bills/seed'
import { lockOf } from '../houses/roomLock'
import { stagesWithAPast, type Stage } from '../houses/seed/stage'
import { quitTenantContract, residentsOf, signTenantContract } from './actions'
import type { TenantContract } from './model'

/** Names are drawn as often as they stand here. */
const often = (names: string) => names.split(' ')
const educations = often('高中 大专 大专 本科 本科 本科 本科 硕士 硕士 博士')
const hobbies = often('健身 健身 健身 电影 电影 旅行 旅行 游戏 游戏 音乐 阅读 烹饪 跑步')
const professions = [0, 0, 0, 0, 1, 2, 3, 3, 4, 5, 5, 7, 9]
const channels = often('自营成交 自营成交 自营成交 员工推荐 平台成交 中介成交')
const breachReasons = often('工作地点变更 工作地点变更 工作地点变更 购房 价格因素 价格因素 房屋问题 室友矛盾')
const penalty = feeSubjects.find(({ name }) => name === '违约金')!

/** What the form asks beyond the terms: who the tenant is, and how they came. */
function describe({ store, chance }: Stage, contract: TenantContract): void {
  contract.details.transactionChannel ??= entryId('transactionChannel', chance.pick(channels))
  const customer = store.customers.get(contract.customerId)!
  if (customer.type !== CustomerType.person) return
  customer.profile ??= {
    educationId: entryId('education', chance.pick(educations)),
    profession: String(chance.pick(professions)),
    interest: [...new Set([chance.pick(hobbies), chance.pick(hobbies)])].map(name => entryId('hobby', name)!),
  }
  const { educationId, profession, interest } = customer.profile
  Object.assign(contract.signer, { educationId, profession, interest })
}

/** The deposit goes back; who left in breach pays as much as a penalty. */
function settleDeposit({ store, accountantId }: Stage, contract: TenantContract, day: number): void {
  const { id: sourceId, tenantId, roomIds, customerId, deposit: money } = contract
  const then = at(store, day + 15 * HOUR)
  const settle = (name: string, subject: { id: string; name: string }, direction: FeeDirection) => {
    const lines = [{ subjectId: subject.id, subjectName: subject.name, direction, money }]
    const about = { tenantId, source: 'tenantContract', sourceId, roomIds, customerId } as const
    const bill = addBill(then, { ...about, name, begin: day, end: day, due: day, lines })
    collectBill(then, { billId: bill.id, empId: accountantId })
  }
  settle('押金退还', depositSubject, FeeDirection.pay)
  if (contract.ended?.how === 'breach') settle('违约金', penalty, FeeDirection.receive)
}

/** The contract before this one: the same tenant's, or somebody else's who left. None where the house wasn't the company's yet. */
function leaseBefore(stage: Stage, next: TenantContract, since: number): TenantContract | undefined {
  const { store, chance, people, room, accountantId } = stage
  const how = chance.pick(['renewed', 'renewed', 'renewed', 'quit', 'quit', 'quit', 'quit', 'breach'] as const)
  const lastDay = addDays(next.begin, how === 'renewed' ? -1 : -chance.between(4, 36))
  // Who broke the contract had stayed for a part of it.
  const stayed = how === 'breach' ? chance.between(2, 10) : chance.pick([6, 12, 12])
  const begin = Math.max(addMonths(addDays(lastDay, 1), -stayed), since)
  if (begin > addDays(lastDay, -45) || lastDay >= today(store)) return undefined

  const customer = () => (how === 'quit' && chance.between(1, 12) === 1 ? people.company() : people.person())
  const contract = signTenantContract(at(store, addDays(begin, -1) + 11 * HOUR), {
    tenantId: room.home.tenantId,
    roomIds: [room.id],
    customerId: how === 'renewed' ? next.customerId : customer().id,
    begin,
    // The room is taken for the rest of a broken term by now, so that rest is added once it is signed.
    end: lastDay,
    price: Math.round((room.price * 0.96) / 5000) * 5000,
    periodMonth: chance.pick([3, 3, 3, 6]),
    signEmpId: chance.between(1, 5) === 1 ? sampleEmployee(store, 'agent').empId : stage.signEmpId,
  })
  payBills(store, contract.id, accountantId)

  if (how === 'renewed') {
    // They never moved out, so there is one stay.
    for (const stay of residentsOf(store, contract)) store.checkIns.remove(stay)
    for (const stay of store.checkIns.by('room', room.id)) if (stay.begin === next.begin) stay.begin = begin
    contract.renewedBy = next.id
    Object.assign(next.details, { signType: SigningKind.renewal, contractPid: contract.id })
  } else {
    if (how === 'breach') contract.end = addDays(addMonths(begin, 12), -1)
    const reason = how === 'breach' ? chance.pick(breachReasons) : '到期不续'
    quitTenantContract(at(store, lastDay), { id: contract.id, how, time: lastDay, reason, empId: stage.signEmpId })
  }
  settleDeposit(stage, contract, how === 'renewed' ? next.begin : lastDay)
  return contract
}

/** Goes back from each room's first contract until a year is covered. How the rooms stand today stays as it is. */
export function seedFormerTenants(store: Store): void {
  const yearAgo = addDays(today(store), -365)
  for (const stage of stagesWithAPast(store, 21)) {
    const { room } = stage
    const { tag } = room
    let [first]: readonly (TenantContract | undefined)[] = store.tenantContracts
      .by('room', room.id)
      .toSorted((one, other) => one.begin - other.begin)
    if (first?.roomIds.length !== 1) first = undefined
    const since = store.ownerContracts.by('home', room.home.id)[0]?.begin ?? addDays(yearAgo, -90)
    const isFree = !room.setStatus && !lockOf(store, room)
    while (isFree && first && first.begin > yearAgo) {
      room.readySince = Math.min(room.readySince, first.begin)
      first = first.begin < today(store) ? leaseBefore(stage, first, since) : undefined
    }
    room.readySince = Math.min(room.readySince, first?.begin ?? Infinity)
    room.tag = tag
    for (const contract of store.tenantContracts.by('room', room.id)) describe(stage, contract)
  }
}
