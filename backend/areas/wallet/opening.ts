/*
 * Takes a wallet from application to use, by a route that depends on its platform. For
 * `Platform.yeepay` the record goes from `underReview` to `toSign` to `inUse`, moved on by two
 * outside pages, and a rejection leads back to the review through resubmission. For the other
 * accepted platforms it is in use as soon as it is added. The handlers and the pages share nothing
 * but the stored wallet, whose `status` and `isClosed` decide which step is open.
 */
import {
  cancelOpening,
  createWallet,
  getOpeningFailReason,
  getOpeningProgress,
  resubmitWalletOpening,
  type WalletOpening,
  type YeepayOpening,
} from '@/areas/wallet/api/opening'
import { CertificationStatus } from '@/areas/accounts/codes'
import { Grant, HolderType, OpeningCheck, Platform, VerifyMode, WalletStatus } from '@/areas/wallet/codes'
import { isBeingOpened } from '@/areas/wallet/rules/operations'
import { requireRight } from '../../checks'
import { answer, fail, type Context } from '../../context'
import type { Store } from '../../store'
import { colleagues } from '../accounts/departments'
import { roles } from '../accounts/roles'
import { outsidePage } from '../outside/pages'
import { authorisationOf, ownWallet, walletFor } from './access'
import { addCard } from './cards'
import type { Wallet } from './model'
import { walletsOf } from './state'

const NOT_ASKED = 2

/** Stands in for the platform's review, which the owner starts from a link in an SMS. */
const reviewPage = outsidePage('walletReview', (store, { walletId }: { walletId: string }) => {
  // The actions below write to this object and save nothing afterwards, so they rely on `get`
  // handing out the stored record itself.
  const wallet = store.wallet.accounts.get(walletId)!
  return {
    title: '易宝支付商户核验',
    facts: [
      ['商户', wallet.holderName],
      ['手机号', wallet.phone],
    ],
    fields: [{ name: 'reason', label: '驳回原因（驳回时填写）' }],
    closed: wallet.status === WalletStatus.underReview && !wallet.isClosed ? undefined : '核验已结束',
    actions: {
      pass: {
        label: '核验通过',
        // Passing doesn't put the wallet to use yet. In `toSign` its owner gets the link to the
        // agreement from `getOpeningProgress`.
        run() {
          wallet.status = WalletStatus.toSign
          return '核验通过，请在应用内签署协议'
        },
      },
      reject: {
        label: '驳回',
        declines: true,
        run({ reason }) {
          // `||` also replaces an empty reason, so a rejected wallet has a text to show.
          // `rejected` is the status that resubmission requires.
          Object.assign(wallet, { status: WalletStatus.rejected, rejectReason: reason || '提交的资料有误' })
          return '已驳回'
        },
      },
    },
  }
})

const agreementPage = outsidePage('walletAgreement', (store, { walletId }: { walletId: string }) => {
  const wallet = store.wallet.accounts.get(walletId)!
  return {
    title: '支付服务协议',
    facts: [['商户', wallet.holderName]],
    paragraphs: ['商户委托支付机构为其收取、结算及代付款项。签署后钱包即可使用。'],
    closed: wallet.status === WalletStatus.toSign && !wallet.isClosed ? undefined : '协议无需签署',
    actions: {
      sign: {
        label: '同意并签署',
        run() {
          wallet.status = WalletStatus.inUse
          // The card named in the application is added only on signing. The defaults cover a
          // wallet without merchant details, and an empty card number adds no card.
          const { bankCardNo = '', bankName = '' } = wallet.yeepay?.micro ?? {}
          if (bankCardNo) addCard(store, wallet, { bankCardNo, bankName })
          return '签署成功，请返回应用'
        },
      },
    },
  }
})

function askForReview(store: Store, wallet: Wallet): void {
  // The old reason is cleared because `getOpeningProgress` returns `rejectReason` whatever the
  // status is. The SMS goes to the phone on the wallet, so new details have to be written to it
  // before this is called.
  Object.assign(wallet, { status: WalletStatus.underReview, rejectReason: undefined })
  const link = reviewPage.link(store, { walletId: wallet.id })
  store.send({ to: wallet.phone, text: `「${wallet.alias}」开通申请已提交，请完成核验：${link}` })
}

/**
 * Searches only the colleagues in the caller's own tenant, so an id from elsewhere fails like an
 * empty choice. The colleague found must also have a role that may manage wallets.
 */
function requireOwner({ store, me }: Context, ownerId: string) {
  const owner = colleagues(store, me.enterprise.tenantId).find(({ empId }) => empId === ownerId) ?? fail('请选择开通人')
  return roles[owner.roleId].marks.has('mk_wallet_qbgl') ? owner : fail('开通人没有钱包管理权限')
}

/**
 * Spaces typed into the number are dropped, so "1234 5678" is kept as "12345678".
 */
const holderOf = (holderName: string, phone: string, typedNumber: string, photoIds: string[]) => ({
  ...{ holderName, phone, photoIds },
  idCardNo: typedNumber.replace(/\s/g, ''),
})

/**
 * The licence number lands in `idCardNo`. The application is also kept whole under `yeepay`, where
 * the agreement page later finds the bank card and the progress answer finds the email.
 */
function merchantOf(yeepay: YeepayOpening) {
  const { signName, phone, legalLicenceNo, idCardPhotoIdList } = yeepay.micro
  return { ...holderOf(signName, phone, legalLicenceNo, idCardPhotoIdList), yeepay }
}

