import { expect, it } from 'vitest'
import { AuditScene } from '@/areas/approvals/codes'
import { wireReader } from '@/core/request/wireReader'
import type { ContractRecord, ContractView, SignerRecord } from '../api/record'
import { fromView } from './convert'
import { readForApproval, readQuitForApproval, readView, withMilliseconds } from './view'

const sent = {
  renterContractViewDTO: {
    ...{ status: 2, auditStatus: 5, auditBizScene: 14, auditRelationType: 1, auditInstanceId: 'refused' },
    otherExpenseDTOList: [{ feeSubjectId: 'internet' }],
  } as ContractRecord,
  contractSigner: { interestIdList: ['chess'], togetherList: [{ interestIdList: ['tea'] }] } as SignerRecord,
}

it('reads fees and hobbies by the names of a reply', () => {
  const { renterContractViewDTO, contractSigner } = readForApproval(sent)
  expect(renterContractViewDTO!.otherExpenses).toEqual([{ feeSubjectId: 'internet' }])
  expect([contractSigner!.interest, contractSigner!.togetherList[0]!.interest]).toEqual([['chess'], ['tea']])
})

it('goes by the present rent where it was changed without the stages', () => {
  const rentsFor = (price: number | undefined) => {
    const stagedList = ['2000-01-01', '2001-01-01', '2999-01-01'].map((beginTime, year) => {
      return { beginTime, price: 300_000 + 30_000 * year }
    })
    const contract = readView({ renterContractViewDTO: { price, stagedList } as ContractRecord }).renterContractViewDTO!
    return contract.customizeInfoList.map(stage => stage.price)
  }
  for (const price of [300_000, 330_000, undefined]) expect(rentsFor(price)).toEqual([300_000, 330_000, 360_000])
  expect(rentsFor(350_000)).toEqual([300_000, 350_000, 360_000])
})

it.each([
  [AuditScene.roomChange, 0, 'refused'],
  [AuditScene.tenantVoid, 0, undefined],
  [AuditScene.tenantContract, 5, undefined],
])(
  'lets a contract go on after a refusal that has left it as it was: scene %i',
  (auditBizScene, auditStatus, moveId) => {
    const refused = { ...sent.renterContractViewDTO, auditBizScene }
    const contract = readView({ renterContractViewDTO: refused }).renterContractViewDTO!
    expect([contract.auditStatus, contract.refusedMoveId]).toEqual([auditStatus, moveId])
  },
)

it('shows whoever approves a quit what is settled, also where the contract names no approval', () => {
  const sceneOf = (auditBizScene?: AuditScene) =>
    readQuitForApproval({ renterContractViewDTO: { status: 2, auditBizScene } as ContractRecord })
      .renterContractViewDTO!.auditBizScene
  expect([sceneOf(), sceneOf(AuditScene.roomChange)]).toEqual([AuditScene.tenantQuit, AuditScene.roomChange])
})

it('knows the one house of a contract that comes without a list', () => {
  const contract = { modelType: 1, houseId: 'r1', housePid: 'h1', fullAddress: '望京1号' } as ContractRecord
  const house = { houseId: 'r1', housePid: 'h1', fullAddress: '望京1号', actualPrice: 300_000 }
  const housesOf = (record: ContractRecord) =>
    readView({ renterContractViewDTO: record, totalActualPrice: 300_000 }).renterContractViewDTOList
  expect(housesOf(contract)).toMatchObject([house])
  expect(housesOf({ ...contract, modelType: undefined } as never)).toMatchObject([house])
  expect(housesOf({ ...contract, houseId: '' })).toBeUndefined()
})

it('takes a contract that doesn’t say otherwise for a closed one that makes bills', () => {
  const sent = { renterContractViewDTO: { modelType: 1 } }
  const view = wireReader.readReply('/app2b/renter_contract/view', sent, readView) as ContractView
  expect(fromView(view)).toMatchObject({ contractType: 1, isProduceRentDeposit: 1, isUseBook: 1 })
})

it('takes the days of a snapshot in seconds for what they are, and no account number for a day', () => {
  const bills = (payDate: unknown) => ({ bills: [{ payDate, payeePhone: '1798387200', beginDate: '2026-12-28' }] })
  expect(withMilliseconds(bills('1798387200'))).toEqual(bills(1798387200000))
  expect(withMilliseconds(bills(1798387200000))).toEqual(bills(1798387200000))
})
