/*
 * Compares the menus of four kinds of record, owner contracts, check-ins, reservations and tenant
 * contracts, in tables of the same shape. A row gives a state, the marks held and the expected
 * types as one string, so both the choice and the order of operations count. Two sets of marks
 * serve as the extremes, one that affirms whatever it is asked and one that is empty; single marks
 * are listed where a row is about them.
 */
import { describe, expect, test } from 'vitest'
import { getBookingPermissions, type BookingState } from '@/areas/reservations/rules/menu'
import { getCheckInPermissions, type CheckInState } from '@/areas/checkIns/rules/menu'
import { getOwnerContractPermissions, type OwnerContractState } from '@/areas/ownerContracts/rules/menu'
import { getTenantContractPermissions, type TenantContractState } from './menu'

/**
 * Answers yes to whatever is asked, so new marks need no upkeep here. The set itself stays empty:
 * code that reads its size or loops over it, instead of calling `has`, would see no marks.
 */
class EveryMark extends Set<string> {
  override has() {
    return true
  }
}
const all = new EveryMark()
/**
 * What is left with this set are the operations that need no mark, such as the tabs of an owner
 * contract.
 */
const none = new Set<string>()
/**
 * Joining keeps the order, so a changed sort number shows up as a failure even where the same
 * operations are offered.
 */
const types = (items: { type: string }[]) => items.map(item => item.type).join(' ')

describe('owner contract', () => {
  // Small numbers stand in for timestamps, as only their order matters: an end at 2000 lies ahead
  // of today, and one at 999 lies behind it.
  const today = 1_000
  const signed = { houseId: 'h', auditStatus: 0, ownerEndTime: 2_000 }
  // Some rows come in pairs that differ in one field. A renewed contract gets retreat and
  // addAgreement once its end moves from 2000 to 999, and a void, rejected one can be deleted with
  // `auditRelationType` 1 but not with 2. The row about single marks includes one of the tenant
  // contracts, which must not bring renew into an owner's menu. The last row does without the
  // common fields, so that there is no house and `associated` appears.
  test.each<[string, OwnerContractState, ReadonlySet<string>, string]>([
    [
      'to be signed',
      { ...signed, status: 1, isSyncTenant: 0, contractMedium: 1 },
      all,
      'renew retreat signature addAgreement billInfo userInfo property reset invited voided',
    ],
    ['without marks', { ...signed, status: 1 }, none, 'billInfo userInfo property'],
    [
      'marks decide one by one',
      { ...signed, status: 2 },
      new Set(['mk_contract_owner_tz', 'mk_contract_tenant_xq']),
      'retreat billInfo userInfo property',
    ],
    [
      'running, paper',
      { ...signed, status: 3, contractMedium: 1 },
      all,
      'renew retreat addAgreement billInfo userInfo property reset voided change',
    ],
    ['renewed, not over', { ...signed, status: 8 }, all, 'billInfo userInfo property'],
    [
      'renewed, over',
      { ...signed, status: 8, ownerEndTime: 999 },
      all,
      'retreat addAgreement billInfo userInfo property',
    ],
    [
      'quit, its approval passed',
      { ...signed, status: 5, auditStatus: 9, auditBizScene: 23 },
      all,
      'addAgreement billInfo userInfo property voided',
    ],
    [
      'quit that waits for a signature',
      { ...signed, status: 6, breakIsSyncTenant: 2, breakIsSign: 0, contractStatus: 3 },
      all,
      'retreatSignature retreatUpdate addAgreement billInfo userInfo property returnLease voided retreatInvited',
    ],
    [
      'seen by its approver',
      { ...signed, status: 1, auditStatus: 1, auditInstanceId: 'a', auditRelationType: 2 },
      all,
      'passedOk turnDown addAgreement billInfo userInfo property',
    ],
    [
      'seen by its submitter, may be quit',
      { ...signed, status: 2, auditStatus: 1, auditInstanceId: 'a', auditRelationType: 1, auditingAllowBreak: 1 },
      all,
      'retreat undo urge addAgreement billInfo userInfo property',
    ],
    [
      'void, rejected, of the submitter',
      { ...signed, status: 7, auditStatus: 5, auditRelationType: 1 },
      all,
      'addAgreement billInfo userInfo property delete',
    ],
    [
      'void, rejected, of somebody else',
      { ...signed, status: 7, auditStatus: 5, auditRelationType: 2 },
      all,
      'addAgreement billInfo userInfo property',
    ],
    [
      'without a house',
      { auditStatus: 6, status: 2, houseScopeType: 1 },
      all,
      'associated retreat addAgreement billInfo userInfo property voided',
    ],
  ])('%s', (_, contract, marks, expected) => {
    // Today is passed in, which keeps the rows about ended contracts independent of the clock.
    expect(types(getOwnerContractPermissions(contract, marks, today))).toBe(expected)
  })
})

