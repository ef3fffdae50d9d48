/*
 * Pins down the rules for locks, authorizations, terms and errands by calling them with literal
 * facts, without rendering or network. Two small builders supply complete facts, so a row names
 * just what differs from them. Menus are compared as joined operation types, which makes their
 * order part of what is checked.
 */
import { expect, it } from 'vitest'
import { formatMoment, parseDate } from '@/core/date'
import { allMarks, noMarks, typesOf } from '@/core/menu.fixtures'
import { authOperations, canExtend, isExtension, passwordText, type AuthFacts } from './authorizations'
import { workOrderAccess } from './decisions'
import { doorsOf } from './errands'
import { defaultMethods, occupantsOf, termEnd, toggleMethod } from './grant'
import { canAuthorize, doorOperations, lockOperations, lockTags, type LockFacts } from './locks'

/**
 * The generation mark sits under a made-up field because `isGen2` searches the values, not a
 * certain key. Passing an empty `extraParam` turns brand 99 into a lock without it.
 */
const lock = (brand: number, more: Partial<LockFacts> = {}): LockFacts => ({
  brand,
  onlineStatus: 1,
  gwOnlineStatus: 1,
  extraParam: brand === 99 ? '{"anyField":"Gen2"}' : '',
  ...more,
})
const offline = { onlineStatus: 2, gwOnlineStatus: 0 } as const

it.each([
  [lock(0), 'viewPassword changePassword unbind'],
  [lock(8), 'bluetoothUnlock sync authorize tempPassword modifyInfo unbind'],
  [lock(35), 'remoteUnlock sync authorize tempPassword unbind'],
  [lock(35, offline), 'sync authorize tempPassword unbind'],
  [lock(99, { type: '104' }), 'bluetoothUnlock sync authorize tempPassword settings adminPassword unbind'],
  [lock(99, { type: '102', extraParam: '' }), 'sync authorize tempPassword adminPassword syncInterval unbind'],
])('offers for %j', (facts, operations) => {
  // Sorting happens within each menu: `sync` with sort 3 still precedes `authorize` with sort 1,
  // since the door's menu comes first.
  const all = [...doorOperations(facts, allMarks), ...lockOperations(facts, allMarks)]
  expect(all.map(({ type }) => type).join(' ')).toBe(operations)
})

it('lets nobody change the information of a lock without the right', () => {
  // `unbind` has no `when`, so the empty list shows that a missing mark alone withholds an entry.
  expect(lockOperations(lock(6), noMarks)).toEqual([])
})

it('authorizes offline only where the brand can', () => {
  // Brand 99 passes through its generation mark, brand 8 through its ability; 15 has neither and
  // needs its gateway online.
  expect([15, 8, 99].map(brand => canAuthorize(lock(brand, offline)))).toEqual([false, true, true])
})

it.each([
  [1, '在线'],
  [2, '离线'],
  [undefined, ''],
] as const)('calls a lock with the online state %s "%s"', (onlineStatus, text) => {
  // Without `power` no battery tag is added, so the state's tag stands alone, even when its text
  // is empty.
  expect(lockTags({ brand: 1, onlineStatus }, 20).map(tag => tag.text)).toEqual([text])
})

const auth = (more: Partial<AuthFacts>): AuthFacts => ({
  brand: 1,
  status: 2,
  syncStatus: 1,
  authType: 1,
  pwdType: 1,
  ...more,
})

// Columns are the changed facts, the operations in order, and whether the term can be extended.
// Conditions combine: `pwdType` 2 alone empties the menu, but together with `authType` 2 it gives
// both entries back.
it.each<[Partial<AuthFacts>, string[], boolean]>([
  [{}, ['freeze', 'remove'], false],
  [{ brand: 99, status: 3 }, ['remove'], true],
  [{ brand: 99, authType: 2 }, ['freeze', 'remove'], false],
  [{ brand: 99, status: 4, syncStatus: 0 }, ['unfreeze', 'syncFreeze', 'remove'], false],
  [{ brand: 99, status: 5, syncStatus: 0 }, ['remove'], false],
  [{ pwdType: 2 }, [], false],
  [{ pwdType: 2, authType: 2 }, ['freeze', 'remove'], false],
  [{ pwdType: 2, brand: 8 }, ['remove'], false],
  [{ brand: 26 }, [], false],
  [{ brand: 26, pwdType: 2, authType: 2 }, ['remove'], false],
  [{ status: 10, pwdType: 4 }, ['uploadFace', 'remindFace', 'remove'], false],
])('offers for the authorization %j', (facts, operations, isExtendable) => {
  expect(typesOf(authOperations(auth(facts), allMarks))).toBe(operations.join(' '))
  expect(canExtend(auth(facts), allMarks)).toBe(isExtendable)
})

