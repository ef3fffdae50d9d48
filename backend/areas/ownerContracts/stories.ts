/*
 * Fills the store with sample owner contracts, each brought to a different state by its dates, by
 * ending it, by renewing it or by leaving it unsigned. Each contract goes through the local sign,
 * which works out the term relative to today, plans the bills, signs as of a fitting moment and
 * then settles bills. The dates therefore move along with the clock and the states stay the same
 * whenever the seed runs.
 */
import { PAID_AT_ONCE, PayPattern, AMOUNT_OF_ITS_OWN } from '@/areas/billPlan/codes'
import { FeeDirection } from '@/areas/bills/codes'
import { OwnerMode } from '@/areas/ownerContracts/codes'
import { followTerm, newSplit } from '@/areas/ownerContracts/rules/split'
import { AccountKind } from '@/areas/people/codes'
import { ContractMedium, SigningKind } from '@/areas/tenantContracts/codes'
import { daysBetween, formatDate } from '@/core/date'
import { addDays, addMonths, at, today } from '../../clock'
import type { Store } from '../../store'
import { planBills } from '../billPlan/generator'
import { payBills } from '../bills/seed'
import { BUSY_ROOM, inRoom } from '../houses/seed/stage'
import { addCustomer } from '../people/customers'
import { endOwnerContract, signOwnerContract, type NewOwnerContract } from './actions'
import { ownerSigning } from './signing'

/** A contract in each state that the owners of the sample houses aren't in. Their houses are still to be entered. */
export function seedOwnerStories(store: Store): void {
  const { accountantId, signEmpId, room } = inRoom(store, BUSY_ROOM)
  const { tenantId, deptId } = room.home
  let owners = 0

  // Each call moves the counter on, so the last four digits of the phone run 4100, 4137, 4174 and
  // so on. The card number takes the phone's last seven digits and thus differs from owner to
  // owner as well.
  function owner(name: string) {
    const phone = `1358801${String(4100 + owners++ * 37)}`
    const signer = {
      payeeName: name,
      payeePhone: phone,
      payeePaymentType: AccountKind.bankCard,
      payeeBankAccountType: 1,
      payeePaymentNo: `622202120200${phone.slice(-7)}`,
      payeeBank: '中国工商银行',
    }
    return { customerId: addCustomer(store, { tenantId, name, phone }).id, signer }
  }

  function sign(
    fullAddress: string,
    daysAgo: number,
    months: number,
    own: Pick<NewOwnerContract, 'customerId'> & Partial<NewOwnerContract>,
  ) {
    // A negative daysAgo puts the beginning in the future: -20 begins twenty days from now.
    const begin = addDays(today(store), -daysAgo)
    // The last day counts as part of the term, so twelve months from 1 March end on the last day
    // of February.
    const end = addDays(addMonths(begin, months), -1)
    const details = { fullAddress, deptId, payPattern: PayPattern.daysBefore, payPatternValue: 5, ...own.details }
    // Amounts are in fen, 420,000 being 4,200 yuan. Whatever the caller gives in own replaces
    // these defaults.
    const terms = { price: 420_000, deposit: 420_000, depositMonth: 1, periodMonth: 3, ...own }
    // A renewal names its predecessor in contractPid, and its plan is told that the deposit is
    // already held.
    const depositHeld = details.contractPid ? terms.deposit : 0
    const billInfos = planBills(
      { ...terms, ...details, beginTime: formatDate(begin), endTime: formatDate(end) },
      { direction: FeeDirection.pay, depositHeld },
    )
    // Signing happens on the first day of a past term but never later than now, so a contract that
    // is still to begin is signed today.
    const then = at(store, Math.min(begin, store.now()))
    const contract = signOwnerContract(then, {
      ...terms,
      tenantId,
      homeIds: [],
      begin,
      end,
      signEmpId,
      details,
      plan: { billInfos },
    })
    payBills(store, contract.id, accountantId)
    return contract
  }

  // Twelve months that began 340 days ago have under a month left; the next contract, begun 380
  // days ago, has already run out.
  sign('翠苑四区12幢2单元501', 340, 12, owner('吴雅琴'))
  sign('朝晖六区3幢1单元302', 380, 12, owner('郑国平'))
  endOwnerContract(store, sign('采荷东区8幢3单元201', -20, 36, owner('潘建华')), 'void', '业主改为出售')

  const renewing = owner('许文娟')
  const before = sign('古荡新村21幢1单元402', 700, 24, renewing)
  // Counts to the day after the old term ends. If 29 days are left this is 30, and the renewal
  // begins 30 days from now, with neither a gap nor an overlap.
  const untilRenewal = daysBetween(today(store), before.end) + 1
  sign(before.details.fullAddress, -untilRenewal, 36, {
    ...renewing,
    details: { contractPid: before.id, signType: SigningKind.renewal, payPatternValue: 10 },
  })

  const unsigned = sign('三塘桂苑5幢2单元1103', -7, 60, {
    ...owner('蒋立新'),
    isSigned: false,
    details: { contractMedium: ContractMedium.electronic, templateId: 'tpl-owner' },
  })
  ownerSigning.send(store, { id: unsigned.id })

  const split = newSplit()
  const shared = sign('和睦新村9幢1单元601', 90, 36, {
    ...owner('韩秀英'),
    ...{ mode: OwnerMode.sharedRent, price: 0, deposit: 0, depositMonth: AMOUNT_OF_ITS_OWN, periodMonth: PAID_AT_ONCE },
    details: { predictRent: 560_000, ownerContractAllocationConfig: split },
  })
  // The split follows the dates of the signed contract, so this comes after sign. The lines below
  // then give the owner 85% of the rent in the first period.
  followTerm(split, { beginTime: formatDate(shared.begin), endTime: formatDate(shared.end) })
  const period = split.allocationDetailList[0]!
  period.isWholeAllocation = 1
  period.costAllocationList[0]!.value = 8500
}
