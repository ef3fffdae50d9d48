// @vitest-environment node
import { expect, it } from 'vitest'
import * as api from '@/areas/approvals/api'
import { AuditStatus, NodeType } from '@/areas/approvals/codes'
import { houseModifyPrice } from '@/areas/houses/api/houses'
import { auditView } from '@/areas/houses/api/priceAdjustments'
import { voidTenantContract } from '@/areas/tenantContracts/api/contracts'
import { currentContract, quitTenantContract } from '../tenantContracts/actions'
import { signingScene } from '../tenantContracts/approvals'
import { submitForApproval } from './actions'
import { sampleEmployee, sampleStaff } from './seed'
import { approvalOf, auditStatusOf, awaitedIds } from './state'
import { startWithStaff } from './testSetup'

const { administrator: ADMINISTRATOR, deputy: DEPUTY, bookkeeper: BOOKKEEPER, chiefAccountant: CHIEF } = sampleStaff
const firstPage = { current: 1, size: 50 }

/**
 * Sets up a fresh staff and store for a test. Each argument is one step, as a list of employees
 * who must all agree; without arguments the seeded rules stay as they are.
 */
async function start(...steps: string[][]) {
  const staff = await startWithStaff()
  const { store, agent } = staff
  // A rule without `scenes` covers every scene, so the new steps hold for price changes too. They
  // must be in place before the request, because `submitForApproval` copies them into the nodes.
  if (steps.length)
    store.approvalRules.all().find(({ scenes }) => !scenes)!.steps = steps.map(approverIds => ({
      type: NodeType.everyOne,
      approverIds,
    }))
  return {
    ...staff,
    priceOf: (roomId: string) => store.houses.rooms.get(roomId)!.price,
    // Asks as the agent for a new price and hands back all that a test needs to decide on it.
    // `instance` is the stored record itself, so later checks on it see each change.
    async askForPrice(houseId = 'h1') {
      await agent(houseModifyPrice, { houseId, actualPrice: 123_400, comment: '' })
      // The approval just submitted is the last one added.
      const instance = store.approvals.all().at(-1)!
      const auditInstanceId = instance.id
      const decision = { auditInstanceId, annexIdList: [] }
      return {
        instance,
        id: { auditInstanceId },
        yes: { ...decision, auditResult: 1 as const, auditReason: '' },
        no: { ...decision, auditResult: 2 as const, auditReason: '太低' },
        // A function, because messages keep coming in while a test runs. Only those about this
        // approval are picked.
        told: () =>
          store.messages.all
            .filter(({ extraParam }) => extraParam.includes(auditInstanceId))
            .map(({ empId, title }) => `${empId} ${title}`),
      }
    },
  }
}

it("lets the administrator's price count at once, and the agent's with the last approval", async () => {
  const { administrator, agent, bookkeeper, askForPrice, priceOf } = await start()
  // No rule asks for approval of the administrator's work, so the price is set at once and the
  // flag is 0.
  expect((await administrator(houseModifyPrice, { houseId: 'h1', actualPrice: 500_000, comment: '' })).data).toEqual({
    auditFlag: 0,
  })
  const { id, yes, told } = await askForPrice()
  // A second request for the same house is turned away while the first one runs.
  expect((await agent(houseModifyPrice, { houseId: 'h1', actualPrice: 1, comment: '' })).msg).toContain(
    '已有调价在审批中',
  )

  // With `isBefore` at 0 the bookkeeper's turn comes after the administrator's own decision, as
  // the steps below show.
  const instanceNodeAdd = {
    ...id,
    auditOperatorIdList: [BOOKKEEPER],
    isBefore: 0 as const,
    auditOperatorIds: ADMINISTRATOR,
  }
  const addition = { ...id, remark: '请财务确认', instanceNodeAdd, traceId: 'once' }
  await administrator(api.addAuditNode, addition)
  // Sent again with the same `traceId`, it must not add a second node: a single yes from the
  // bookkeeper has to finish the approval below.
  await administrator(api.addAuditNode, addition)
  expect((await administrator(api.operationAudit, yes)).data).toEqual({ successFlag: 1, isStillTaskPerson: 0 })
  // Still the administrator's own price, since the added node hasn't decided yet.
  expect(priceOf('h1')).toBe(500_000)
  // A new `traceId` makes this a request of its own, so the refusal comes from the rule on added
  // nodes and not from the repetition.
  expect((await bookkeeper(api.addAuditNode, { ...addition, traceId: 'again' })).msg).toBe('加签节点不能再次加签')
  await bookkeeper(api.operationAudit, yes)
  expect(priceOf('h1')).toBe(123_400)
  // Names the messages that must be there, in any order, and lets others pass.
  expect(told()).toEqual(
    expect.arrayContaining([
      `${ADMINISTRATOR} 待审批`,
      `${BOOKKEEPER} 审批抄送`,
      `${BOOKKEEPER} 待审批`,
      `${sampleStaff.agent} 审批通过`,
    ]),
  )
})

