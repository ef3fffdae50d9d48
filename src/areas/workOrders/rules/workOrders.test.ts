/*
 * Checks the rules for work orders as plain functions, with small literal records and no rendering
 * or requests. The cases cover the operations offered, visit dates, what an edit sends, fees and
 * payees, delivered goods and the text of contract payments. Many records are partial and cast to
 * the full type, so they carry just the fields that matter to the case. Money is in fen
 * throughout, which is why the sums look large.
 */
import { describe, expect, it } from 'vitest'
import { AuditRelation, AuditScene, AuditStatus } from '@/areas/approvals/codes'
import type { Asset } from '@/areas/goods/api'
import type { Mark } from '@/core/marks'
import { allMarks, noMarks } from '@/core/menu.fixtures'
import type { WorkOrder } from '../api/records'
import { AppraiseResult, GoodsChannel, OrderSource, OrderStatus, Undertaker, type OrderKind } from '../codes'
import { contractPaymentText } from './contract'
import { entryToSend, newEntry, storedEntry } from './entry'
import { feeTotal, finisherAsPayee, isComplete, isPreset, openWhereEmpty, payeeOf, payeeToKeep } from './fees'
import { actualGoodsOf, deployedLines, goodsProblem, newGoodsLine } from './goods'
import { allowedOperations, type OperableOrder } from './operations'
import { isVisitDay, slotText, visitWindow } from './visits'

describe('what can be done with an order', () => {
  const { waiting, underWay, toAccept, done } = OrderStatus
  const running = { auditStatus: AuditStatus.running }
  const refused = { auditStatus: AuditStatus.rejected, auditRelationType: AuditRelation.submitter }
  // The base has a house and may be appraised, so 'relate' shows up just where a row empties
  // `houseId`, and 'appraise' where the status allows it.
  const order = (facts: Partial<OperableOrder>) => ({
    status: waiting,
    houseId: 'h1',
    showAppraisalButton: 1,
    ...facts,
  })

  // The expected text is the joined list, so a changed order of operations fails as surely as a
  // missing one.
  it.each<[OrderKind, Partial<OperableOrder>, string]>([
    ['repair', {}, 'complete dispatch edit cancel'],
    ['repair', { status: underWay, houseId: '' }, 'complete handOn urgeHandler edit cancel relate'],
    ['universal', { status: toAccept }, 'accept appraise cancel'],
    ['clean', { status: done, appraiseDate: 1 }, 'delete cancel'],
    ['repair', { status: OrderStatus.void, houseId: '' }, 'relate delete'],
    ['distribution', { status: OrderStatus.void, houseId: '' }, 'delete relate'],
    ['repair', { status: 99 as OrderStatus }, ''],
    ['repair', { ...running, auditRelationType: AuditRelation.both }, 'passedOk turnDown urge undo'],
    ['repair', { ...running, auditRelationType: AuditRelation.none }, ''],
    ['repair', { ...refused, bizScene: AuditScene.repair }, 'cancel edit'],
    ['clean', { ...refused, bizScene: AuditScene.cleanAcceptance }, 'complete dispatch cancel edit'],
    ['complaint', { appraiseResult: AppraiseResult.unsolved }, 'dispatch edit cancel'],
    ['complaint', { status: underWay, houseId: '' }, 'complete handOn edit cancel'],
    ['complaint', { status: toAccept, isAcceptance: 0, houseId: '' }, 'appraise relate cancel'],
  ])('%s %j', (kind, facts, operations) => {
    // With all marks held, the result depends on the kind and the state of the order alone.
    expect(allowedOperations(kind, order(facts), allMarks).join(' ')).toBe(operations)
  })

  it('asks for the marks of the kind, but not of a submitter who clears a refused order away', () => {
    // The third mark is for dispatching a cleaning order, so it must not let the repair below be
    // dispatched.
    const marks = new Set<Mark>(['mk_workorder_repair_wc', 'mk_workorder_complaint_bj', 'mk_workorder_clean_pd'])
    expect(allowedOperations('repair', order({}), marks)).toEqual(['complete'])
    expect(allowedOperations('complaint', order({}), marks)).toEqual(['edit'])
    // No mark is held, so 'cancel' drops out, and 'delete' remains because it is added after the
    // marks are checked.
    expect(allowedOperations('repair', order({ ...refused, status: done }), noMarks)).toEqual(['delete'])
  })
})

