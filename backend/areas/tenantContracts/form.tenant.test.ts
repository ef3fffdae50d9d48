import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import type { ContractPayload } from '@/areas/tenantContracts/api/drafting'
import { getTenantContractView } from '@/areas/tenantContracts/api/record'
import { ContractMedium, ContractModel } from '@/areas/tenantContracts/codes'
import { useContractForm, type ContractDraft } from '@/areas/tenantContracts/flows/form/useContractForm'
import { fromView, toSignerEdit } from '@/areas/tenantContracts/rules/convert'
import type { SignedReservation } from '@/areas/tenantContracts/rules/entry'
import { formVariants } from '@/areas/tenantContracts/rules/variant'
import type { Member } from '@/areas/people/api/customers'
import { CertificateKind, CustomerType, Sex } from '@/areas/people/codes'
import { principalColumns, tenantColumns } from '@/areas/tenantContracts/components/form/signerColumns'
import { moduleMarkOf } from '@/areas/tenantContracts/rules/fields'
import { problemOf } from '@/components/configured/columns'
import type { IdentityCard } from '@/components/media/recognise'
import { notice } from '@/components/overlay/dialogs'
import { filledOf, pick } from '@/core/copy'
import type { FileRecord } from '@/core/api/files'
import { session } from '@/core/session'
import { configure } from '../../core/companySettings'
import { everyOrder } from '../../testForms'
import { changes, known, other, sayOther } from '../../testPeople'
import { type Act, startSigning, choices } from '../../testSigning'

vi.mock('@/core/session', async original => ({ ...(await original<object>()), hasMark: () => true }))
vi.mock('@/components/overlay/dialogs', () => ({ confirm: async () => true, notice: vi.fn(async () => {}) }))
vi.mock('@/areas/reservations/flows/pickReservation', () => ({ pickReservation: vi.fn(async () => undefined) }))

it('tells what a tenant would pay without their subsidy, also where no rent was agreed in the reservation', async () => {
  const { fill, vacant } = await startSigning()
  const reservation = { id: 'b1', name: '林小满', phone: '13612345678', houseId: vacant.id, subsidyPrice: 30_000 }
  const { price, contractSignerForm } = await fill('new', [], { reservation: reservation as SignedReservation })
  expect(contractSignerForm.payablePrice).toBe(price + 30_000)
})

it('keeps each kind of customer with what is known of them, over a slip to the other one', async () => {
  const { fill, view } = await startSigning()
  const { phone } = view.contractSigner
  const person: Act[] = [
    ({ tenant }) => tenant.takeOver({ phone, nationality: '回族' }),
    ({ form }) => void (form.signer.paymentNo = '6222021202007741265'),
  ]
  const enterprise: Act[] = [
    ({ form, tenant }) => {
      form.signer.certificateNo = '11010119900307803X'
      tenant.verifyCertificate()
      tenant.switchType(CustomerType.enterprise)
    },
    ({ form, tenant }) => {
      form.signer.managerPhone = '13612345678'
      tenant.lookUpPhone()
    },
  ]
  const { nationality, birthday } = (await fill('new', [...person, ...enterprise])).contractSignerForm
  expect([nationality, birthday]).toEqual([undefined, undefined])
  const back = await fill('new', [...person, ...enterprise, ({ tenant }) => tenant.switchType(CustomerType.person)])
  expect(back.contractSignerForm).toMatchObject({ phone, nationality: '回族', paymentNo: '6222021202007741265' })
})

