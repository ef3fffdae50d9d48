import { computed, reactive, ref, shallowRef } from 'vue'
import { goesOnDespite } from '@/areas/checkIns/flows/stays'
import {
  checkBlackMember,
  getMemberAccountByPhone,
  listCustomerLableByPhone,
  type EnterpriseMember,
  type Member,
} from '@/areas/people/api/customers'
import { CertificateKind, CustomerType } from '@/areas/people/codes'
import { verifyIdCard } from '@/areas/people/flows/identity'
import { askRisk, isIntercepted, showRisk } from '@/areas/people/flows/risk'
import { personIn } from '@/areas/people/flows/usePerson'
import { photoSchemes, photosFromFiles } from '@/areas/people/rules/photos'
import { bookingRule } from '@/areas/reservations/rules/decisions'
import { useDecision } from '@/components/configured/useDecision'
import { askUntilCome } from '@/components/form/askUntilCome'
import { chosenIn } from '@/components/form/typed'
import type { BusinessLicence, IdentityCard } from '@/components/media/recognise'
import { filledOf, pick, update } from '@/core/copy'
import { toast } from '@/core/feedback'
import { isRequired } from '@/core/fieldConfig'
import { isOk, type CallOptions } from '@/core/request'
import { withoutMasked } from '@/core/text'
import { listSigningPeriods } from '../../api/drafting'
import { ContractMedium } from '../../codes'
import type { SignerForm } from '../../rules/convert'
import { renewalMayChangeTenant } from '../../rules/decisions'
import { redirected } from '../../rules/invoice'
import { reservedBy, signingFor, type SignedReservation } from '../../rules/entry'
import {
  accountPatch,
  companyPatch,
  memberPatch,
  nobodyEntered,
  ofContract,
  riskQueryOf,
  takesPhone,
} from '../../rules/people'
import { contactPhone } from '../../rules/record'
import type { FormState } from './state'

export const TENANT_LOCKED = '已设置决策权限，暂时无法修改承租人信息'