it('extends only to a later day', () => {
  const ends = ['2025-03-05 23:59', '2025-03-06 00:00']
  // The calendar day decides, not the hours: 23:59 is later but on the same day, while one minute
  // more counts.
  expect(ends.map(end => isExtension('2025-03-05 10:00', end))).toEqual([false, true])
})

// The end is a day short of the full months. A missing day runs over into the next month: 31
// January plus one month becomes 2 March in 2024, less a day 1 March.
it.each([
  ['2025-03-15T10:00', 12, '2026.03.14 10:00'],
  ['2024-01-31T08:30', 1, '2024.03.01 08:30'],
  ['2025-11-01T00:00', 3, '2026.01.31 00:00'],
])('ends a term from %s of %i months', (start, months, end) => {
  expect(formatMoment(termEnd(parseDate(start)!.getTime(), months))).toBe(end)
})

it('keeps what is collected at the lock apart from every other way', () => {
  expect(defaultMethods({ brands: [9, 13], authType: 2 })).toEqual(['password', 'bluetooth', 'face'])
  expect(defaultMethods({ brands: [9, 99], authType: 1, flags: { withCard: 1 } })).toEqual(['password'])
  // A card excludes the other ways in both directions: choosing it drops them all, and choosing
  // another drops it.
  expect(toggleMethod(['password', 'face'], 'card')).toEqual(['card'])
  expect(toggleMethod(['card'], 'password')).toEqual(['password'])
})

it('copies a password with the code that activates it', () => {
  const times = { startTime: '2025-03-05 10:00', endTime: '2025-03-06 10:00' }
  const activationInfo = { code: '88', invalidTime: parseDate('2025-03-05 12:00')!.getTime() }
  expect(passwordText({ brand: 1, ...times, activationInfo }, '123', '某地').split('\n')).toEqual([
    '门锁密码：123',
    '激活码：88 (有效期2025.03.05 12:00:00，需在门锁上激活后方可使用密码)',
    '有效期：2025.03.05 10:00 - 2025.03.06 10:00',
    '房源地址：某地',
  ])
  // A blank code counts as none, so the whole activation line is left out.
  expect(passwordText({ brand: 1, ...times, activationInfo: { code: ' ' } }, '123', '某地')).not.toContain('激活码')
})

it('finds the doors on the way to work', () => {
  const target = { houseId: 'a', housePid: 'p', roomId: 'r', fullAddress: '', doorLockId: 'own', lockBrand: 99 }
  expect(doorsOf(target, true).map(({ houseId }) => houseId)).toEqual(['p', 'r'])
  // With a shared lock a single door remains, and its brand comes from `parentLockBrand`. The 0 is
  // a real brand here; a fallback on falsy values would yield 99.
  expect(doorsOf({ ...target, isSameDoorLock: 1, parentLockBrand: 0 }, false)).toMatchObject([
    { houseId: 'a', doorLockId: 'own', brand: 0 },
  ])
})

// Switched off gives `undefined` whatever the value says, whereas unreadable JSON gives an empty
// list. Ways sent as strings become numbers.
it.each([
  [{ onOff: 0, value: '{"pwdTypeList":[2]}' }, undefined],
  [{ onOff: 1, value: 'no JSON' }, []],
  [{ onOff: 1, value: '{"pwdTypeList":["2",3]}' }, [2, 3]],
])('reads the decision %j', (decided, ways) => {
  expect(workOrderAccess.read(decided)).toEqual(ways)
})

it('calls whoever acts for an enterprise that has checked in', () => {
  const stay = { id: 's', name: '远山科技', phone: '', managerPhone: '139', beginTime: 0, houseId: 'h' }
  expect(occupantsOf([stay], undefined)).toMatchObject([{ personName: '远山科技', personPhone: '139' }])
})