/** What the platform asks for. A merchant that exists already brings only its number. */
function detailsOf(store: Store, { platform, allinpay, yeepay, lakala }: WalletOpening): Partial<Wallet> {
  if (platform === Platform.yeepay && yeepay)
    return { ...merchantOf(yeepay), setting: { isEnableUniversalCollectionCode: 1 } }
  // `isPhoneBound: false` overrides the default in `createWallet`, and `startPayment` refuses to
  // pay from the wallet until that changes.
  if (platform === Platform.allinpay && allinpay) {
    const holder = holderOf(allinpay.name, allinpay.phone, allinpay.idCardNo, allinpay.idCardPhotoIdList)
    return { ...holder, isPhoneBound: false, setting: { isSupportQuickWithdraw: 1, withdrawRate: 6000 } }
  }
  // From here on the platform can only be `lakala`, since the others have returned or failed.
  if (platform !== Platform.lakala) fail('暂不支持在该平台开通钱包')
  const merchantNo = lakala?.merchantNo
  // The search isn't narrowed to one tenant. A closed wallet doesn't count, so its number can be
  // used for a new one.
  const isTaken = store.wallet.accounts.all().some(other => other.merchantNo === merchantNo && !other.isClosed)
  return isTaken ? fail('该商户号已开通钱包') : { merchantNo }
}

export const openingHandlers = [
  answer(createWallet, (opening, context) => {
    const { store, me } = context
    const { tenantId, certification } = me.enterprise
    const { platform, alias, ownerId } = opening
    requireRight(context, 'mk_wallet_ktqb')
    if (certification.auditStatus !== CertificationStatus.certified) fail('企业认证通过后才可开通钱包')
    const owner = requireOwner(context, ownerId)
    // Platform and alias are compared together: the same alias may be used again on another
    // platform.
    if (walletsOf(store, tenantId).some(other => other.platform === platform && other.alias === alias))
      fail('该开通人已在此平台开通钱包')

    // `basic` is granted even if it wasn't asked for. Filtering the known grants, not the request,
    // drops unknown values and duplicates.
    const asked = opening.authorizeList.find(({ empId }) => empId === ownerId)?.operationList ?? []
    const operationList = Object.values(Grant).filter(grant => grant === Grant.basic || asked.includes(grant))
    // `detailsOf` is spread last so that what the platform asks for replaces the defaults taken
    // from the owner, such as name and phone. It runs before `add`, so if it refuses, no wallet is
    // stored.
    const wallet = store.wallet.accounts.add({
      id: store.newId(),
      tenantId,
      alias,
      platform,
      status: WalletStatus.inUse,
      userType: HolderType.person,
      ownerId,
      holderName: owner.name,
      idCardNo: '',
      photoIds: [],
      phone: store.accounts.accounts.find(({ id }) => id === owner.accountId)!.phone,
      isPhoneBound: true,
      authorisations: [{ empId: ownerId, operationList, transactionVerifyMode: VerifyMode.sms }],
      setting: {},
      ...detailsOf(store, opening),
    })
    // Who opens a wallet for a colleague can follow how it goes.
    const { empId } = me.employee
    if (empId !== ownerId)
      wallet.authorisations.push({ empId, operationList: [Grant.basic], transactionVerifyMode: VerifyMode.sms })
    // Turns the `inUse` set above into `underReview`. The wallet must exist by now, as the link
    // carries its id.
    if (platform === Platform.yeepay) askForReview(store, wallet)
    return { accountId: wallet.id }
  }),

  answer(resubmitWalletOpening, ({ accountId, alias, ownerId, yeepay }, context) => {
    requireRight(context, 'mk_wallet_ktqb')
    const wallet = ownWallet(context, accountId)
    if (wallet.status !== WalletStatus.rejected || wallet.platform !== Platform.yeepay) fail('该钱包无需重新提交')
    requireOwner(context, ownerId)
    // A new owner gets a copy of the present owner's authorisation. This has to come before
    // `ownerId` is overwritten below, or there would be nobody to copy from. The former owner's
    // entry stays.
    if (!authorisationOf(wallet, ownerId))
      wallet.authorisations.push({ ...authorisationOf(wallet, wallet.ownerId)!, empId: ownerId })
    // Replaces the holder, phone and photos along with the application, so the review link goes to
    // the new phone.
    Object.assign(wallet, merchantOf(yeepay), { alias, ownerId })
    askForReview(context.store, wallet)
  }),

  answer(cancelOpening, ({ id }, context) => {
    const wallet = ownWallet(context, id)
    // Only an unfinished opening can be cancelled. The record stays with its status unchanged,
    // which is why both pages look at `isClosed` too.
    if (!isBeingOpened(wallet)) fail('钱包已开通，不可取消')
    wallet.isClosed = true
  }),

  answer(getOpeningProgress, ({ id }, context) => {
    const wallet = walletFor(context, id)
    const { status, rejectReason } = wallet
    // Others who may see the wallet learn that it waits for a signature, but only its owner is
    // given the link.
    const signs = status === WalletStatus.toSign && wallet.ownerId === context.me.employee.empId
    return {
      status,
      rejectReason,
      phoneAuth: status === WalletStatus.underReview ? OpeningCheck.waiting : OpeningCheck.passed,
      remitAuth: NOT_ASKED,
      emailAuth: NOT_ASKED,
      email: wallet.yeepay?.micro.email,
      agreementSignUrl: signs ? agreementPage.link(context.store, { walletId: id }) : undefined,
    }
  }),

  answer(getOpeningFailReason, ({ id }, context) => walletFor(context, id).rejectReason ?? ''),
]