describe('check-in', () => {
  // The two rows that were checked out wait for the same confirmation and differ in `contractId`
  // alone: with a contract behind the stay, `confirmed` is gone. Without marks the three tabs
  // remain, even for a void check-in.
  test.each<[string, CheckInState, ReadonlySet<string>, string]>([
    [
      'checked in',
      { status: 1, isEvaluated: 0, signFlag: 1, auditStatus: 0 },
      all,
      'signature change checkOut marker userInfo property billInfo evaluation voided',
    ],
    [
      'under approval, seen by its approver',
      { status: 1, auditStatus: 1, auditInstanceId: 'a', auditRelationType: 2 },
      all,
      'passedOk turnDown marker',
    ],
    ['rejected', { status: 1, auditStatus: 5, signFlag: 1 }, all, 'marker voided'],
    [
      'checked out, to be confirmed',
      { status: 2, perfectInfo: { quiteConfirmType: 2 } },
      all,
      'userInfo property billInfo confirmed voided',
    ],
    [
      'checked out of a contract',
      { status: 2, contractId: 'c', perfectInfo: { quiteConfirmType: 2 } },
      all,
      'userInfo property billInfo voided',
    ],
    ['void, without marks', { status: 3 }, none, 'userInfo property billInfo'],
  ])('%s', (_, checkIn, marks, expected) => {
    expect(types(getCheckInPermissions(checkIn, marks))).toBe(expected)
  })
})

describe('reservation', () => {
  // Signed by default, so the signature appears just in the rows that set `isSign` back to 0.
  const booked = { houseId: 'h', isSign: 1 }
  // One mark can open several operations: the cashier's gives both collection and collectionCode.
  // The row under approval leaves out the common fields, so it has no house and offers
  // `associated`; its `auditRelationType` 5 brings the operations of approver and submitter
  // together, which the owner contracts above get separately with 2 and 1.
  test.each<[string, BookingState, ReadonlySet<string>, string]>([
    [
      'unpaid',
      { ...booked, bookStatus: 1, isSign: 0 },
      all,
      'signature tenantCollection collection edit collectionCode invalid billInfo',
    ],
    [
      'only the cashier’s mark',
      { ...booked, bookStatus: 1 },
      new Set(['mk_finance_bill_sk']),
      'collection collectionCode billInfo',
    ],
    [
      'ready',
      { ...booked, bookStatus: 2, auditStatus: 9 },
      all,
      'checkIn signing edit changeHouse retreat invalid billInfo',
    ],
    [
      'under approval',
      { bookStatus: 2, auditStatus: 1, isSign: 0, auditInstanceId: 'a', auditRelationType: 5 },
      all,
      'signature associated passedOk turnDown undo urge billInfo',
    ],
    ['rejected', { ...booked, bookStatus: 2, auditStatus: 5 }, all, 'edit retreat invalid billInfo'],
    [
      'link sent',
      { ...booked, bookStatus: 2, auditStatus: 0, isSign: 0, isSendEcontract: 1, isCancelSign: 0 },
      all,
      'signature checkIn signing edit changeHouse retreat invalid cancel billInfo',
    ],
    ['quit', { ...booked, bookStatus: 4 }, all, 'edit reduction invalid billInfo'],
    ['invalid', { ...booked, bookStatus: 6 }, all, 'delete billInfo'],
  ])('%s', (_, booking, marks, expected) => {
    expect(types(getBookingPermissions(booking, marks))).toBe(expected)
  })

  // The same type carries two names. The reminder needs a link that was sent and not cancelled,
  // and a status that goes with it: status 3 falls back to the invitation although the link is
  // out, and so does `isCancelSign` 1.
  test('reminds of a signature only where the link is out', () => {
    const sent = { houseId: 'h', isSign: 0, isSendEcontract: 1, isCancelSign: 0 }
    // Reads the first entry, so this relies on the signature leading the menu. An empty menu gives
    // undefined and fails the comparison instead of throwing.
    const name = (booking: BookingState) => getBookingPermissions(booking, all)[0]?.name
    expect([
      name({ ...sent, bookStatus: 1 }),
      name({ ...sent, bookStatus: 3 }),
      name({ ...sent, bookStatus: 1, isCancelSign: 1 }),
    ]).toEqual(['提醒签字', '邀请签字', '邀请签字'])
  })
})

describe('tenant contract', () => {
  const signed = { houseId: 'h', auditStatus: 0, modelType: 1 }
  // In the row for a let contract the order follows the sort numbers: renew 1, retreat 2,
  // addAgreement 4, changeHouse 5, sublease 6, the tabs 7 to 9, then reset 97, voided 98 and
  // change 99.
  test.each<[string, TenantContractState, ReadonlySet<string>, string]>([
    ['to be signed', { ...signed, status: 1 }, all, 'signature addAgreement billInfo userInfo property reset voided'],
    [
      'let',
      { ...signed, status: 2 },
      all,
      'renew retreat addAgreement changeHouse sublease billInfo userInfo property reset voided change',
    ],
    [
      'framework',
      { ...signed, status: 2, modelType: 3 },
      new Set(['mk_contract_tenant_hf', 'mk_contract_tenant_xtzhxjz']),
      'retreat billInfo userInfo property',
    ],
    [
      'quit, to be confirmed and settled',
      { ...signed, status: 6, breakIsSyncTenant: 1, isSettlement: 0 },
      all,
      'checkout retreatInvited retreatUpdate addAgreement billInfo userInfo property withdraw returnLease voided',
    ],
    [
      'under approval, seen by its submitter',
      { ...signed, status: 2, auditStatus: 1, auditInstanceId: 'a', auditRelationType: 1 },
      all,
      'undo urge addAgreement billInfo userInfo property',
    ],
    ['void', { ...signed, status: 8 }, all, 'billInfo userInfo property delete'],
  ])('%s', (_, contract, marks, expected) => {
    expect(types(getTenantContractPermissions(contract, marks))).toBe(expected)
  })
})
