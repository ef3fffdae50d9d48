/*
 * Runs the operations on contracts through their request handlers, over sample records, and checks
 * the answers as well as what the store holds afterwards. Each test calls `startWithStaff` for
 * itself, picks a contract by its traits or by a room, and often changes the record directly to
 * bring about the case that it needs. A refused request doesn't throw: it comes back with a `msg`,
 * which is why the tests read the answer's text or code.
 */
import { expect, test } from 'vitest'
import { preHandleRoomExtendApply } from '@/areas/afterRent/api/applications'
import { ApplyStatus } from '@/areas/afterRent/codes'
import { contractChangeList, contractDiffView, editContractExplanation } from '@/areas/contracts/api'
import { Sex } from '@/areas/people/codes'
import {
  checkContractDataPermission,
  listContractHouses,
  preInvoicingCheck,
  voidTenantContract,
} from '@/areas/tenantContracts/api/contracts'
import { editContractSigner, saveContractTogetherList, updateSignHouseInfo } from '@/areas/tenantContracts/api/edits'
import {
  extendContractDuration,
  getRenterContractVoidInfo,
  quitContractRoom,
} from '@/areas/tenantContracts/api/operations'
import { getTenantContractView } from '@/areas/tenantContracts/api/record'
import { ContractModel, ContractOperation, ContractType, TenantStatus } from '@/areas/tenantContracts/codes'
import { addMonths } from '../../clock'
import { startWithStaff } from '../approvals/testSetup'
import { stateOf } from '../bills/bills'
import { customerOf } from '../people/customers'
import { currentContract, tenantStatus } from './actions'
import { lacksDeposit } from './guards'

test('the samples hold a contract in every state', async () => {
  const { store } = await startWithStaff()
  const states = new Set(store.tenantContracts.all().map(contract => tenantStatus(store, contract)))
  // Compares whole sets, so a status added without a sample to show it fails here.
  expect(states).toEqual(new Set(Object.values(TenantStatus)))
})

// With 1 the earlier contract stands on its own again and, its term being over, shows as expired.
// With 0 it still counts as renewed, though the renewal itself is void.
test.each([
  [1, TenantStatus.expired],
  [0, TenantStatus.renewed],
] as const)(
  'a renewal voided with isReductionOriginal %i leaves the one before in state %i',
  async (choice, status) => {
    const { store, administrator } = await startWithStaff()
    const first = store.tenantContracts.all().find(({ renewedBy }) => renewedBy)!
    const id = first.renewedBy!
    // The renewal is compared with the contract before it, and the samples have them differ in
    // price.
    expect((await administrator(contractDiffView, { id })).data!.diffColumnList).toContain('contractPrice')
    expect((await administrator(getRenterContractVoidInfo, { id })).data!.isCanReductionOriginal).toBe(1)
    await administrator(voidTenantContract, { id, invalidReason: '录入有误', isReductionOriginal: choice })
    expect(tenantStatus(store, first)).toBe(status)
  },
)

test('a renewed contract runs on, and nothing is begun with it', async () => {
  const { store, administrator } = await startWithStaff()
  const contract = currentContract(store, 'h6')!
  // `next` is the id of no contract; that the field is set is enough. The status stays `let`, as
  // the earlier contract holds until its term is over.
  Object.assign(contract, { renewedBy: 'next', end: store.now() })
  expect(tenantStatus(store, contract)).toBe(TenantStatus.let)
  const { id: contractId, tenantId } = contract
  const { msg } = await administrator(preInvoicingCheck, { contractId, tenantId, deptId: '', type: 2 })
  expect(msg).toContain('该合同已续签')
})

test('names the bill with a payment under way before a sublet begins', async () => {
  const { store, administrator } = await startWithStaff()
  const { id: contractId, tenantId } = currentContract(store, 'h6')!
  const bill = store.bills.by('source', contractId).find(one => stateOf(store, one).outstanding > 0)!
  // A `paymentId` on a bill marks a payment under way. The bill is still open, so the check has to
  // name this one and not merely refuse.
  bill.paymentId = 'payment'
  const { msg } = await administrator(preInvoicingCheck, { contractId, tenantId, deptId: '', type: 3 })
  expect(msg).toBe(`账单“${bill.name}”存在处理中的收付款，暂不可转租`)
})