it('keeps a tenant’s own account while their phone number is corrected, and invoices follow it', async () => {
  const { store, fill, view } = await startSigning()
  const { phone } = view.contractSigner
  const customer = store.customers.all().find(one => one.phone === phone)!
  customer.profile = { ...customer.profile, paymentType: 1, paymentNo: '6228480402564890018' }
  const call =
    (phone: string): Act =>
    ({ form, tenant }) => {
      form.signer.phone = phone
      tenant.lookUpPhone()
    }
  const type: Act = ({ form }) => void (form.signer.paymentNo = '6222021202007741265')
  const invoice: Act = ({ form }) =>
    void (form.signer.invoiceInfo = { phone: '057188888888', notifyPhone: '13612345678' })
  const { contractSignerForm, invoiceInfo } = await fill('new', [call('13612345678'), type, invoice, call(phone)])
  expect(contractSignerForm.paymentNo).toBe('6222021202007741265')
  expect(invoiceInfo).toEqual({ phone: '057188888888', notifyPhone: phone })

  const unknown = call('13900000001')
  const onRecord: Act = ({ tenant }) => tenant.takeOver({ name: '林小满', phone, paymentNo: '6222021202007741265' })
  const rename: Act = ({ form }) => void (form.signer.name = '王立新')
  const accountAfter = async (...acts: Act[]) => (await fill('new', acts)).contractSignerForm.paymentNo
  expect([
    await accountAfter(onRecord, unknown),
    await accountAfter(onRecord, rename),
    await accountAfter(onRecord, unknown, rename),
    await accountAfter(call(phone)),
    await accountAfter(call(phone), unknown),
  ]).toEqual(['6222021202007741265', undefined, undefined, '6228480402564890018', undefined])

  const reserve =
    (phone: string): Act =>
    draft =>
      draft.takeReservation({ id: 'b1', name: '林小满', phone } as SignedReservation)
  const callAgent: Act = ({ form, tenant }) => {
    tenant.switchType(CustomerType.enterprise)
    form.signer.managerPhone = phone
    tenant.lookUpPhone()
  }
  expect(await accountAfter(call(phone), reserve(phone)), 'whose phone it is').toBe('6228480402564890018')
  expect(await accountAfter(callAgent, reserve('13900000001')), 'of an agent who doesn’t sign').toBeUndefined()
})

it('leaves what a number told with it, also where nobody can be asked about the next one', async () => {
  const { store, fill, view } = await startSigning()
  const { phone } = view.contractSigner
  const customer = store.customers.all().find(one => one.phone === phone)!
  customer.profile = { ...customer.profile, paymentType: 1, paymentNo: known.paymentNo }
  const call =
    (phone: string): Act =>
    ({ form, tenant }) => {
      form.signer.phone = phone
      tenant.lookUpPhone()
    }
  const certify =
    (certificateNo: string, certificateType: CertificateKind): Act =>
    ({ form, tenant }) => {
      Object.assign(form.signer, { certificateNo, certificateType })
      tenant.verifyCertificate()
    }
  const card = [call(phone), certify(known.certificateNo, CertificateKind.identityCard)]
  const told = async (...acts: Act[]) =>
    pick((await fill('new', acts)).contractSignerForm, ['birthday', 'province', 'paymentNo'])
  expect(await told(...card)).toEqual({ birthday: '1988-01-01', province: '北京市', paymentNo: known.paymentNo })
  const cut: Act = () =>
    void store.faults.add({ path: '/users/tenant_member/get_account_by_phone', times: 9, loseReply: true })
  expect(await told(...card, certify('E12345678', CertificateKind.passport), cut, call('13900000001'))).toEqual({})
})

it('knows of a customer what the identity number in the form tells, and nothing from one that was typed before', async () => {
  const { fill } = await startSigning()
  const type: Act = ({ form, tenant }) => {
    form.signer.certificateNo = '110101199003074477'
    tenant.verifyCertificate()
  }
  const birthdayOf = async (certificateNo?: string) => {
    const choose: Act = ({ tenant }) =>
      tenant.takeOver({ name: '林小满', phone: '13612345678', ...(certificateNo && { certificateNo }) })
    return (await fill('new', [type, choose])).contractSignerForm.birthday
  }
  expect([await birthdayOf(), await birthdayOf('110101198801014472')]).toEqual(['1990-03-07', undefined])
})

