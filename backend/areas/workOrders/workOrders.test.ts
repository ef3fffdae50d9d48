import { expect, test } from 'vitest'
import { AuditStatus } from '@/areas/approvals/codes'
import { recoverBill } from '@/areas/bills/api/operations'
import { combineBills } from '@/areas/bills/api/regrouping'
import { GoodsOwner } from '@/areas/goods/codes'
import { relateHouse } from '@/areas/houses/api/links'
import { orderApi, sendUrge } from '@/areas/workOrders/api/orders'
import type { ActualGoods, Completion, ExpenseItem, OrderEntry } from '@/areas/workOrders/api/records'
import { GoodsChannel, OrderSource, OrderStatus, Undertaker, type JobKind } from '@/areas/workOrders/codes'
import { HOUR } from '../../clock'
import { feeSubjectGroups } from '../../core/dictionaries'
import { playApproval } from '../approvals/seed'
import { startWithStaff } from '../approvals/testSetup'
import { collectBill, stateOf, voidBill } from '../bills/bills'
import { goodsKinds, piecesOf, recordsIn } from '../goods/state'
import { currentContract, quitTenantContract } from '../tenantContracts/actions'

const ROOM = 'h6'
const WORKER = 'e138010'
const feeSubjectId = feeSubjectGroups.flatMap(group => group.metaList).find(({ name }) => name === '维修费')!.id
const sofa = { goodsName: '家具', goodsSubName: '沙发', goodsSubId: goodsKinds.find(({ name }) => name === '沙发')!.id }
const tenantFee = (money: number): ExpenseItem => ({ feeSubjectId, undertaker: Undertaker.tenant, money })
const toWorker = { handler: WORKER, handName: '', dispatchComment: '' }

async function startWithOrder(kind: JobKind, changes: Partial<OrderEntry> = {}) {
  const app = await startWithStaff()
  const { administrator, store } = app
  const api = orderApi[kind]
  async function raise() {
    await administrator(api.addDispatch, {
      ...{ houseId: ROOM, housePid: ROOM, fullAddress: '门店', sourceType: OrderSource.company, picVideoList: [] },
      ...{ applyName: '林晓', applyPhone: '13800000001', distributionGoodsList: [{ ...sofa, quantity: 1 }] },
      ...toWorker,
      ...changes,
    })
    return store.workOrders.all().at(-1)!.id
  }
  const id = await raise()
  const done = { id, finisherId: WORKER, completeDate: store.now(), repairContent: '已修好', completePicIdList: [] }
  return {
    ...app,
    api,
    id,
    raise,
    order: () => store.workOrders.get(id)!,
    complete: (more: Partial<Completion> = {}) => administrator(api.complete, { ...done, ...more }),
    accept: (acceptingResult: number, expenseBillFormList: ExpenseItem[] = [], by = administrator) =>
      by(api.accepting, { id, acceptingResult, acceptingPicIdList: [], expenseBillFormList }),
    owed: () => store.bills.by('cause', id).flatMap(bill => (bill.closed ? [] : stateOf(store, bill).outstanding)),
  }
}

test('a changed fee replaces its bill, and one that was paid on stays as it is', async () => {
  const { administrator, store, api, id, complete, accept, owed } = await startWithOrder('repair')
  await complete({ expenseBillFormList: [tenantFee(5000)] })
  await accept(0, [tenantFee(6000), tenantFee(700)])
  expect(owed()).toEqual([6000, 700])
  const { msg } = await administrator(recoverBill, { id: store.bills.by('cause', id)[0]!.id })
  expect(msg).toContain('新的账单')

  collectBill(store, { billId: store.bills.by('cause', id)[1]!.id, money: 1000, empId: WORKER })
  expect((await complete()).msg).toBe('维修费的账单已有收付款或已随退租结清，不可修改或删除')
  expect(owed()).toEqual([5000, 700])
  await administrator(api.cancel, { id, reason: '' })
  expect(owed()).toEqual([5000])
})

test('a fee that was voided can be restored once another one has changed', async () => {
  const { administrator, store, id, complete, accept } = await startWithOrder('repair')
  await complete({ expenseBillFormList: [tenantFee(5000), tenantFee(700)] })
  const voided = store.bills.by('cause', id)[1]!
  voidBill(store, voided, WORKER, '')
  await accept(0, [tenantFee(6000), tenantFee(700)])
  expect((await administrator(recoverBill, voided)).msg).toBe('操作成功')
})

test('a fee that has joined the next bill can’t be restored on its own', async () => {
  const { administrator, store, id, complete, accept } = await startWithOrder('repair')
  await complete({ expenseBillFormList: [tenantFee(5000)] })
  const bill = store.bills.by('cause', id)[0]!
  await accept(0, [tenantFee(5000)])
  await complete({ expenseBillFormList: [tenantFee(5000)], isMergeRecentBill: 1 })
  expect((await administrator(recoverBill, bill)).msg).toContain('新的账单')
})