test('tells before an application’s renewal begins that the deposit is still due', async () => {
  const { store, administrator } = await startWithStaff()
  // An ended or renewed contract could be refused for that reason alone, so the search rules both
  // out and leaves the deposit as the cause.
  const {
    id: contractId,
    tenantId,
    roomIds,
  } = store.tenantContracts.all().find(one => !one.ended && !one.renewedBy && lacksDeposit(store, one.id))!
  const status = ApplyStatus.passed
  // The application goes straight into the store as passed, which spares the test the steps of
  // asking and approving.
  store.applications.add({
    ...{ id: 'asked', tenantId, kind: 'extend', contractId, roomId: roomIds[0]!, status, createTime: store.now() },
  })
  // Here the request itself succeeds, and the reason against the renewal is part of its data.
  expect((await administrator(preHandleRoomExtendApply, { id: 'asked' })).data?.notAllowReason).toContain('押金')
})

test('tells before an owner’s renewal begins that the house’s contract has ended', async () => {
  const { store, administrator } = await startWithStaff()
  const [contract] = store.ownerContracts.by('home', 'h6')
  // A function, as the same question is asked twice: the first answer shows that nothing else
  // stands in the way, so the second refusal must come from the ended contract.
  const ask = () =>
    administrator(checkContractDataPermission, { houseId: 'h6', type: ContractOperation.renewOwnerContract })
  expect((await ask()).code).toBe('200')
  contract!.ended = { how: 'quit', time: store.now(), reason: '' }
  expect((await ask()).msg).toContain('不可续签')
})

test('edits need the right, keep the customer and hold to the limit of the room', async () => {
  const { store, administrator, steward } = await startWithStaff()
  const contract = currentContract(store, 'h6')!
  const { id, customerId } = contract
  expect((await steward(editContractExplanation.tenant, { id, addExplanation: '免押' })).msg).toContain('暂无权限')

  const { contractSigner } = (await administrator(getTenantContractView, { id })).data!
  // Sends the signer back as it was read, with another name only. As the phone and certificate
  // stay the same, this corrects the customer and doesn't put a new one in their place.
  await administrator(editContractSigner, {
    ...contractSigner,
    ...{ name: '林小满', picVideoList: [], rmPicVideoIdList: [] },
  })
  expect([contract.customerId, customerOf(store, contract).name]).toEqual([customerId, '林小满'])

  // The tenant counts towards the limit: with two more people there would be three, where two are
  // allowed.
  store.houses.rooms.get('h6')!.userLimit = 2
  const togetherList = ['甲', '乙'].map(name => ({ name, gender: Sex.male, phone: '13711112222' }))
  const refused = await administrator(saveContractTogetherList, {
    id: contractSigner.id,
    togetherList,
    rmTogetherIdList: [],
  })
  expect(refused.msg).toBe('此房源同一入住周期内最多入住2人')
  // A refused list must leave nothing behind, not even the first person, who would still have
  // fitted in.
  expect(store.tenantContracts.get(id)!.signer.togetherList).toEqual([])

  // Who lives there already can be corrected after the limit was lowered.
  contract.signer.togetherList = togetherList.map((person, index) => ({ ...person, id: `${index}` }))
  // Three people live there now, one above the limit, since the list was written directly into the
  // record. The request only renames person `0` and adds nobody, so it goes through.
  const corrected = await administrator(saveContractTogetherList, {
    id: contractSigner.id,
    togetherList: [{ ...togetherList[0]!, id: '0', name: '丙' }],
    rmTogetherIdList: [],
  })
  expect(corrected.msg).toBe('操作成功')
})

