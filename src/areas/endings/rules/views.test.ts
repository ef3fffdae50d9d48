/*
 * Checks how a contract, an owner's contract and a check-in are each turned into the view that an
 * ending form shows. The cases turn on where the payee comes from: the signer, the record's own
 * account or an earlier quit. They also cover when a `stored` quit appears at all, and how rent
 * and deposit are written. The fixtures are cast to the full record types, so a case gives only
 * the fields that matter to it.
 */
import { QuitType } from '../codes'
import { expect, it } from 'vitest'
import type { CheckInRecord } from '@/areas/checkIns/api'
import type { OwnerView } from '@/areas/ownerContracts/api/record'
import { CustomerType } from '@/areas/people/codes'
import type { ContractToQuit, OwnerQuit, QuitSigner } from '../api'
import { quitOfContract, quitOfOwner, quitOfStay, rentAndDeposit, withPayeeNamed } from './views'

/**
 * No `customerType`, so by itself it is read as a person; the empty `phone` beside a filled
 * `managerPhone` shows which one a case has picked.
 */
const signer = { name: '星辰传媒', phone: '', managerPhone: '136', paymentNo: '6222' }
/**
 * No `modelType`, which counts as one house, and a `houseId`: together these make `hasHandover`
 * true.
 */
const contract = { id: 'c', name: '星辰传媒', houseId: 'r', breakFileDTOList: [] } as unknown as ContractToQuit

// Expected are the phone, certificate type and certificate number of the payee. The second kind of
// certificate proves nothing, so both its type and number are dropped. A company is reached
// through its manager and proven by its principal's certificate, so 44 is expected and not 91.
it.each<[Partial<QuitSigner>, unknown[]]>([
  [{ customerType: 1, phone: '135', certificateType: 1, certificateNo: '33' }, ['135', 1, '33']],
  [{ customerType: 1, phone: '135', certificateType: 2, certificateNo: 'E1' }, ['135', undefined, undefined]],
  [
    { customerType: 2, certificateType: 5, certificateNo: '91', principalIdType: 1, principalIdNo: '44' },
    ['136', 1, '44'],
  ],
])('proposes that the refund goes to the signer %j', (party, expected) => {
  // The record's own name is emptied so that the name has to come from the signer.
  const { payee, name, phone } = quitOfContract({ ...contract, name: '', contractSigner: { ...signer, ...party } })
  expect([payee.paymentPhone, payee.paymentIdType, payee.paymentIdNo]).toEqual(expected)
  expect([name, phone]).toEqual([signer.name, expected[0]])
})

// A quit is taken up only when both `terminateType` and `quiteDate` are there; the bare contract
// has neither.
it('hands one house over, and takes a quit up again where there is one', () => {
  expect(quitOfContract(contract)).toMatchObject({ hasHandover: true, stored: undefined })
  // Still has a `houseId`, so it is the model alone that takes the handover away.
  const several = { ...contract, modelType: 2, terminateType: QuitType.breach, quiteDate: '2025-03-01' }
  expect(quitOfContract(several)).toMatchObject({ hasHandover: false, stored: { quiteDate: '2025-03-01', files: [] } })
})

it('pays the refund of a refused room change to the account on the contract, in the name of its tenant', () => {
  const record = {
    ...contract,
    paymentNo: '6228',
    contractSigner: { ...signer, customerType: CustomerType.enterprise },
  }
  // The same contract with the signer's fields on the record itself. The spread would bring in the
  // signer's account 6222, so 6228 is set again after it; 0571 has to lose to the manager's 136.
  const unsigned = { ...record, ...record.contractSigner, paymentNo: '6228', phone: '0571', contractSigner: undefined }
  for (const told of [record, unsigned]) {
    const { ownPayee } = quitOfContract(withPayeeNamed(told))
    expect(ownPayee).toEqual({ paymentName: '星辰传媒', paymentPhone: '136', paymentNo: '6228' })
  }
})

// The empty `paymentNo` of the quit must not blank the account 6217 that comes with the contract.
it('takes up an owner’s quit with the payee that it named, not with the signer’s account', () => {
  const view = { ownerContractViewDTO: { id: 'o', paymentName: '陈述', paymentNo: '6217' }, contractSigner: signer }
  const quit = { terminateType: 2, quiteDate: '2025-03-01', paymentNo: '' } as OwnerQuit
  expect(quitOfOwner(view as unknown as OwnerView, quit, 0).stored).toMatchObject({
    paymentName: '陈述',
    paymentNo: '6217',
  })
})

// With neither a `terminateType` nor an `actualEndTime` there is no check-out to take up.
it('reads a check-in that only names its contact', () => {
  const record = { id: 's', managerName: '李月', managerPhone: '137', perfectInfo: {}, annexList: [] }
  const view = quitOfStay(record as unknown as CheckInRecord)
  expect(view).toMatchObject({ name: '李月', phone: '137', payee: { paymentName: '李月' }, stored: undefined })
})

// Amounts are in fen, so 210000 reads as 2100元. A deposit of 0 is told as 0元, since only an
// undefined one counts as missing.
it('writes a dash for a rent or deposit that isn’t told', () => {
  expect(rentAndDeposit({ price: 210000 })).toBe('2100元/月 / -')
  expect(rentAndDeposit({ deposit: 500000 })).toBe('- / 5000元')
  expect(rentAndDeposit({ price: 210000, deposit: 0 })).toBe('2100元/月 / 0元')
})
