import { computed, reactive, ref, shallowRef } from 'vue'
import { goesOnDespite } from '@/areas/checkIns/flows/stays'
import {
  checkBlackMember,
  getMemberAccountByPhone,
  listCustomerLableByPhone,
  type EnterpriseMember,
  type Member,
  type MemberAccount,
} from '@/areas/people/api/customers'
import { CertificateKind, CustomerType } from '@/areas/people/codes'
import { verifyIdCard } from '@/areas/people/flows/identity'
import { askRisk, isIntercepted, showRisk } from '@/areas/people/flows/risk'
import { isOtherAgent } from '@/areas/people/rules/agents'
import { accountFields } from '@/areas/people/rules/details'
import { isSamePerson } from '@/areas/people/rules/identity'
import { photoSchemes, photosFromFiles, withoutFormerPapers, type IdentityPhotos } from '@/areas/people/rules/photos'
import { bookingRule } from '@/areas/reservations/rules/decisions'
import { useDecision } from '@/components/configured/useDecision'
import { askUntilCome } from '@/components/form/askUntilCome'
import type { BusinessLicence, IdentityCard } from '@/components/media/recognise'
import { copyOf, filledOf, pick, update } from '@/core/copy'
import { toast } from '@/core/feedback'
import { isRequired } from '@/core/fieldConfig'
import { isOk, type CallOptions } from '@/core/request'
import { fitsMasked, withoutMasked } from '@/core/text'
import { listSigningPeriods } from '../../api/drafting'
import { ContractMedium } from '../../codes'
import type { SignerForm } from '../../rules/convert'
import { renewalMayChangeTenant } from '../../rules/decisions'
import { reservedBy, type SignedReservation } from '../../rules/entry'
import { signerChoices } from '../../rules/defaults'
import {
  accountPatch,
  companyPatch,
  takesPhone,
  memberPatch,
  nothingKnown,
  personalFields,
  riskQueryOf,
  switchCustomerType,
  withoutFormer,
  withoutOthers,
} from '../../rules/people'
import { contactPhone, emptySigner, identityOf } from '../../rules/record'
import type { FormState } from './state'

export const TENANT_LOCKED = '已设置决策权限，暂时无法修改承租人信息'

const agentFields = ['managerName', 'managerPhone', 'principalGender', 'principalIdType', 'principalIdNo'] as const

const idsIn = (photos: IdentityPhotos = {}) => Object.values(photos).flatMap(files => files.map(({ id }) => id))