it('leaves what was typed for somebody else when a former customer is chosen, also a masked one', async () => {
  const { fill } = await startSigning()
  const type: Act = ({ form }) =>
    Object.assign(form.signer, {
      ...{ name: '林小满', phone: '13612345678', certificateNo: '110101199003074477' },
      ...{ paymentNo: '6222', postalAddress: '文三路1号' },
    })
  const choose =
    (name: string, phone: string): Act =>
    ({ tenant }) =>
      tenant.takeMember({ name, phone, certificateNo: '' } as Member)
  const after = async (...acts: Act[]) => {
    const { phone, certificateNo, paymentNo, postalAddress } = (await fill('new', acts)).contractSignerForm
    return [phone, certificateNo, paymentNo, postalAddress]
  }
  const theirs = ['13612345678', '110101199003074477', '6222', '文三路1号']
  expect(await after(type, choose('林小满', '136****5678')), 'typed before they were chosen').toEqual(theirs)
  expect(await after(type, choose('周立夏', '137****4321'))).toEqual(['', '', undefined, undefined])
  expect(await after(type, choose('周立夏', '13787654321'))).toEqual(['13787654321', '', undefined, undefined])
  expect(await after(choose('林小满', ''), type, choose('周立夏', '')), 'no number told').toEqual([
    '',
    '',
    undefined,
    undefined,
  ])
})

it('knows by their number that a woman has reserved, whatever the reservation says', async () => {
  const { vacant, fill } = await startSigning()
  const number = { certificateType: CertificateKind.identityCard, certificateNo: '330106199005011229' }
  const holder = { name: '柳红红', phone: '13612345678', gender: Sex.male, ...number }
  const reservation = { id: 'b1', houseId: vacant.id, ...holder }
  const { contractSignerForm } = await fill('new', [], { reservation: reservation as SignedReservation })
  expect(contractSignerForm).toMatchObject({ gender: Sex.female, ...number })
})

it('keeps what was typed of whoever signs when they have reserved, by a masked or by another phone', async () => {
  const { fill, vacant } = await startSigning()
  const typed = { name: '林小满', phone: '13612345678', certificateNo: '110101199003074477', paymentNo: '6222' }
  const after = async (reserved: Partial<SignedReservation>) => {
    const reservation = { id: 'b1', name: typed.name, houseId: vacant.id, ...reserved } as SignedReservation
    const acts: Act[] = [({ form }) => Object.assign(form.signer, typed), draft => draft.takeReservation(reservation)]
    return (await fill('new', acts)).contractSignerForm
  }
  const masked = { phone: '136****5678', certificateNo: '110101********4477', certificateType: 1 } as const
  expect(await after(masked)).toMatchObject(typed)
  expect((await after({ phone: '13687654321' })).paymentNo).toBe(typed.paymentNo)
})

it('signs for whoever reserved last, also after a slip to an enterprise', async () => {
  const { fill, vacant } = await startSigning()
  const book = (id: string, name: string, phone: string, files: string[]) =>
    ({
      ...{ id, name, phone, houseId: vacant.id },
      picList: files.map(file => ({ id: file, url: file, bizType: 12, subBizType: 3 })),
    }) as unknown as SignedReservation
  const subsidised = { ...book('b1', '林小满', '13612345678', ['card1']), subsidyPrice: 30_000 }
  const [first, last] = [subsidised, book('b2', '周立夏', '13687654321', [])]
  const {
    contractSignerForm: signer,
    invoiceInfo,
    bookIdList,
  } = await fill('new', [
    draft => draft.takeReservation(first),
    ({ form }) => (form.signer.invoiceInfo = { name: first.name }),
    ({ tenant }) => tenant.switchType(CustomerType.enterprise),
    draft => draft.takeReservation(last),
    ({ tenant }) => tenant.switchType(CustomerType.person),
  ])
  expect(signer).toMatchObject({ name: '周立夏', phone: '13687654321', fileIds: [] })
  expect([
    signer.subsidyPrice,
    (await fill('new', [draft => draft.takeReservation(first), draft => draft.takeReservation(last)]))
      .contractSignerForm.subsidyPrice,
  ]).toEqual([undefined, undefined])
  expect(invoiceInfo).toEqual({})
  expect(bookIdList).toEqual(['b2'])

  const another = await fill('new', [
    draft => draft.takeReservation(first),
    ({ form }) => Object.assign(form.signer, { name: '沈佳宜', phone: '13600001111' }),
    ({ tenant }) => tenant.switchType(CustomerType.enterprise),
    ({ tenant }) => tenant.switchType(CustomerType.person),
  ])
  expect(another.contractSignerForm.name, 'typed over the holder').toBe('沈佳宜')

  const company = await fill('new', [
    draft => draft.takeReservation(first),
    ({ tenant }) => tenant.switchType(CustomerType.enterprise),
  ])
  expect(company.contractSignerForm.managerName, 'for an enterprise').toBe(first.name)

  const back = await fill('new', [
    ({ tenant }) => tenant.switchType(CustomerType.enterprise),
    draft => draft.takeReservation(first),
    draft => draft.switchModel(ContractModel.framework),
    ({ tenant }) => tenant.switchType(CustomerType.person),
    draft => draft.switchModel(ContractModel.oneHouse),
    ({ tenant }) => tenant.switchType(CustomerType.person),
  ])
  expect(back.contractSignerForm.name, 'after a slip to a framework contract').toBe(first.name)
})