test('a merged fee joins the next bill, and leaves it when the merging is taken back', async () => {
  const { store, order, complete, accept, owed } = await startWithOrder('repair')
  await complete({ expenseBillFormList: [tenantFee(5000)], isMergeRecentBill: 1 })
  const { billId } = order().fees[0]!.charges[0]!
  const feesOnIt = () => store.bills.get(billId)!.lines.filter(line => line.subjectId === feeSubjectId).length
  expect([feesOnIt(), owed()]).toEqual([1, []])
  await accept(1, [tenantFee(5000)])
  expect([feesOnIt(), owed()]).toEqual([0, [5000]])
})

test.each([true, false])(
  "takes only its own line off a bill that was combined (with the rent's: %s)",
  async isFirst => {
    const { administrator, store, api, id, order, complete } = await startWithOrder('repair')
    await complete({ expenseBillFormList: [tenantFee(5000)] })
    const own = order().fees[0]!.charges[0]!.billId
    const rent = store.bills
      .by('source', store.bills.get(own)!.sourceId)
      .findLast(bill => !bill.closed && bill.id !== own)!
    const { total } = stateOf(store, rent)
    const idList = isFirst ? [rent.id, own] : [own, rent.id]
    await administrator(combineBills, { idList, predictTime: rent.due, comment: '' })
    const combined = store.bills.get(idList[0])!
    expect(stateOf(store, combined).total).toBe(total + 5000)
    await administrator(api.cancel, { id, reason: '' })
    expect([stateOf(store, combined).total, combined.closed]).toEqual([total, undefined])
  },
)

test('a fee that a quit has settled is not charged again', async () => {
  const { store, complete, accept, owed } = await startWithOrder('repair')
  await complete({ expenseBillFormList: [tenantFee(5000)] })
  quitTenantContract(store, { id: currentContract(store, ROOM)!.id, empId: WORKER })
  expect((await accept(1, [tenantFee(7000)])).msg).toContain('已随退租结清')
  expect(owed()).toEqual([])
})

test('an acceptance counts only once it is approved', async () => {
  const { administrator, agent, store, api, id, order, complete, accept, owed } = await startWithOrder('repair')
  await complete()
  await accept(1, [tenantFee(5000)], agent)
  expect((await administrator(api.auditView, { id })).data).toMatchObject({
    acceptingResult: 1,
    expenseBillList: [{ money: 5000 }],
  })
  expect((await accept(1)).msg).toBe('工单正在审批中，不可操作')
  playApproval(store, id, AuditStatus.rejected)
  expect([order().status, owed()]).toEqual([OrderStatus.waiting, []])

  await complete()
  await accept(1, [tenantFee(5000)], agent)
  playApproval(store, id, AuditStatus.passed)
  expect([order().status, owed()]).toEqual([OrderStatus.done, [5000]])
})

test('a step needs its right and its state, and an urge its pause', async () => {
  const { administrator, steward, store, wait, api, id, order, accept } = await startWithOrder('repair')
  const urge = async () =>
    (await administrator(sendUrge, { workOrderId: id, workOrderType: 1, noticeTypeList: ['pushMsg'] })).data?.recordId
  expect((await steward(api.dispatch, { id, ...toWorker })).code).not.toBe('200')
  expect((await accept(1)).msg).toBe('工单当前状态不可进行此操作，请刷新后重试')
  expect(order().status).toBe(OrderStatus.underWay)

  expect([await urge(), await urge()]).toEqual([expect.any(String), undefined])
  wait(HOUR / 2)
  expect(await urge()).toBeDefined()
  const told = store.messages.all.filter(message => message.extraParam.includes(id)).map(({ title }) => title)
  expect(told.sort()).toEqual(['维修工单催单提醒', '维修工单催单提醒', '维修工单待处理'].sort())
})

const brought = (more: Partial<ActualGoods>): ActualGoods[] => [
  {
    ...{ ...sofa, houseId: ROOM, quantity: 1, totalPrice: 90_000, feeSubjectId },
    ...{ distributionChannel: GoodsChannel.bought, ownerType: GoodsOwner.company, undertaker: Undertaker.company },
    ...more,
  },
]
const isSofa = ({ details }: { details: { goodsId: string } }) => details.goodsId === sofa.goodsSubId

test('the last piece of a stock goes to one delivery only', async () => {
  const { store, raise, complete, accept, owed } = await startWithOrder('distribution')
  const assetsId = recordsIn(store, 'wh2').find(isSofa)!.id
  const actualGoodsList = brought({ distributionChannel: GoodsChannel.warehouse, assetsId })
  await complete({ actualGoodsList })
  expect((await complete({ id: await raise(), actualGoodsList })).msg).toContain('库存不足')
  await accept(1)
  expect([ROOM, 'wh2'].map(place => piecesOf(recordsIn(store, place).filter(isSofa)))).toEqual([1, 0])
  expect(owed()).toEqual([])
})

test('what was bought for a typed address follows the order into its room', async () => {
  const { administrator, store, id, complete, accept, owed } = await startWithOrder('distribution', { houseId: '' })
  await complete({ actualGoodsList: brought({}) })
  await accept(1)
  await administrator(relateHouse.distribution, { id, houseId: ROOM, fullAddress: '' })
  expect(recordsIn(store, ROOM).filter(isSofa)).toMatchObject([{ quantity: 1 }])
  expect(owed()).toEqual([-90_000])
  expect(store.bills.by('room', ROOM)).toContainEqual(store.bills.by('cause', id)[0])
})
