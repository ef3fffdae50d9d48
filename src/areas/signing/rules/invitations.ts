/*
 * Works out from a record's type and data which invitations the other party gets, and the wording,
 * signer and address of each. `invitationLines` chooses by type and leaves names, titles and paths
 * to small helpers. Nothing is requested or remembered, so a caller gets a newer link by calling
 * again with newer data. An address is either taken whole from the data, and may then be
 * undefined, or built from `site` and a path.
 */
import { BookStatus } from '@/areas/reservations/codes'
import type { SignInvitation } from '../api'
import { InvitationType } from '../codes'

/** The record whose party is invited, as it was just saved or loaded. */
export interface InvitationData extends Partial<SignInvitation> {
  id: string
  /** What a quit is about. */
  contractId?: string
  /** Who pays or confirms. */
  name?: string
  phone?: string
  /**
   * Stands before the payer in the title of a payment; signing uses `signerOrgName` instead.
   */
  orgName?: string
  /**
   * For an owner's quit and a check-out it turns the title from confirming to signing.
   */
  templateId?: string
  /**
   * Does the same for the tab's name and the caption of a quit, and for a tenant's quit also the
   * title.
   */
  templateName?: string
  quiteConfirmId?: string
  bookStatus?: number
  h5PayUrl?: string
  payerName?: string
  payerPhone?: string
  isSendEcontract?: number
}

export interface InvitationSubject {
  type: InvitationType
  invitationData?: InvitationData
  /** A tenant contract offers both unless the company has decided otherwise. */
  isOpenInvitationSign?: boolean
  isOpenPayment?: boolean
  /** Who confirms a delivery, where there is no `invitationData`. */
  contractSigner?: { name: string; phone?: string; managerPhone?: string }
  propertyDeliveryId?: string
  /** Of a delivery: 1 a tenant's, anything else an owner's. */
  contractType?: number
  isMultiRoom?: boolean
  sceneType?: number
}

export interface InvitationLine {
  purpose: 'sign' | 'pay' | 'confirm'
  /** Of its tab. */
  name: string
  title: string
  signer: string
  url: string | undefined
  caption?: string
}

/**
 * The slash stays even when both parts are missing, which gives "/".
 */
const pair = (name = '', phone = '') => `${name}/${phone}`

/** "张三/138…", inside the brackets behind a company's name where one signs. */
export const signerText = ({ signerOrgName, signerName, signerPhone }: SignInvitation): string =>
  signerOrgName ? `${signerOrgName}(${pair(signerName, signerPhone)})` : pair(signerName, signerPhone)

/**
 * The organisation goes into the title only, so `signer` stays a bare "name/phone".
 */
const titled = (organisation: string | undefined, signer: string, verb: string) => ({
  signer,
  title: `邀请${organisation ?? ''}「${signer}」 ${verb}`,
})

/**
 * The owner's case comes first, so `isMultiRoom` counts for tenants only, and the scene is passed
 * on only with several rooms.
 */
function deliveryLink({ contractType = 1, isMultiRoom, propertyDeliveryId, sceneType = 1 }: InvitationSubject): string {
  if (contractType !== 1) return `/#/pages/contract/confirmOwnerDelivery?deliveryId=${propertyDeliveryId}`
  if (!isMultiRoom) return `/#/pages/contract/confirmRenterDelivery?deliveryId=${propertyDeliveryId}`
  return `/#/pages/contract/confirmRenterMultipleDelivery?deliveryId=${propertyDeliveryId}&scene=${sceneType}`
}

/**
 * `$` parts the two pairs inside `query`, since an `&` would end that parameter and start another
 * of the outer address.
 */
const contractLink = (id: string) =>
  `/#/pages/transfer/jumpcmas?&MultipleJumps=true&sunvale=true&path=pages/contract/contractDetail&query=id=${id}$contractType=houseContract`