it('offers the days and slots that the company has set', () => {
  // Today counts as the first of the 8 days, so the end is 7 days later: 28 December plus 7 runs
  // over into 4 January.
  expect(visitWindow({ type: 2, value2: '8' }, '2024-12-28')).toEqual({ start: '2024-12-28', end: '2025-01-04' })
  // 2024 is a leap year: 28 February plus 2 days passes the 29th and lands on 1 March.
  expect(visitWindow({ type: 3, value3: 2 }, '2024-02-28').start).toBe('2024-03-01')
  // 12 May 2024 is a Sunday, which is weekday 7 here and not 0.
  expect(['2024-05-12', '2024-05-13'].map(day => isVisitDay({ reservationPeriod: [7] }, day))).toEqual([true, false])
  expect(slotText(8, 12)).toBe('08:00 - 12:00')
})

it('sends what an edit has removed, staff only when others were chosen, and no contract for the company', () => {
  const file = (id: string) => ({ id, origin: id })
  const stored = { ...newEntry('repair', ''), bizId: 'c1', deptId: 'd1', picVideoList: [file('a'), file('b')] }
  // Against the stored files a and b, the form lacks a and adds c, so a alone belongs in the list
  // of removed ids.
  const form = { ...stored, maintainerId: 'e1', sourceType: OrderSource.company, picVideoList: [file('b'), file('c')] }
  expect(entryToSend('repair', form, stored)).toMatchObject({
    bizId: '',
    belongType: undefined,
    deptId: undefined,
    maintainerId: 'e1',
    rmPicVideoIdList: ['a'],
  })
})

it('takes no source and no contract from the record of a delivery', () => {
  const record = { id: 'o1', sourceType: OrderSource.tenant, bizId: 'c1', gender: 0 } as WorkOrder
  const entry = storedEntry('distribution', record)
  // `gender` 0 is a value and has to survive, which a test for truthiness would break.
  expect(entry).toMatchObject({ id: 'o1', gender: 0 })
  expect(entry).not.toHaveProperty('sourceType')
  expect(entry).not.toHaveProperty('bizId')
})

it('sends neither the inspection nor the former text of a visit back with a repair', () => {
  const record = { id: 'o1', bizSceneId: 'i1', visitTime: '9' } as WorkOrder
  expect(storedEntry('repair', record)).not.toHaveProperty('bizSceneId')
  expect(storedEntry('repair', record)).not.toHaveProperty('visitTime')
  // The same record keeps its `visitTime` as a cleaning order, so the field is dropped by kind and
  // not in general.
  expect(storedEntry('clean', record)).toMatchObject({ visitTime: '9' })
})

it.each([
  [undefined, false, false],
  [0, true, false],
  [-500, true, true],
])('takes a fee of %s fen as filled in: %s, and where work was cleaned: %s', (money, usually, cleaned) => {
  // The second argument decides about zero: 0 passes by default and fails with `false`, while -500
  // passes both ways, so a negative amount counts as filled in.
  const row = { feeSubjectId: 's1', undertaker: Undertaker.company, money }
  expect([isComplete(row), isComplete(row, false)]).toEqual([usually, cleaned])
})

it('locks a preset fee only where it is filled in', () => {
  const free = { undertaker: Undertaker.tenant, money: 0, feeSubjectIdUnEditable: 1, moneyUnEditable: 1 }
  // The fee has no subject, so that lock opens, while its money of 0 counts as filled in and stays
  // locked.
  expect(openWhereEmpty(free)).toMatchObject({ feeSubjectIdUnEditable: 0, moneyUnEditable: 1 })
  expect(isPreset(openWhereEmpty(free, false))).toBe(false)
})