it('leaves the photos that staff have taken to the tenant who is chosen first, however often', async () => {
  const { fill, vacant } = await startSigning()
  const fileOf = (id: string, subBizType: number, bizType = 2) => ({ id, bizType, subBizType }) as FileRecord
  const photograph: Act = ({ form }) => (form.signer.photos = { front: [fileOf('own', 1)] })
  const customer = (name: string, phone: string) =>
    ({ id: name, name, phone, fileList: [fileOf(`${name}'s`, 2)] }) as Member
  const [first, second] = [customer('林小满', '13612345678'), customer('周立夏', '13687654321')]
  const choose =
    (member: Member): Act =>
    ({ tenant }) =>
      tenant.takeMember(member)
  const reserve =
    ({ name, phone }: Member): Act =>
    draft =>
      draft.takeReservation({ id: name, name, phone, houseId: vacant.id } as SignedReservation)
  const photosAfter = async (...acts: Act[]) => (await fill('new', [photograph, ...acts])).contractSignerForm.fileIds
  expect(await photosAfter(choose(first), choose(first))).toEqual(['own', "林小满's"])
  expect(await photosAfter(choose(first), choose(second))).toEqual(["周立夏's"])
  expect(await photosAfter(choose(first), reserve(first))).toEqual(['own', "林小满's"])
  expect(await photosAfter(reserve(first), reserve(second), reserve(first))).toEqual(['own'])
})

it('leaves the details and papers of a former customer with them when somebody else is typed over them', async () => {
  const { fill } = await startSigning()
  const former = {
    ...{ id: 'm1', name: '林小满', phone: '13612345678', certificateNo: '110101198801014472' },
    ...{
      emergencyName: '林建国',
      postalAddress: '文三路1号',
      nationality: '回族',
      payeePaymentNo: '6222021202007741265',
      customerLable: '优质客户',
    },
    fileList: [{ id: 'card', bizType: 2, subBizType: 1 }],
  } as Member
  const choose: Act = ({ tenant }) => tenant.takeMember(former)
  const name: Act = ({ form }) => void (form.signer.name = '周立夏')
  const phone: Act = ({ form, tenant }) => {
    form.signer.phone = '13687654321'
    tenant.lookUpPhone()
  }
  const certificate: Act = ({ form, tenant }) => {
    form.signer.certificateNo = '110101199003074477'
    tenant.verifyCertificate()
  }
  const detailsAfter = async (...acts: Act[]) => {
    const { contractSignerForm: signer } = await fill('new', [choose, ...acts])
    return pick(signer, [
      ...(['emergencyName', 'postalAddress', 'nationality', 'paymentNo', 'fileIds', 'birthday'] as const),
      'customerLableList',
    ])
  }
  const { emergencyName, postalAddress, nationality } = former
  const theirs = { emergencyName, postalAddress, nationality, fileIds: ['card'] }
  expect(await detailsAfter(phone)).toMatchObject(theirs)
  for (const acts of everyOrder([phone, certificate]))
    expect(filledOf(await detailsAfter(name, ...acts))).toEqual({ birthday: '1990-03-07' })
  const scanSpouse: Act = ({ tenant }) =>
    tenant.takeCard({ name: '周立夏', code: '110101199003074477', addr: postalAddress } as never)
  for (const acts of everyOrder([scanSpouse, phone]))
    expect(await detailsAfter(...acts)).toMatchObject({ postalAddress, emergencyName: undefined })
})