function leavingLine(type: InvitationType, data: InvitationData, site: string): InvitationLine {
  const party = type === InvitationType.ownerQuit ? '业主' : type === InvitationType.checkOut ? '入住人' : '租客'
  const step = type === InvitationType.checkOut ? '退房' : '退租'
  const verb = data.templateName ? '签署' : '确认'
  const texts = {
    purpose: 'confirm',
    name: `邀请${party}${verb}退租确认单`,
    caption: `${party}扫码可一键打开${step}确认单，完成${step}${verb}`,
  } as const
  // A tenant's quit is confirmed on a page found by `quiteConfirmId`; the other two kinds use the
  // `signUrl` of their data. An empty name or phone shows as "-" here.
  if (type === InvitationType.tenantQuit) {
    const url = `${site}/#/pages/contract/confirmRenterBreakBill?q=${data.quiteConfirmId}`
    return { ...texts, ...titled(data.signerOrgName, pair(data.name || '-', data.phone || '-'), verb), url }
  }
  const signer = pair(data.name, data.phone)
  return {
    ...texts,
    signer,
    title: `邀请${party}「${signer}」${data.templateId ? '签署' : '确认'}${step}协议`,
    url: data.signUrl,
  }
}

/** What the other party can be invited to, a tab each. `site` is the address of the platform's web site. */
export function invitationLines(subject: InvitationSubject, site: string): InvitationLine[] {
  const { type, invitationData, contractSigner, isOpenInvitationSign = true, isOpenPayment = true } = subject
  const data = invitationData ?? { id: '' }
  // A missing `contractType` counts as 1, a tenant's.
  const isOwner = type === InvitationType.ownerContract || (subject.contractType ?? 1) !== 1
  const party = isOwner ? '业主' : '租客'
  const isOut = data.isSendEcontract === 1
  // Without data the signer is the delivery's `contractSigner`. An empty `phone` gives way to
  // `managerPhone`: "云栖" with only a manager's 137 becomes "云栖/137".
  const signer = invitationData
    ? pair(data.signerName, data.signerPhone)
    : pair(contractSigner?.name, contractSigner?.phone || contractSigner?.managerPhone)
  const sign: InvitationLine = {
    purpose: 'sign',
    name: `邀请${party}签字`,
    ...titled(data.signerOrgName, signer, '签字'),
    url: data.signUrl,
  }
  const pay = (url: string | undefined): InvitationLine => ({
    purpose: 'pay',
    name: `邀请${party}付款`,
    ...titled(data.orgName, pair(data.name, data.phone), '付款'),
    url,
  })

  switch (type) {
    case InvitationType.tenantContract: {
      // The payment address is built from the id, so it is there even when the data has no link.
      const payment = pay(site + contractLink(data.id))
      if (!isOut) return [payment]
      // Checked before `isOpenInvitationSign`, so that a contract that is out never ends up with
      // no line: with both switched off, signing remains.
      if (!isOpenPayment) return [sign]
      return isOpenInvitationSign ? [sign, payment] : [payment]
    }
    case InvitationType.ownerContract:
      return [isOut ? sign : pay(data.signUrl)]
    case InvitationType.reservation:
      if (!isOut) return [pay(data.h5PayUrl)]
      // Once the booking is no longer unpaid, only signing is left.
      return data.bookStatus === BookStatus.unpaid ? [sign, pay(data.h5PayUrl)] : [sign]
    case InvitationType.delivery:
      // Keeps the wording for signing but swaps `signUrl` for the delivery's own page.
      return [{ ...sign, url: site + deliveryLink(subject) }]
    case InvitationType.bill: {
      const payer = pair(data.payerName, data.payerPhone)
      const title = `邀请租客「${payer}」支付`
      return [{ purpose: 'pay', name: title, title, signer: payer, url: data.h5PayUrl }]
    }
    // Takes the three kinds of quit, and would take any type added without a case of its own.
    default:
      return [leavingLine(type, data, site)]
  }
}

/** The words of the way to make the document anew. */
export function resetTip(type: InvitationType): string {
  const documents: Partial<Record<InvitationType, string>> = {
    [InvitationType.reservation]: '预定协议',
    [InvitationType.tenantQuit]: '退租协议',
    [InvitationType.ownerQuit]: '退租协议',
    [InvitationType.checkOut]: '退房协议',
  }
  // Types without an entry, such as the two contracts, are called "电子合同".
  return `重新生成${documents[type] ?? '电子合同'}，邀请签字`
}
