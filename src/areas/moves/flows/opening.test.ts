/*
 * Runs the openings of a new contract's form against stubbed endpoints. Each test connects its own
 * handler before it makes the draft, because opening a form already sends requests.
 * `beginAfterStay` or `beginRoomChange` then fills the draft, and the checks read `draft.form` or,
 * in the first test, what `finish` gives back. Where a last day follows the owner's contract it is
 * polled, as it may arrive after the call that chose the house has resolved.
 */
import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import type { CheckInRecord } from '@/areas/checkIns/api'
import { CertificateKind } from '@/areas/people/codes'
import { useContractForm } from '@/areas/tenantContracts/flows/form/useContractForm'
import { formVariants } from '@/areas/tenantContracts/rules/variant'
import type { ContractHouse, ContractView } from '@/areas/tenantContracts/api/record'
import { connectEndpoints } from '@/core/endpoint'
import { addDays, getNowDay, parseDate } from '@/core/date'
import { wireReader } from '@/core/request/wireReader'
import { beginAfterStay, beginRoomChange } from './opening'

// Vitest hoists this above the imports, so the flows load with mocked dialogs and no test waits
// for somebody to answer one.
vi.mock('@/components/overlay/dialogs')

it('keeps what is known of an occupant and the co-residents who sign a contract, though the company asks for neither', async () => {
  // These settings pull against the stay below: a certificate type is preset and locked, and the
  // co-residents' basics are hidden. The passport and Ben have to outlast both.
  const fieldsObj = {
    customerInfo: { personal: { certificateType: { default: 1, unEditable: 1 } } },
    _mode: { togetherBasic: { isShow: 0 } },
  }
  // Only the field configuration gets contents. Other requests succeed without data.
  connectEndpoints(async ({ url }) => ({
    code: 200,
    data: url.includes('module_field_config') ? { fieldsObj } : undefined,
  }))
  // Shared by the occupant and by Ben, so Amy is expected as the contact of both.
  const emergencyList = [{ type: '1', name: 'Amy', phone: '13900000001' }]
  const identity = { name: 'Ann', phone: '13900000000', idType: CertificateKind.passport, idNo: 'E12345678' }
  const stay = {
    beginTime: 0,
    perfectInfo: { ...identity, emergencyList },
    annexList: [],
    togetherPersonList: [{ name: 'Ben', emergencyList, fileList: [{ id: 'card' }] }],
  } as unknown as CheckInRecord
  const draft = effectScope().run(() => useContractForm(formVariants.afterStay))!
  await beginAfterStay(draft, stay)
  const certificate = { certificateType: CertificateKind.passport, certificateNo: 'E12345678' }
  expect(draft.form.signer).toMatchObject({ ...certificate, emergencyName: 'Amy' })
  // Goes on to the payload, since a co-resident could be kept in the form and still be left out of
  // what is sent.
  const sent = await draft.finish(() => true)
  expect(sent?.contractSignerForm.togetherList).toMatchObject([
    { name: 'Ben', emergencyName: 'Amy', fileIds: ['card'] },
  ])
})

// Three last days are told apart by their number: the old contract ends in 200 days, the refused
// one in 400 and the other house's owner's in 300. The refused contract's 400 has to stand until
// `other` is chosen, which brings it down to 300.
it('keeps another last day than the old contract’s where staff may choose one, as long as the new house allows', async () => {
  const day = (days: number) => addDays(getNowDay(), days)
  const time = (days: number) => parseDate(day(days))!.getTime()
  const houseOf = (houseId: string) => ({ houseId, housePid: houseId, fullAddress: houseId }) as ContractHouse
  const contractOf = (houseId: string, lastDay: number) => ({
    renterContractViewDTO: { modelType: 1, beginTime: time(-100), endTime: time(lastDay), price: 100, periodMonth: 1 },
    contractSigner: { customerType: 1 },
    renterContractViewDTOList: [houseOf(houseId)],
  })
  // Each key is a part of a URL. A request that matches none is answered without data.
  const answers = {
    get_biz_decision: { onOff: 1, value: '{"contractEndDateModificationAllowed":1}' },
    get_owner_base_simple: { isLateEnd: 1, endTime: time(300) },
    audit_view: contractOf('new', 400),
  }
  connectEndpoints(async ({ url, path = url }) => {
    const [, data] = Object.entries(answers).find(([part]) => url.includes(part)) ?? []
    return { code: 200, data: wireReader.readReply(path, structuredClone(data)) }
  })
  const old = wireReader.readReply('/app2b/renter_contract/view', contractOf('old', 200)) as ContractView
  const draft = effectScope().run(() => useContractForm(formVariants.roomChangeAgain))!
  const reason = { contractId: 'old', changeReasonId: '', changeReasonType: 1 } as const
  // Of `refused`, the opening reads just `newContractId` and `delivery`, so the rest can be left
  // out.
  await beginRoomChange(draft, old, { ...reason, refused: { newContractId: 'new' } as never })
  // Without this wait the check could pass before a late answer had its chance to change the day.
  await draft.latest.settled()
  expect(draft.form.endTime).toBe(day(400))
  await draft.takeHouses([houseOf('other')])
  await expect.poll(() => draft.form.endTime).toBe(day(300))
})