it('counts what the company pays against what it receives', () => {
  // 10,000 from the tenant less 3,000 from the company leaves 7,000; the empty row adds nothing.
  expect(
    feeTotal([{ undertaker: Undertaker.tenant, money: 10_000 }, { undertaker: Undertaker.company, money: 3000 }, {}]),
  ).toBe(7000)
})

it('pays whoever did the work, also once that is corrected, unless somebody else was named', () => {
  // The two differ in name only, so the case turns on the name and not on phone or id.
  const [before, after] = ['林晓', '朱师傅'].map(finisherName => ({
    finisherName,
    finisherPhone: '139',
    finisherId: 'e',
  }))
  const named = { payName: '马强', payPhone: '138', userId: '' }
  expect(payeeOf(payeeToKeep(finisherAsPayee(before!), before!), after!)).toMatchObject({ payName: '朱师傅' })
  expect(payeeOf(payeeToKeep(named, before!), after!)).toEqual(named)
})

describe('delivered goods', () => {
  const finisher = { finisherName: '马强' }
  // No stock is chosen yet, so the line's total starts at 0, and the first row of the checks below
  // needs no fee subject.
  const line = newGoodsLine(true, { id: 'r1', goodsId: 'g', goodsSubId: 's', quantity: 3 })
  const stock = (id: string, quantity: number, ownerType = 1) => ({ id, quantity, ownerType, unitPrice: 5000 }) as Asset
  // a and c share owner and price and form one line of 1 + 2 = 3 pieces, worth 15,000; b has
  // another owner and stands alone at 5,000.
  const taken = [stock('a', 1), stock('b', 1, 2), stock('c', 2)]

  it('makes a line for each owner and price, and shares its total out', () => {
    const [own, owners] = deployedLines(line, taken)
    expect([own!.totalPrice, owners!.totalPrice]).toEqual([15_000, 5000])
    expect([own!.quantity, owners!.quantity]).toEqual([3, 1])
    // A typed total of 10,000 over 1 and 2 pieces: the first share is 3,333.33 rounded down, and
    // the last takes the remaining 6,667.
    expect(actualGoodsOf({ ...own!, totalPrice: 10_000 }, 'h1', finisher).map(goods => goods.totalPrice)).toEqual([
      3333, 6667,
    ])
    expect(actualGoodsOf(owners!, 'h1', finisher)).toMatchObject([{ assetsId: 'b', undertaker: Undertaker.owner }])
    expect(actualGoodsOf(owners!, 'h1', finisher)[0]).not.toHaveProperty('payName')
    // A stock without a price counts as 0, where a plain multiplication would give NaN.
    expect(deployedLines(line, [{ ...taken[0]!, unitPrice: undefined }])[0]!.totalPrice).toBe(0)
  })

  // A price of 0 is accepted because only undefined counts as missing, and a total of a single fen
  // is enough to require a fee subject.
  it.each([
    [{}, undefined],
    [{ distributionChannel: GoodsChannel.bought }, 'price'],
    [{ distributionChannel: GoodsChannel.bought, price: 0 }, undefined],
    [{ deploymentData: taken, totalPrice: 1 }, 'feeSubjectId'],
  ])('checks %j', (changes, field) => expect(goodsProblem({ ...line, ...changes }, 2)?.field).toBe(field))
})

it.each([
  [90, 99, '押 1500元 一次性付'],
  [2, 99, '一次性付'],
  [90, 3, '押 1500元 付3'],
  [2, 3, '押 2 付 3'],
])('tells how a contract with deposit %i and period %i is paid', (depositMonth, periodMonth, text) => {
  // The deposit of 150,000 fen reads as 1500元 in the rows with 90, and a period of 99 reads as one
  // payment.
  expect(contractPaymentText({ price: 1, deposit: 150_000, depositMonth, periodMonth })).toBe(text)
})