it('refuses whoever has no part in it, and whatever comes too late', async () => {
  const { administrator, deputy, agent, steward, store, askForPrice, priceOf } = await start()
  const before = priceOf('h1')
  const { instance, id, yes, no } = await askForPrice()
  // All of these run against the same approval, so none of them may change it, or the later
  // messages would differ.
  const refusals = [
    [await steward(api.operationAudit, yes), '您不是当前审批人，无法操作'],
    [await agent(api.operationAudit, yes), '您不是当前审批人，无法操作'],
    [await steward(auditView, { id: instance.bizId }), '您无权查看该调价'],
    [await administrator(api.operationRevoke, id), '只有发起人可以操作'],
    [await administrator(api.operationAudit, { ...no, auditReason: ' ' }), '请输入驳回原因'],
    [await administrator(api.operationAudit, { ...no, nodeId: instance.nodes[0]!.id }), '驳回节点不存在'],
  ] as const
  for (const [reply, message] of refusals) expect(reply.msg).toBe(message)

  await agent(api.urgeHander, { ...id, isSmsNotify: 1 })
  // Only the last two entries are compared, as the outbox may hold earlier ones.
  expect(store.outbox.slice(-2).map(({ to }) => to)).toEqual(['13800000001', '13900010001'])
  await agent(api.operationRevoke, id)
  // After the withdrawal even someone who might have decided is told that it is over.
  expect((await deputy(api.operationAudit, yes)).msg).toBe('该审批已结束')
  // A withdrawn request leaves the price as it was.
  expect([instance.status, priceOf('h1')]).toEqual([AuditStatus.withdrawn, before])
})

// Both cases send the approval from the third node back to the first. With 0 the bookkeeper's new
// yes leads directly to the administrator, with 1 the deputy has to agree once more.
it.each([
  ['comes straight back', 0, [BOOKKEEPER, ADMINISTRATOR]],
  ['runs through everybody again', 1, [BOOKKEEPER, DEPUTY, ADMINISTRATOR]],
] as const)('sent back to an earlier node, it %s', async (_name, isRepeatAuditFlow, turns) => {
  const staff = await start([BOOKKEEPER], [DEPUTY], [ADMINISTRATOR])
  // Keyed by employee id, so that the loop can act as whoever's turn it is.
  const callers = { [BOOKKEEPER]: staff.bookkeeper, [DEPUTY]: staff.deputy, [ADMINISTRATOR]: staff.administrator }
  const { instance, yes, no } = await staff.askForPrice()
  await staff.bookkeeper(api.operationAudit, yes)
  await staff.deputy(api.operationAudit, yes)
  // Naming a node turns the refusal into a return: the approval goes on from there and doesn't
  // end.
  await staff.administrator(api.operationAudit, { ...no, nodeId: instance.nodes[0]!.id, isRepeatAuditFlow })
  // The bookkeeper finds the returned approval when filtering for refused ones.
  expect((await staff.bookkeeper(api.listMyTask, { ...firstPage, listType: 1, isAuditReject: 1 })).data.total).toBe(1)
  for (const empId of turns) {
    // Checked before each yes, so a skipped or additional turn fails at the place where it
    // happens.
    expect(awaitedIds(instance)).toEqual([empId])
    await callers[empId]!(api.operationAudit, yes)
  }
  expect(instance.status).toBe(AuditStatus.passed)
})

it('waits for everybody in a node where all must agree', async () => {
  const { bookkeeper, chiefAccountant, askForPrice } = await start([BOOKKEEPER, CHIEF])
  const { instance, yes } = await askForPrice()
  await bookkeeper(api.operationAudit, yes)
  // One person can't agree twice, and so can't stand in for the chief accountant.
  expect((await bookkeeper(api.operationAudit, yes)).msg).toContain('不是当前审批人')
  expect(instance.status).toBe(AuditStatus.running)
  await chiefAccountant(api.operationAudit, yes)
  expect(instance.status).toBe(AuditStatus.passed)
})

it('decides a batch whole or not at all', async () => {
  const { administrator, agent, askForPrice, priceOf } = await start()
  const [one, two, gone] = [await askForPrice('h1'), await askForPrice('h2'), await askForPrice('h6')]
  // Withdrawn beforehand, so that the batch holds one approval that can no longer be decided.
  await agent(api.operationRevoke, gone.id)
  // The decision comes from `one.yes`; the list of ids says which approvals it is for.
  const batch = (...all: (typeof one)[]) =>
    administrator(api.batchAudit, { ...one.yes, auditInstanceIdList: all.map(({ instance }) => instance.id) })
  expect((await batch(one, two, gone)).msg).toContain('已不由您审批')
  // The first approval could have been decided, yet stays open because the third one failed.
  expect(one.instance.status).toBe(AuditStatus.running)
  await batch(one, two)
  expect([priceOf('h1'), priceOf('h2')]).toEqual([123_400, 123_400])
})