it('sends nothing that was known of somebody with whoever was typed over them, wherever that came from', async () => {
  const { store, fill, contract, view } = await startSigning()
  const { name, phone, certificateNo, paymentNo, address } = known
  const person = { name, phone, certificateNo, certificateType: 1 as const }
  Object.assign(store.customers.get(contract.customerId)!, person, { profile: { paymentType: 1, paymentNo } })
  Object.assign(contract.signer, { paymentType: 1, paymentNo, domicileAddress: address })
  const member = { ...person, id: 'm1', payeePaymentNo: paymentNo, domicileAddress: address } as Member
  const reservation = { ...person, id: 'b1', domicileAddress: address } as SignedReservation
  const enter =
    (typed: object): Act =>
    ({ form }) =>
      void Object.assign(form.signer, typed)
  const again = { id: contract.id, contractResetStatus: 'contractResetStatus' } as const
  const correct = async (typed: Act) => {
    const draft = effectScope().run(() => useContractForm(formVariants.correction))!
    const stored = (await getTenantContractView({ id: contract.id })).data!
    await draft.begin(fromView(stored), stored)
    await typed(draft)
    sayOther(draft.form.signer)
    return toSignerEdit(draft.form.signer, stored.contractSigner)
  }
  const signerOf = async (sent: Promise<ContractPayload>) => (await sent).contractSignerForm
  const sources: Record<string, (typed: Act) => Promise<{ domicileAddress?: unknown; paymentNo?: unknown }>> = {
    'the books': typed => signerOf(fill('new', [({ tenant }) => tenant.takeMember(member), typed])),
    'a reservation': typed => signerOf(fill('new', [typed], { query: {}, reservation })),
    'the contract before': typed => signerOf(fill('renewal', [typed])),
    'a refused contract': typed => signerOf(fill('renewal', [typed], { query: { ...again, renew: 'renew' } as never })),
    'the running contract': correct,
  }
  expect(view.contractSigner.id).toBeTruthy()
  for (const [source, send] of Object.entries(sources))
    for (const { typed, isSame, sent } of changes) {
      const signer = await send(enter(typed))
      const what = `${source}, with another ${Object.keys(typed).join()}`
      expect(signer, what).toMatchObject(sent)
      expect(signer.domicileAddress ?? undefined, what).toBe(isSame ? address : undefined)
      // Whoever reserved gave none: what is known under their phone goes with that.
      if (source !== 'a reservation') expect(signer.paymentNo ?? undefined, what).toBe(isSame ? paymentNo : undefined)
    }
})

it('sends no invoice to somebody else than the tenant for whom it was filled in', async () => {
  const { fill, contract } = await startSigning()
  const invoiceInfo = { name: known.name, notifyEmail: 'shen@example.com' }
  const tenant = pick(known, ['name', 'phone', 'certificateNo'])
  const type =
    (typed: object): Act =>
    ({ form }) =>
      void Object.assign(form.signer, typed)
  const invoicesAfter = async (...acts: Act[]) =>
    (await fill('new', [type(tenant), type({ invoiceInfo }), type(other), ...acts])).invoiceInfo
  expect([await invoicesAfter(), await invoicesAfter(type(tenant))]).toEqual([{}, invoiceInfo])
  Object.assign(contract.details, { invoiceInfo })
  expect((await fill('renewal', [])).invoiceInfo).toEqual(invoiceInfo)
  expect((await fill('renewal', [type(other)])).invoiceInfo).toEqual({})
  const { name, phone } = (await fill('renewal', [])).contractSignerForm
  Object.assign(contract.details, { invoiceInfo: { ...invoiceInfo, notifyPhone: phone } })
  const call =
    (phone: string): Act =>
    ({ form, tenant }) => {
      form.signer.phone = phone
      tenant.lookUpPhone()
    }
  const slip = [call(other.phone), type({ name: other.name, paymentNo: '6333' })]
  const back = await fill('renewal', [...slip, type({ name }), call(phone)])
  expect([back.invoiceInfo.notifyPhone, back.contractSignerForm.paymentNo]).not.toContain('6333')
  expect(back.invoiceInfo.notifyPhone).toBe(phone)
  expect((await fill('renewal', slip)).invoiceInfo).toEqual({})
})