test('a contract that is put on another name leaves the former tenant as they are, and hands its open bills over', async () => {
  const { store, administrator } = await startWithStaff()
  const contract = currentContract(store, 'h6')!
  // A copy, since the customer's record could be changed in place and would then be equal to
  // itself in the comparison below.
  const former = { ...customerOf(store, contract) }
  const { contractSigner } = (await administrator(getTenantContractView, { id: contract.id })).data!
  // Name, phone and certificate all change here, which makes it another person and not a
  // correction.
  await administrator(editContractSigner, {
    ...contractSigner,
    ...{ name: '高海燕', phone: '13711112222', certificateNo: '330102199205083045' },
    ...{ picVideoList: [], rmPicVideoIdList: [] },
  })
  expect(customerOf(store, contract).name).toBe('高海燕')
  expect(store.customers.get(former.id)).toEqual(former)
  const open = store.bills.by('source', contract.id).filter(bill => stateOf(store, bill).outstanding)
  // Expects one customer for all open bills. It also fails if no bill is open, as the set would
  // then be empty.
  expect(new Set(open.map(({ customerId }) => customerId))).toEqual(new Set([contract.customerId]))
})

test('only a half-open contract lets a room go without a settlement', async () => {
  const { store, administrator } = await startWithStaff()
  const contractId = store.tenantContracts.all().find(({ roomIds }) => roomIds.length > 1)!.id
  // `isIncludeReduceLease` keeps rooms that have left in the list, which the last check of this
  // test needs.
  const query = { contractId, current: 1, size: 100, isIncludeReduceLease: 1 } as const
  const rooms = async () => (await administrator(listContractHouses, query)).data!.records
  const { id, houseId } = (await rooms())[0]!
  // The same request is sent before and after the contract's type is changed, so the type alone
  // decides.
  expect((await administrator(quitContractRoom, { id })).msg).toBe('该合同的房间不可直接退租')
  store.tenantContracts.get(contractId)!.contractType = ContractType.halfOpen
  await administrator(quitContractRoom, { id })
  expect(currentContract(store, houseId)).toBeUndefined()
  // The room that left moves to the end of the list, with no rent any more.
  expect((await rooms()).at(-1)).toMatchObject({ houseId, terminateType: 1, price: 0 })
})

test('the area of several houses can be corrected, and follows when one of them leaves', async () => {
  const { store, administrator } = await startWithStaff()
  const contract = store.tenantContracts.all().find(({ roomIds }) => roomIds.length > 1)!
  const { id, roomIds } = contract
  const signedArea = async () =>
    (await administrator(getTenantContractView, { id })).data!.renterContractViewDTO.houseArea
  const before = (await signedArea())!
  await administrator(updateSignHouseInfo, { id, primevalPrice: 100, houseArea: 999 })
  expect(await signedArea()).toBe(999)
  contract.contractType = ContractType.halfOpen
  // A room within a contract is addressed by both ids, joined by `~`.
  await administrator(quitContractRoom, { id: `${id}~${roomIds[0]}` })
  // The area is counted from the figure before the correction and not from 999, less that of the
  // room that left. The comparison is approximate because areas may be fractions.
  expect(await signedArea()).toBeCloseTo(before - store.houses.rooms.get(roomIds[0]!)!.area)
})

test('a framework contract is lengthened, and its records say so', async () => {
  const { store, administrator } = await startWithStaff()
  const contract = store.tenantContracts.all().find(({ modelType }) => modelType === ContractModel.framework)!
  const { id } = contract
  const endTime = addMonths(contract.end, 6)
  // No bills are sent along: the new end is all that changes.
  await administrator(extendContractDuration, { id, endTime, billInfos: [], fileIdList: [] })
  expect(contract.end).toBe(endTime)
  const changes = await administrator(contractChangeList.tenant, { renterContractId: id, size: -1 })
  // Matching against a list of one also checks the count, so the extension must leave exactly one
  // record.
  expect(changes.data!.records).toMatchObject([{ changeType: 3 }])
})