it('keeps a decision back when its record can no longer follow, and forgets a refused voiding', async () => {
  const { administrator, agent, store } = await start()
  const { id } = currentContract(store, 'h17')!
  // Looks the approval up anew on each call, since the second voiding starts another one for the
  // same contract.
  const decide = (auditResult: 1 | 2) =>
    administrator(api.operationAudit, {
      auditInstanceId: approvalOf(store, id)!.id,
      auditResult,
      auditReason: '不必',
      annexIdList: [],
    })
  await agent(voidTenantContract, { id, invalidReason: '录入有误' })
  await decide(2)
  // What was refused is the voiding and not the contract, which counts as approved again.
  expect(auditStatusOf(store, id)).toBe(AuditStatus.passed)

  await agent(voidTenantContract, { id, invalidReason: '录入有误' })
  // Called on the store directly, so the contract ends while its voiding still waits for a
  // decision.
  quitTenantContract(store, { id, empId: ADMINISTRATOR })
  expect((await decide(1)).msg).toBe('合同已退租或作废')
  // The failed yes must leave the approval open, not half decided.
  expect(auditStatusOf(store, id)).toBe(AuditStatus.running)
})

it('moves a refused approval to the history once it is submitted anew', async () => {
  const { agent, store } = await start()
  const { id } = currentContract(store, 'h10')!
  // Gives the pending list first and the history second, each approval cut down to its status and
  // whether it was submitted again.
  const states = async () => {
    const { pendingAuditInstanceList = [], historyAuditInstanceList = [] } = (
      await agent(api.listBizAuditInstance, { id })
    ).data
    return [pendingAuditInstanceList, historyAuditInstanceList].map(list =>
      list.map(one => [one.auditStatus, one.isReSubmit]),
    )
  }
  // The sample contract starts out with a refused approval, which still counts as pending.
  expect(await states()).toEqual([[[AuditStatus.rejected, 0]], []])
  // A refused approval doesn't block a new one. `submitForApproval` marks the old one as
  // resubmitted, which is what moves it to the history.
  submitForApproval(store, signingScene, { by: sampleEmployee(store, 'agent'), bizId: id, lines: [] })
  expect(await states()).toEqual([[[AuditStatus.running, 0]], [[AuditStatus.rejected, 1]]])
})

it('tells whom a comment mentions, and lets its author take it back for two minutes', async () => {
  const { administrator, agent, store, wait, askForPrice } = await start()
  const { id, told } = await askForPrice()
  const comment = async () => {
    await administrator(api.addApprovalComment, {
      ...id,
      content: '@唐宁 请看',
      relationPeopleIdList: [BOOKKEEPER, CHIEF],
    })
    return { id: store.approvalComments.all().at(-1)!.id }
  }
  const [first, second] = [await comment(), await comment()]
  // The chief accountant is in the id list but not named in the text, and gets no message. The set
  // folds the equal messages of both comments into one.
  expect(new Set(told().filter(text => text.includes('提到')))).toEqual(
    new Set([`${BOOKKEEPER} 林晓在审批评论中提到了您`]),
  )
  expect((await agent(api.withdrawApprovalComment, first)).msg).toBe('只能撤销自己的评论')
  await administrator(api.withdrawApprovalComment, first)
  // One second more than two minutes, so the second comment is just too old to take back.
  wait(121_000)
  expect((await administrator(api.withdrawApprovalComment, second)).msg).toContain('超过2分钟')
  const { commentsList } = (await agent(api.listActionNode, id)).data.at(-1)!
  // A comment that was taken back keeps its place in the list, with its text emptied.
  expect(commentsList!.map(({ content }) => content)).toEqual(['', '@唐宁 请看'])
})

it('counts the unread copies as it lists them, and marks those that match', async () => {
  const { bookkeeper } = await start()
  // Each call also compares the separate count with the total of the list, so the two can't drift
  // apart under any filter used here.
  const unread = async (query: object = {}) => {
    const { total, records } = (await bookkeeper(api.listCcMeInstance, { ...firstPage, ...query, isViewed: 0 })).data
    expect((await bookkeeper(api.getCcmeDataStat, { ...firstPage, ...query })).data.notViewTotal).toBe(total)
    return records
  }
  const prices = await unread({ bizScene: 41 })
  // Opening an approval as a copy marks that one as read, so the next list is one shorter.
  await bookkeeper(api.auditInstanceAppView, { auditInstanceId: prices[0]!.auditInstanceId, isCcInstanceView: 1 })
  expect(await unread({ bizScene: 41 })).toHaveLength(prices.length - 1)
  const ofOtherScenes = (await unread()).filter(({ bizScene }) => bizScene !== 41)
  // Makes sure there is something to leave untouched; otherwise the last check would prove
  // nothing.
  expect(ofOtherScenes).not.toEqual([])
  // Marks by filter and not by id: the copies of this scene are read afterwards, and those of the
  // other scenes stay unread in the same order.
  await bookkeeper(api.instanceKeyRead, { ...firstPage, bizScene: 41 })
  expect(await unread()).toEqual(ofOtherScenes)
})