it('leaves an enterprise its own account, though whoever signs for it has a private one, and tells whose nobody knows', async () => {
  const { store, fill, view } = await startSigning()
  const { phone } = view.contractSigner
  const agent = store.customers.all().find(one => one.phone === phone)!
  agent.profile = { ...agent.profile, paymentType: 1, paymentNo: '6228480402564890018' }
  const company = { name: '云帆科技', certificateNo: '91330106MA2H3KXQ0X', paymentType: 1, paymentNo: '6222' }
  const isCompany: Act = ({ tenant }) => tenant.switchType(CustomerType.enterprise)
  const choose: Act = ({ tenant }) => tenant.takeCompany({ ...company, fileList: [], manageInfo: {} } as never)
  const sign: Act = ({ form, tenant }) => {
    Object.assign(form.signer, { managerName: agent.name, managerPhone: phone })
    tenant.lookUpPhone()
  }
  const accountAfter = async (...acts: Act[]) => (await fill('new', acts)).contractSignerForm.paymentNo
  expect(await accountAfter(isCompany, sign)).toBeUndefined()
  expect(await accountAfter(isCompany, choose, sign)).toBe(company.paymentNo)

  const told: unknown[] = []
  const look: Act = ({ tenant }) => void told.push(tenant.accountOfPhone)
  const call: Act = ({ form, tenant }) => {
    form.signer.phone = phone
    tenant.lookUpPhone()
  }
  const type: Act = ({ form }) => void (form.signer.paymentNo = '6222')
  await fill('new', [isCompany, sign, look])
  await fill('new', [call, look, type, look])
  expect(told).toEqual([undefined, agent.profile.paymentNo, undefined])
})

it('pays nothing back to one enterprise of an agent for another', async () => {
  const { fill } = await startSigning()
  const company = {
    name: '云帆科技',
    certificateNo: '91330106MA2H3KXQ0X',
    paymentType: 3,
    paymentNo: '6222021202007741265',
    legalPersonName: '韩雪',
  }
  const agent = { managerName: '李雷', managerPhone: '13612345678' }
  const choose: Act = ({ tenant }) => {
    tenant.switchType(CustomerType.enterprise)
    tenant.takeCompany({ ...company, fileList: [], manageInfo: { ...agent, fileList: [] } } as never)
  }
  const type =
    (field: 'name' | 'certificateNo', text: string): Act =>
    draft => {
      draft.form.signer[field] = text
    }
  const accountAfter = async (...acts: Act[]) => (await fill('new', [choose, ...acts])).contractSignerForm.paymentNo
  const [name, licence] = [type('name', '云帆网络'), type('certificateNo', '91330106MA2H9WPT4L')]
  expect(await accountAfter(type('name', '云帆科技有限公司'))).toBe(company.paymentNo)
  const scan: Act = ({ tenant }) =>
    tenant.takeLicence({ enterpriseName: '云帆网络', legalPerson: '韩梅梅', regNum: '91330106MA2H9WPT4L' } as never)
  const replace: Act = ({ form, tenant }) => {
    form.signer.managerPhone = '13687654321'
    tenant.lookUpPhone()
  }
  for (const acts of [[], [replace]])
    expect((await fill('new', [choose, name, licence, ...acts])).contractSignerForm.legalPersonName).toBeUndefined()
  const scanSister: Act = ({ tenant }) =>
    tenant.takeLicence({ enterpriseName: '云帆网络', legalPerson: '韩雪', regNum: '91330106MA2H9WPT4L' } as never)
  for (const acts of everyOrder([scanSister, replace]))
    expect((await fill('new', [choose, ...acts])).contractSignerForm.legalPersonName).toBe('韩雪')
  for (const acts of [[name, licence], [licence, name], [scan]]) expect(await accountAfter(...acts)).toBeUndefined()
})