/** Who the tenant is: what is known of them already, and what speaks against them. */
export function useTenant(state: FormState) {
  const { form, fields, latest } = state
  const take = (patch: object | undefined) => void update(form.signerChoices, patch)
  const mayChange = useDecision(renewalMayChangeTenant, () => (state.mode === 'renewal' ? state.deptId() : undefined))
  const isLocked = computed(() => Boolean(state.keepsTenant) || !mayChange.value)
  const isReserved = computed(() => Boolean(form.reservation))
  const booking = useDecision(bookingRule, () => (form.reservation ? state.deptId() : undefined))
  /** Where only whoever reserved may sign, they do so under the name and the certificate that they gave then. */
  const keepsName = computed(() => isReserved.value && booking.value.isHolderOnly)
  const keepsCertificate = computed(() => {
    const { certificateNo = '' } = form.reservation ?? {}
    // One that came masked can't be verified, and has to be typed.
    return keepsName.value && certificateNo !== '' && !certificateNo.includes('*')
  })
  const isEnterprise = computed(() => form.signer.customerType === CustomerType.enterprise)
  const isBlacklisted = ref(false)
  const suspect = shallowRef<{ phone: string; idCardNo: string }>()
  const isScreened = askUntilCome(
    options => suspect.value && checkBlackMember(suspect.value, options),
    reply => {
      if (!reply?.data) return
      if (reply.data.isBlack && !isBlacklisted.value) toast('该用户已被加入黑名单')
      isBlacklisted.value = reply.data.isBlack === 1
    },
    { on: [suspect], flush: 'sync' },
  )
  const lookedUp = ref('')
  const isPhoneKnown = askUntilCome(
    options => (isAskedAbout(lookedUp.value) ? askAboutPhone(lookedUp.value, options) : undefined),
    reply => reply?.data && takeKnown(reply.data),
    { on: [lookedUp], flush: 'sync' },
  )
  let warned = ''
  /** Whether to go on with somebody who has a contract or a home already, while that is open. */
  let question: Promise<boolean> | undefined

  /** The certificate of whoever signs in person, and whether the contract needs it. */
  const certificate = computed(() => {
    const { signer, contractMedium, isTmallTrade } = form
    const { customerInfo, principalInfo } = fields.value
    const isAsked = isEnterprise.value
      ? isRequired(principalInfo.certificateType) || isRequired(customerInfo.enterprise.certificateNo)
      : isRequired(customerInfo.personal.certificateType)
    const [kind, number = ''] = isEnterprise.value
      ? [signer.principalIdType, signer.principalIdNo]
      : [signer.certificateType, signer.certificateNo]
    return {
      idCardNo: Number(kind) === CertificateKind.identityCard ? number : '',
      isNeeded: isAsked || contractMedium === ContractMedium.electronic || Boolean(isTmallTrade),
    }
  })

  /** Staff who see numbers masked send back the contract's as it came. It can't be verified. */
  function isKept(idCardNo: string): boolean {
    const { certificateNo, principalIdNo } = state.origin.start.signer
    const isOfContract = state.mode === 'reset' || state.mode === 'resubmission'
    return isOfContract && idCardNo.includes('*') && [certificateNo, principalIdNo].includes(idCardNo)
  }

  const wrongNumber = ref('')
  function verify(idCardNo: string, present?: SignerForm) {
    wrongNumber.value = ''
    return verifyIdCard(idCardNo, present, { onWrong: () => (wrongNumber.value = idCardNo) })
  }

  /** An electronic contract stays with the kind of certificate that it was signed under. */
  const keepsKind = (field: 'certificateType' | 'principalIdType') =>
    !!state.editsSigner && form.contractMedium === ContractMedium.electronic && !!state.origin.start.signer[field]

  const riskQuery = () => riskQueryOf(form.signer, form.deptId)

  // What a contract says of its tenant is corrected whatever speaks against them by now, and takes nothing over from others.

  function checkBlacklist() {
    if (state.editsSigner) return
    // Of an enterprise only the agent's phone is on the list.
    const query = {
      phone: contactPhone(form.signer),
      idCardNo: isEnterprise.value ? '' : certificate.value.idCardNo,
    }
    suspect.value = query.phone || query.idCardNo ? query : undefined
    if (suspect.value) void latest.run('blacklist', isScreened(), () => {})
    else isBlacklisted.value = false
  }

  function screen() {
    checkBlacklist()
    const query = riskQuery()
    if (state.editsSigner || !query.deptId) return
    const whose = [form.signer.name, certificate.value.idCardNo]
    // The same findings about somebody are shown once; the save asks again.
    void latest.run('risk', askRisk(query), findings => {
      const warning = JSON.stringify([whose, findings])
      if (!findings || warning === warned) return
      warned = warning
      void showRisk(findings)
    })
  }

  /** One that somebody has typed stays: it is where the tenant wants their money. */
  function takeAccount(phone: string, account: MemberAccount) {
    const { known, signer } = form
    const { name, paymentNo } = known.record
    // Whoever is on record keeps their own with a new number that nobody knows yet.
    const isOnRecord = signer.name === name && paymentNo !== known.phoneAccount
    const stays = phone === known.accountPhone || signer.paymentNo !== paymentNo || (isOnRecord && !account.paymentNo)
    if (signer.paymentNo && stays) return
    update(known, { accountPhone: phone, phoneAccount: account.paymentNo ?? '' })
    take(account.paymentNo ? account : withoutFormer(form.signerChoices, { paymentNo }))
    update(known.record, account)
  }

  /** Once somebody else signs, nothing on record is theirs: neither account and papers nor an emergency contact. */
  function leaveRecord() {
    const { signer, known } = form
    const { record } = known
    if (isOtherAgent(signer, record)) {
      take({ principalPhotos: ownPhotos('principalPhotos') })
      update(record, { managerName: undefined, principalPhotos: undefined })
    }
    if (
      !record.name ||
      isSamePerson(identityOf({ ...emptySigner(), ...record, customerType: signer.customerType }), identityOf(signer))
    )
      return
    const gone = withoutFormer(form.signerChoices, {
      ...pick(record, personalFields),
      // What the company knows under the phone goes with that.
      ...(record.paymentNo !== known.phoneAccount && { paymentNo: record.paymentNo }),
    })
    take(gone)
    take({ photos: ownPhotos('photos') })
    known.record = pick(record, [...accountFields, ...agentFields, 'principalPhotos'])
    if (Object.keys(gone).length) toast('租客已更换，原租客的账号和联系信息已清空', 3000)
  }

  /**
   * What a certificate says of its holder. A couple may share an address, and enterprises a legal person: that stays when
   * the former one's details go.
   */
  function takeShared(certificateNo: string, details: Partial<SignerForm>) {
    const { record } = form.known
    if (certificateNo !== record.certificateNo)
      for (const field of Object.keys(details) as (keyof SignerForm)[]) delete record[field]
    take(details)
  }

  /** The tags of the phone before go, unless somebody has chosen others. */
  function takeTags(names: string[]) {
    const present = form.signer.customerLableList
    if (present.length && present.join() !== form.known.phoneTags.join()) return
    form.known.phoneTags = names
    take({ customerLableList: [...names] })
  }

  /** Invoices that were to go to the tenant's phone go to it as corrected, and not to a stranger's. */
  function redirectInvoices(former: string, phone: string) {
    const { invoiceInfo } = form
    for (const field of ['phone', 'notifyPhone'] as const)
      if (former && phone && invoiceInfo[field] === former) invoiceInfo[field] = phone
  }

  /** Brings what the company knows under the phone number. */
  function lookUpPhone() {
    const phone = contactPhone(form.signer)
    checkBlacklist()
    leaveRecord()
    if (state.editsSigner || phone === lookedUp.value) return
    redirectInvoices(lookedUp.value || form.known.accountPhone, phone)
    lookedUp.value = phone
    latest.drop('phone')
    if (!isAskedAbout(phone)) return
    takeTags([])
    void latest.run('phone', isPhoneKnown(), () => {})
  }

  function isAskedAbout(phone: string) {
    return takesPhone(phone, form) && !phone.includes('*')
  }

  async function askAboutPhone(phone: string, options: CallOptions) {
    const asksHomes = state.variant.asksOtherHomes && !state.isStored && !isEnterprise.value
    const [account, tags, periods] = await Promise.all([
      getMemberAccountByPhone({ str: phone }, options),
      phone.length === 11 ? listCustomerLableByPhone({ phoneNum: phone }, options) : undefined,
      asksHomes ? listSigningPeriods({ phone }, options) : undefined,
    ])
    return { code: 200, data: { phone, account, tags, periods } }
  }

  function takeKnown({ phone, account, tags, periods }: Awaited<ReturnType<typeof askAboutPhone>>['data']) {
    if (isOk(account)) takeAccount(phone, accountPatch(account.data))
    if (isOk(tags)) takeTags(tags?.data?.map(({ name }) => name) ?? [])
    if (!isOk(periods) || !periods?.data) return
    const { houseCheckInPeriodDTOList: stays, renterContractSignPeriodDTOList: contracts } = periods.data
    if (stays.length || contracts.length)
      question = goesOnDespite(stays, contracts).finally(() => (question = undefined))
  }

  function verifyCertificate() {
    leaveRecord()
    const { idCardNo } = certificate.value
    latest.drop('identity')
    if (!idCardNo || isKept(idCardNo)) return screen()
    void latest.run('identity', verify(idCardNo, form.signer), found => {
      // Somebody else may sign by now.
      if (!found || idCardNo !== certificate.value.idCardNo) return
      const { gender, ...holder } = found
      take({ ...holder, [isEnterprise.value ? 'principalGender' : 'gender']: gender })
      // It goes with whoever has that number.
      if (!state.editsSigner) update(form.known.record, holder)
      screen()
    })
  }

  function switchType(to: CustomerType) {
    const { known, signer } = form
    if (to === signer.customerType) return
    const ofKind = pick(known, ['record', 'accountPhone', 'phoneTags', 'phoneAccount'])
    known.aside[signer.customerType] = { ...ofKind, invoiceInfo: form.invoiceInfo }
    const { invoiceInfo, ...before } = known.aside[to] ?? { ...nothingKnown(), invoiceInfo: {} }
    update(known, before)
    form.invoiceInfo = invoiceInfo
    const { reservation } = form
    if (reservation && to === CustomerType.person && !known.kinds[to]?.phone) {
      known.kinds[to] = reservedBy(reservation, { customerType: to, photos: {} })
      known.record = { ...known.kinds[to] }
      form.invoiceInfo = {}
    }
    take(switchCustomerType(form.signerChoices, known.kinds, to))
    form.isTmallTrade = 0
    lookUpPhone()
  }

  let booked: Partial<SignerForm> = {}
  /**
   * Corrected from the company's books, they are still the same one, and keep what these leave out. What an entry said that
   * was chosen by mistake goes with it.
   */
  function correct(patch: Partial<SignerForm>) {
    const fields = Object.keys(booked) as (keyof SignerForm)[]
    const mistaken = fields.filter(field => form.signer[field] === booked[field])
    booked = filledOf(patch)
    take({ ...pick(form.known.record, mistaken), ...booked })
  }

  /** Another tenant: nothing that was known of the former one stays. `told`: who they are, with numbers as they came. */
  function takeOver(patch: Partial<SignerForm>, told: Partial<SignerForm> = patch) {
    if (state.editsSigner) return correct(patch)
    const formerPhone = contactPhone(form.signer)
    const { idCardNo } = certificate.value
    const record = withoutOwnPhotos(patch)
    const others = withoutOthers(form.signerChoices, told, form.known.record)
    take(withoutFormer(form.signerChoices, form.known.record))
    take(others)
    take({ photos: ownPhotos('photos'), principalPhotos: ownPhotos('principalPhotos') })
    take(patch)
    if (formerPhone && contactPhone(form.signer) !== formerPhone) form.invoiceInfo = {}
    form.known.record = record
    if (patch.paymentNo) update(form.known, { accountPhone: contactPhone(form.signer), phoneAccount: '' })
    lookUpPhone()
    screen()
    // A number that was typed before its holder was chosen is still there, and so is what it tells.
    if (idCardNo && idCardNo === certificate.value.idCardNo) verifyCertificate()
  }

  /** The photos that didn't come with the former tenant's record. */
  const ownPhotos = (field: 'photos' | 'principalPhotos'): IdentityPhotos =>
    withoutFormerPapers(form.signer[field], idsIn(form.known.record[field]))

  /** What is taken over, as the record it comes from has it: without the photos that the form held already. */
  function withoutOwnPhotos(patch: Partial<SignerForm>): Partial<SignerForm> {
    const theirs = (field: 'photos' | 'principalPhotos') =>
      patch[field] && { [field]: withoutFormerPapers(patch[field], idsIn(ownPhotos(field))) }
    return { ...patch, ...theirs('photos'), ...theirs('principalPhotos') }
  }

  /** A reservation knows less than the form of the very person in it, and takes nothing away but the subsidy of before. */
  function addHolder(reservation: SignedReservation) {
    const { record } = form.known
    // Without a number, its kind says nothing.
    const unknown = !reservation.certificateNo && { certificateType: undefined, principalIdType: undefined }
    const told = filledOf({ ...reservedBy(reservation, form.signer), ...unknown })
    const known = withoutOwnPhotos(told)
    take(withoutFormer(form.signerChoices, pick(record, ['subsidyPrice'])))
    take(told)
    update(record, { subsidyPrice: undefined }, known)
    lookUpPhone()
    screen()
  }

  function isInForm({ name, phone }: SignedReservation) {
    const field = isEnterprise.value ? 'managerName' : 'name'
    // Under a name typed over another, the rest may still be somebody else's.
    const names = [form.signer[field] || name, form.known.record[field] || name]
    return phone === contactPhone(form.signer) && names.every(known => known === name)
  }

  return reactive({
    isLocked,
    isReserved,
    keepsName,
    keepsCertificate,
    keepsKind,
    isEnterprise,
    isBlacklisted,
    certificate,
    screen,
    /** The form begins with somebody who is on record: the tenant of a contract, or an occupant. */
    adopt(signer: SignerForm) {
      form.signerChoices = signerChoices(copyOf(signer))
      update(form.known, { record: copyOf(signer), accountPhone: contactPhone(signer) })
    },
    leaveRecord,
    lookUpPhone,
    verifyCertificate,
    /** A needed identity card's number that has proved wrong. */
    isWrong: (number: string) =>
      certificate.value.isNeeded && number === certificate.value.idCardNo && number === wrongNumber.value,
    switchType,
    takeOver,
    takeHolder(reserved: SignedReservation) {
      const { kinds } = form.known
      const { signer } = form
      const [name, number] = isEnterprise.value
        ? [signer.managerName, signer.principalIdNo]
        : [signer.name, signer.certificateNo]
      const phone = contactPhone(signer)
      // Their numbers may come masked, and stand whole in the form.
      const isPresent = name === reserved.name && fitsMasked(reserved.phone, phone)
      const isWhole = isPresent && fitsMasked(reserved.certificateNo, number)
      const reservation = { ...reserved, ...(isPresent && { phone }), ...(isWhole && { certificateNo: number }) }
      // Whoever was filled in as a person before doesn't sign in their place.
      if (isEnterprise.value && kinds[CustomerType.person]?.phone !== reservation.phone)
        delete kinds[CustomerType.person]
      if (isInForm(reservation)) return addHolder(reservation)
      const holder = reservedBy(reservation, { ...form.signer, photos: ownPhotos('photos') })
      // Typed under the very name, they may have reserved by another phone.
      if (!isEnterprise.value) return takeOver(holder, name === reserved.name ? { ...holder, phone: '' } : holder)
      // They only sign for it: the enterprise itself and its account stay, but not one that came with the phone before.
      take({ ...holder, principalPhotos: ownPhotos('principalPhotos') })
      const { paymentNo } = form.signer
      if (paymentNo && paymentNo !== form.known.phoneAccount) form.known.accountPhone = reservation.phone
      lookUpPhone()
      screen()
    },

    takeMember: (member: Member) =>
      takeOver(
        {
          ...memberPatch(withoutMasked(member)),
          photos: photosFromFiles(member.fileList, photoSchemes.person, ownPhotos('photos')),
        },
        pick(member, ['name', 'phone', 'certificateNo']),
      ),

    takeCompany: (company: EnterpriseMember) =>
      takeOver(
        {
          ...companyPatch(withoutMasked(company)),
          photos: photosFromFiles(company.fileList, photoSchemes.enterprise, { ...ownPhotos('photos'), licence: [] }),
          principalPhotos: photosFromFiles(
            company.manageInfo?.fileList,
            photoSchemes.storedPrincipal,
            ownPhotos('principalPhotos'),
          ),
        },
        { ...pick(company, ['name', 'certificateNo']), ...company.manageInfo },
      ),

    /** An identity card that was read from a photo: the tenant's, or the principal's of an enterprise. */
    takeCard({ name, sex, code, addr }: IdentityCard) {
      if (!isEnterprise.value && (isLocked.value || keepsName.value)) return
      const kind = CertificateKind.identityCard
      const field = isEnterprise.value ? 'principalIdType' : 'certificateType'
      if (keepsKind(field) && Number(form.signer[field]) !== kind)
        return toast('证件类型不是身份证，请手动填写证件号码')
      if (!state.isFramework.value) takeShared(code, { postalAddress: addr, domicileAddress: addr })
      take(
        isEnterprise.value
          ? { managerName: name, principalGender: sex, principalIdType: kind, principalIdNo: code }
          : { name, gender: sex, certificateType: kind, certificateNo: code },
      )
      verifyCertificate()
    },

    takeLicence({ enterpriseName, legalPerson, regNum }: BusinessLicence) {
      if (isLocked.value) return
      takeShared(regNum, { legalPersonName: legalPerson })
      take({ name: enterpriseName, certificateNo: regNum })
      leaveRecord()
    },

    /** The last questions before a save; the user is told what speaks against it. */
    async isAdmitted(): Promise<boolean> {
      if (question && !(await question)) return false
      const { idCardNo, isNeeded } = certificate.value
      if (isNeeded && idCardNo && !isKept(idCardNo) && !(await verify(idCardNo))) return false
      return Boolean(state.editsSigner) || !(await isIntercepted(riskQuery()))
    },
  })
}
