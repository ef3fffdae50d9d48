import { ContractMedium, SigningKind } from '@/areas/tenantContracts/codes'
import { addDays, addMonths, at, today } from '../../clock'
import type { Store } from '../../store'
import { sampleEmployee } from '../approvals/seed'
import { payBills } from '../bills/seed'
import { addAgreement } from '../contracts/supplements'
import { addCustomer } from '../people/customers'
import { quitTenantContract, signTenantContract, type NewTenantContract } from './actions'
import type { TenantEnd } from './model'
import { tenantSigning } from './signing'

const endings: [how: TenantEnd, name: string, reason: string][] = [
  ['breach', '孟繁星', '工作调动，提前解约'],
  ['changed', '祁少安', '换到同小区更大的房间'],
  ['extended', '骆文茵', '续签时调整了房间'],
  ['sublet', '邵一鸣', '转租给同事'],
  ['void', '庄晓曼', '录入有误'],
]

/** Contracts taken over from the company's former books, with typed addresses: the states that no room's story reaches. */
export function seedHistories(store: Store): void {
  const { tenantId, empId, deptId } = sampleEmployee(store, 'administrator')
  const accountantId = sampleEmployee(store, 'chiefAccountant').empId
  const daysAgo = (days: number) => addDays(today(store), -days)
  let count = 0

  function lease(name: string, begin: number, more: Partial<NewTenantContract> = {}) {
    count++
    const contract = signTenantContract(at(store, Math.min(begin, daysAgo(10))), {
      tenantId,
      roomIds: [],
      customerId: more.customerId ?? addCustomer(store, { tenantId, name, phone: String(13900006100 + count) }).id,
      begin,
      end: addDays(addMonths(begin, 12), -1),
      price: 260_000,
      periodMonth: 3,
      signEmpId: empId,
      ...more,
      details: { deptId, fullAddress: `望江公寓3幢${count}01室`, ...more.details },
    })
    if (contract.isSigned) payBills(store, contract.id, accountantId)
    return contract
  }

  for (const [index, [how, name, reason]] of endings.entries()) {
    const { id } = Object.assign(lease(name, daysAgo(300)), { signedBills: undefined })
    // The first is too old to be edited or taken back.
    const time = daysAgo(index ? 40 : 120)
    quitTenantContract(at(store, time), { id, how, time, reason, empId })
  }

  const first = lease('阮清和', addMonths(daysAgo(45), -12))
  const renewal = lease('', addDays(first.end, 1), {
    customerId: first.customerId,
    price: 275_000,
    periodMonth: 6,
    details: { signType: SigningKind.renewal, contractPid: first.id, fullAddress: first.details.fullAddress },
  })
  addAgreement(store, 'tenant', renewal, 'tpl-supplement')

  const electronic = { isSigned: false, details: { contractMedium: ContractMedium.electronic } }
  const lapsed = lease('宋知遥', daysAgo(-20), electronic)
  tenantSigning.send(at(store, lapsed.createTime), { id: lapsed.id })
}