it('renews with another tenant without the education of the one before', async () => {
  const { contract, fill } = await startSigning()
  contract.signer.talentEducationId = 'doctor'
  const educationAfter = async (...acts: Act[]) => (await fill('renewal', acts)).contractSignerForm.talentEducationId
  expect(await educationAfter()).toBe('doctor')
  const choose: Act = ({ tenant }) => tenant.takeMember({ name: '周立夏', phone: '13687654321' } as Member)
  expect(await educationAfter(choose)).toBeUndefined()
})

it('leaves an agent’s papers with them when another one signs for the enterprise', async () => {
  const { fill } = await startSigning()
  const choose: Act = ({ tenant }) => {
    tenant.switchType(CustomerType.enterprise)
    const agent = {
      managerName: '李雷',
      managerPhone: '13612345678',
      fileList: [{ id: 'card', bizType: 2, subBizType: 1 }],
    }
    tenant.takeCompany({
      name: '云帆科技',
      certificateNo: '91330106MA2H3KXQ0X',
      fileList: [],
      manageInfo: agent,
    } as never)
  }
  const type =
    (field: 'managerName' | 'managerPhone', text: string): Act =>
    draft => {
      draft.form.signer[field] = text
      principalColumns(draft)
        .find(({ prop }) => prop === field)!
        .blur?.(draft.form.signer)
    }
  const papersAfter = async (...acts: Act[]) => (await fill('new', [choose, ...acts])).contractSignerForm.fileIds
  const [name, phone] = [type('managerName', '韩梅梅'), type('managerPhone', '13687654321')]
  expect(await papersAfter(phone)).toEqual(['card'])
  for (const acts of everyOrder([name, phone])) expect(await papersAfter(...acts)).toEqual([])

  const scan: Act = ({ tenant }) => {
    tenant.switchType(CustomerType.enterprise)
    tenant.takeCard({ name: '韩梅梅', sex: 2, code: '110101198801014472', addr: '' } as never)
  }
  const { principalIdNo, principalGender } = (await fill('new', [scan, choose])).contractSignerForm
  expect([principalIdNo, principalGender], 'of an agent before').toEqual(['', 1])
})

it('warns once of every tenant whom the risk rules object to, also for the same reason', async () => {
  const { store, fill } = await startSigning()
  const reply = { code: '200', data: { gender: '女', sign: 0 } }
  store.faults.add({ path: '/app2b/contract_pub/risk_control_remind_intercept', times: 9, reply })
  const choose =
    (name: string): Act =>
    ({ tenant }) =>
      tenant.takeOver({ name, phone: '13612345678' })
  vi.mocked(notice).mockClear()
  await fill('new', [choose('林小满'), ({ tenant }) => tenant.screen(), choose('周立夏')])
  expect(notice).toHaveBeenCalledTimes(2)
})

it('lets whoever reserved sign for the enterprise that was chosen before or after, which stays the tenant', async () => {
  const { fill, vacant } = await startSigning()
  const company = { id: 'c1', name: '星河科技', certificateNo: '91330100MA2AAAAA1X', paymentNo: '6222021202007741265' }
  const reservation = { id: 'b1', name: '林小满', phone: '13612345678', houseId: vacant.id } as SignedReservation
  const toEnterprise: Act = ({ tenant }) => tenant.switchType(CustomerType.enterprise)
  const choose: Act = ({ tenant }) => tenant.takeCompany(company)
  const reserve: Act = draft => draft.takeReservation(reservation)
  const { id: _id, ...known } = company
  for (const acts of [
    [choose, reserve],
    [reserve, choose],
  ])
    expect((await fill('new', [toEnterprise, ...acts])).contractSignerForm).toMatchObject({
      ...known,
      ...{ managerName: reservation.name, managerPhone: reservation.phone },
    })
})