it('ends with the new owner’s contract where only the department before keeps the last day', async () => {
  const time = (days: number) => parseDate(addDays(getNowDay(), days))!.getTime()
  const term = { beginTime: time(-100), endTime: time(400), price: 100, periodMonth: 1, deptId: 'before' }
  const view = { renterContractViewDTO: { ...term, modelType: 1 }, contractSigner: { customerType: 1 } }
  connectEndpoints(async ({ url, path = url, data }) => {
    const isBefore = (data as { deptId?: string } | undefined)?.deptId === 'before'
    const isRule = url.includes('get_biz_decision')
    // The new department's rule comes 30 ms late, so the owner's last day can be known before it.
    // The form must still end at 300 and not stay at the 400 that the department before would
    // keep.
    if (isRule && !isBefore) await new Promise(resolve => setTimeout(resolve, 30))
    const limit = url.includes('get_owner_base_simple') ? { isLateEnd: 1, endTime: time(300) } : undefined
    return { code: 200, data: wireReader.readReply(path, isRule ? { onOff: Number(isBefore) } : limit) }
  })
  const old = wireReader.readReply('/app2b/renter_contract/view', view) as ContractView
  const draft = effectScope().run(() => useContractForm(formVariants.roomChange))!
  // No target is given, so the form opens without loading a house, and the test chooses one
  // itself.
  await beginRoomChange(draft, old, { contractId: 'old', changeReasonId: '', changeReasonType: 1 })
  await draft.takeHouses([{ houseId: 'new', housePid: 'new', fullAddress: 'new', deptId: 'after' }])
  await expect.poll(() => draft.form.endTime).toBe(addDays(getNowDay(), 300))
})

it('keeps what is known of a tenant who has reserved the new house', async () => {
  const tenant = { customerType: 1, name: '沈佳宜', phone: '13612345678', certificateNo: 'E1', certificateType: 2 }
  const contactAndFiles = { emergencyName: '沈父', fileDTOList: [{ id: 'card', bizType: 2, subBizType: 1 }] }
  const view = {
    renterContractViewDTO: { modelType: 1, beginTime: 0, price: 100, periodMonth: 1 },
    contractSigner: { ...tenant, ...contactAndFiles },
  }
  connectEndpoints(async () => ({ code: 200 }))
  const old = wireReader.readReply('/app2b/renter_contract/view', view) as ContractView
  const draft = effectScope().run(() => useContractForm(formVariants.roomChange))!
  await beginRoomChange(draft, old, { contractId: 'old', changeReasonId: '', changeReasonType: 1 })
  const { signer } = draft.form
  // Read before the reservation is taken, so that the comparison is with what the old contract
  // brought.
  const photos = { front: signer.photos.front }
  const reservation = { id: 'R', name: tenant.name, phone: tenant.phone }
  await draft.takeReservation({ ...reservation, subsidyPrice: 500 } as never)
  const known = { certificateNo: 'E1', certificateType: 2, emergencyName: '沈父', photos }
  expect(signer).toMatchObject({ ...known, subsidyPrice: 500 })
  // The phone stays the same: another name alone makes it another person, whose certificate and
  // contact aren't known.
  signer.name = '林小满'
  await draft.takeReservation({ ...reservation, name: signer.name } as never)
  expect(signer).toMatchObject({ certificateNo: '', emergencyName: undefined, subsidyPrice: undefined })
})