/** Who the tenant is: what is known of them already, and what speaks against them. */
export function useTenant(state: FormState) {
  const { form, fields, latest, variant } = state
  const take = (patch: Partial<SignerForm>) => void update(form.signer, patch)
  const mayChange = useDecision(renewalMayChangeTenant, () => (variant.mayLockTenant ? state.deptId() : undefined))
  const isLocked = computed(() => !mayChange.value)
  const isReserved = computed(() => Boolean(form.reservation))
  /** For as long as it is the one that they reserved by. */
  const keepsPhone = computed(() => isReserved.value && form.signer.phone === form.reservation?.phone)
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
    return !!variant.isMadeAnew && idCardNo.includes('*') && [certificateNo, principalIdNo].includes(idCardNo)
  }

  const wrongNumber = ref('')
  function verify(idCardNo: string, present?: SignerForm) {
    wrongNumber.value = ''
    return verifyIdCard(idCardNo, present, { onWrong: () => (wrongNumber.value = idCardNo) })
  }

  /** An electronic contract stays with the kind of certificate that it was signed under. */
  const keepsKind = (field: 'certificateType' | 'principalIdType') =>
    !!variant.editsSigner && form.contractMedium === ContractMedium.electronic && !!state.origin.start.signer[field]

  /** An account that only their phone has brought. It may be a relative's: nobody is named with it. */
  const accountOfPhone = computed(() => {
    const { signer, entered } = form
    const { given } = state.parties[signer.customerType].value
    const isTheirs = given.paymentNo === signer.paymentNo || chosenIn(signer, 'paymentNo') !== undefined
    return isTheirs ? undefined : entered.facts[contactPhone(signer)]?.paymentNo
  })

  const riskQuery = () => riskQueryOf(form.signer, form.deptId)

  // What a contract says of its tenant is corrected whatever speaks against them by now, and takes nothing over from others.

  function checkBlacklist() {
    if (variant.editsSigner) return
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
    if (variant.editsSigner || !query.deptId) return
    const whose = [form.signer.name, certificate.value.idCardNo]
    // The same findings about somebody are shown once; the save asks again.
    void latest.run('risk', askRisk(query), findings => {
      const warning = JSON.stringify([whose, findings])
      if (!findings || warning === warned) return
      warned = warning
      void showRisk(findings)
    })
  }

  /** What is on record follows the phone by itself. */
  function redirectInvoices(former: string, phone: string) {
    const typed = chosenIn(form.signer, 'invoiceInfo')
    if (typed) take({ invoiceInfo: redirected(typed, former, phone) })
  }

  /** Brings what the company knows under the phone number. */
  function lookUpPhone() {
    const phone = contactPhone(form.signer)
    checkBlacklist()
    if (variant.editsSigner || phone === lookedUp.value) return
    redirectInvoices(lookedUp.value || contactPhone(state.origin.start.signer), phone)
    lookedUp.value = phone
    latest.drop('phone')
    if (isAskedAbout(phone)) void latest.run('phone', isPhoneKnown(), () => {})
  }

  function isAskedAbout(phone: string) {
    return takesPhone(phone, form) && !phone.includes('*')
  }

  async function askAboutPhone(phone: string, options: CallOptions) {
    const asksHomes = variant.asksOtherHomes && !isEnterprise.value
    const [account, tags, periods] = await Promise.all([
      getMemberAccountByPhone({ str: phone }, options),
      phone.length === 11 ? listCustomerLableByPhone({ phoneNum: phone }, options) : undefined,
      asksHomes ? listSigningPeriods({ phone }, options) : undefined,
    ])
    return { code: 200, data: { phone, account, tags, periods } }
  }

  function takeKnown({ phone, account, tags, periods }: Awaited<ReturnType<typeof askAboutPhone>>['data']) {
    const { entered } = form
    const told = {
      ...(isOk(account) && accountPatch(account.data)),
      ...(isOk(tags) && { customerLableList: tags?.data?.map(({ name }) => name) }),
    }
    entered.facts = { ...entered.facts, [phone]: { ...entered.facts[phone], ...told } }
    if (!isOk(periods) || !periods?.data) return
    const { houseCheckInPeriodDTOList: stays, renterContractSignPeriodDTOList: contracts } = periods.data
    if (stays.length || contracts.length)
      question = goesOnDespite(stays, contracts).finally(() => (question = undefined))
  }

  function verifyCertificate() {
    const { idCardNo } = certificate.value
    latest.drop('identity')
    // One that came masked can't be verified.
    if (!idCardNo || idCardNo.includes('*')) return screen()
    void latest.run('identity', verify(idCardNo, form.signer), found => {
      // Somebody else may sign by now.
      if (!found || idCardNo !== certificate.value.idCardNo) return
      const { gender, ...holder } = found
      personIn(form.signer)!.keep({ ...holder, [isEnterprise.value ? 'principalGender' : 'gender']: gender })
      screen()
    })
  }

  /** What goes with the contract stays, and so does what was entered of either kind. */
  function switchType(to: CustomerType) {
    const { entered } = form
    const from = entered.parties[entered.customerType]
    if (to === entered.customerType) return
    const kept = Object.fromEntries(
      ofContract.flatMap(field => (field in from.typed ? [[field, from.typed[field]]] : [])),
    )
    update(entered.parties[to].typed, kept)
    entered.customerType = to
    form.isTmallTrade = 0
    lookUpPhone()
  }

  function takeOver(record: Partial<SignerForm>) {
    if (variant.editsSigner) {
      // The company's books name a tenant as somebody who types over them does.
      const stored = pick(state.origin.start.signer, ['name', 'phone', 'certificateNo', 'legalPersonName'])
      return take({ ...stored, ...filledOf(record) })
    }
    state.parties[form.signer.customerType].value.take(record)
    lookUpPhone()
    verifyCertificate()
  }

  return reactive({
    isLocked,
    isReserved,
    keepsName,
    keepsPhone,
    keepsCertificate,
    keepsKind,
    isEnterprise,
    isBlacklisted,
    accountOfPhone,
    certificate,
    screen,
    /** The form begins with somebody who is on record: the tenant of a contract, or an occupant. */
    adopt: ({ customerType }: SignerForm) => void (form.entered = nobodyEntered(customerType)),
    lookUpPhone,
    verifyCertificate,
    /** A needed identity card's number that has proved wrong. */
    isWrong: (number: string) =>
      certificate.value.isNeeded && number === certificate.value.idCardNo && number === wrongNumber.value,
    switchType,
    takeOver,
    /** Whoever reserved is the tenant, or signs for the enterprise. */
    takeHolder(reserved: SignedReservation) {
      const person = state.parties[CustomerType.person].value
      const holder = reservedBy(reserved)
      person.takeHolder(holder)
      update(state.parties[CustomerType.enterprise].value.form, signingFor(reserved))
      lookUpPhone()
      verifyCertificate()
    },

    takeMember: (member: Member) =>
      takeOver({
        ...memberPatch(withoutMasked(member)),
        photos: photosFromFiles(member.fileList, photoSchemes.person),
      }),

    takeCompany: (company: EnterpriseMember) =>
      takeOver({
        ...companyPatch(withoutMasked(company)),
        photos: photosFromFiles(company.fileList, photoSchemes.enterprise),
        principalPhotos: photosFromFiles(company.manageInfo?.fileList, photoSchemes.storedPrincipal),
      }),

    /** An identity card that was read from a photo: the tenant's, or the principal's of an enterprise. */
    takeCard({ name, sex, code, addr }: IdentityCard) {
      if (!isEnterprise.value && (isLocked.value || keepsName.value)) return
      const kind = CertificateKind.identityCard
      const field = isEnterprise.value ? 'principalIdType' : 'certificateType'
      if (keepsKind(field) && Number(form.signer[field]) !== kind)
        return toast('证件类型不是身份证，请手动填写证件号码')
      take(
        isEnterprise.value
          ? { managerName: name, principalGender: sex, principalIdType: kind, principalIdNo: code }
          : { name, gender: sex, certificateType: kind, certificateNo: code },
      )
      if (!state.isFramework.value) personIn(form.signer)!.keep({ postalAddress: addr, domicileAddress: addr })
      verifyCertificate()
    },

    takeLicence({ enterpriseName, legalPerson, regNum }: BusinessLicence) {
      if (isLocked.value) return
      take({ name: enterpriseName, certificateNo: regNum })
      personIn(form.signer)!.keep({ legalPersonName: legalPerson })
    },

    /** The last questions before a save; the user is told what speaks against it. */
    async isAdmitted(): Promise<boolean> {
      if (question && !(await question)) return false
      const { idCardNo, isNeeded } = certificate.value
      if (isNeeded && idCardNo && !isKept(idCardNo) && !(await verify(idCardNo))) return false
      return Boolean(variant.editsSigner) || !(await isIntercepted(riskQuery()))
    },
  })
}