it('tells of a blacklisted tenant, though the first reply was lost', async () => {
  const { store, fill } = await startSigning()
  const { phone } = store.customers.all().find(({ isBlacklisted }) => isBlacklisted)!
  const meet: Act = async ({ form, tenant, latest }) => {
    form.signer.phone = phone
    tenant.lookUpPhone()
    await latest.settled()
    expect(tenant.isBlacklisted).toBe(false)
    dispatchEvent(new Event('pointerdown'))
    await expect.poll(() => tenant.isBlacklisted).toBe(true)
  }
  store.faults.add({ path: '/users/tenant_member/check_black_member', times: 1, status: 502 })
  await fill('new', [choices.term, choices.tenant, meet, () => session.end()])
  await fill('new', [({ tenant }) => expect(tenant.isBlacklisted, 'after a lost session').toBe(true)])
})

it('takes the kinds that another department presets, but for what was chosen', async () => {
  const { store, fill } = await startSigning()
  const prescribe = (unEditable: number) => {
    const certificateType = { default: CertificateKind.passport, unEditable }
    const fields = { [moduleMarkOf(ContractModel.oneHouse)]: { customerInfo: { personal: { certificateType } } } }
    configure(store, { departments: { d112: { fields } } })
  }
  prescribe(0)
  const move: Act = draft => draft.takeDepartment('d112', '')
  const choose: Act = ({ form }) => void (form.signer.certificateType = CertificateKind.other)
  const kindAfter = async (...acts: Act[]) =>
    (await fill('new', [choices.term, choices.tenant, ...acts])).contractSignerForm.certificateType
  expect([await kindAfter(move), await kindAfter(choose, move)]).toEqual([
    CertificateKind.passport,
    CertificateKind.other,
  ])

  const numberColumn = (draft: ContractDraft) => tenantColumns(draft, {}).find(({ prop }) => prop === 'certificateNo')!
  const type: Act = draft => {
    draft.form.signer.certificateNo = '110101199003074477'
    numberColumn(draft).cb!(draft.form.signer)
  }
  const problems: string[] = []
  const check: Act = draft => void problems.push(problemOf(numberColumn(draft), draft.form.signer))
  expect(await kindAfter(type, move, check), 'a typed number').toBe(CertificateKind.identityCard)
  prescribe(1)
  await kindAfter(type, move, check, type, check)
  expect(problems).toEqual(['', '类型已变更，请重新填写号码', ''])
})

it('has a number verified anew once it is said to be an identity card’s', async () => {
  const { fill } = await startSigning()
  const { contractSignerForm } = await fill('roomChange', [
    draft => {
      const { signer } = draft.form
      Object.assign(signer, { certificateType: CertificateKind.passport, certificateNo: '110101199003074477' })
      Object.assign(signer, { gender: Sex.female, certificateType: CertificateKind.identityCard })
      tenantColumns(draft, {}).find(({ prop }) => prop === 'certificateType')!.cb!(signer)
    },
  ])
  expect(contractSignerForm.gender).toBe(Sex.male)
})

it("keeps what the books leave out of a contract's tenant, and nothing of an entry that was chosen by mistake", async () => {
  const { view } = await startSigning()
  const draft = effectScope().run(() => useContractForm(formVariants.correction))!
  await draft.begin(fromView(view), view)
  const { certificateNo, phone } = draft.form.signer
  draft.tenant.takeOver({ name: '沈佳宜', certificateNo: '330106199001011234' })
  expect(draft.form.signer).toMatchObject({ name: '沈佳宜', certificateNo: '330106199001011234', phone })
  draft.tenant.takeOver({ name: '沈嘉怡', certificateNo: '' })
  expect(draft.form.signer).toMatchObject({ name: '沈嘉怡', certificateNo, phone })
})

it('reads no identity card into the passport that an electronic contract was signed under', async () => {
  const { view } = await startSigning()
  view.renterContractViewDTO.contractMedium = ContractMedium.electronic
  const passport = { certificateType: CertificateKind.passport, certificateNo: 'E12345678' }
  Object.assign(view.contractSigner, passport)
  const draft = effectScope().run(() => useContractForm(formVariants.correction))!
  await draft.begin(fromView(view), view)
  draft.tenant.takeCard({ name: '沈佳宜', sex: Sex.female, code: '330106199001011234', addr: '' } as IdentityCard)
  expect(draft.form.signer).toMatchObject(passport)
})
