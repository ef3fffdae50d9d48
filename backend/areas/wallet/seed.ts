/*
 * Builds sample wallets and gives them cards, a terminal and about ten weeks of movements.
 * `sampleWallets` only returns records; `seedWallets` looks them up by id, so they must be in the
 * store before it runs. The history goes through the ledger like real payments, beginning with
 * recharges that give the wallets something to spend. Dates count back from the store's today, and
 * the rest is worked out from counters, so the same size gives the same sequence of payments.
 */
import {
  BelongType,
  FreeCase,
  Grant,
  HolderType,
  PayChannel,
  Platform,
  VerifyMode,
  WalletStatus,
  WithdrawType,
} from '@/areas/wallet/codes'
import { withdrawalFee } from '@/areas/wallet/rules/amounts'
import { toFen } from '@/core/money'
import { addDays, at, HOUR, today } from '../../clock'
import { cityDetails } from '../../core/places'
import type { SeedSize, Store } from '../../store'
import { hashPassword } from '../accounts/passwords'
import { addCard, cardName } from './cards'
import { abandon, begin, book, hold, receivePayment, type Entry } from './ledger'
import type { Wallet } from './model'

export const sampleTradePassword = '135790'

const tenantId = '26800138'
const ADMINISTRATOR = 'e138001'
const CHIEF_ACCOUNTANT = 'e138012'
const BOOKKEEPER = 'e138017'
const { basic, recharge, withdraw, transfer, bankCard, authorize } = Grant

const granted = (empId: string, operationList: Grant[], transactionVerifyMode: VerifyMode = VerifyMode.sms) => ({
  empId,
  operationList,
  transactionVerifyMode,
})
/**
 * Without a mode the argument is undefined, and the default in `granted` makes it SMS.
 */
const owner = (mode?: VerifyMode) => granted(ADMINISTRATOR, Object.values(Grant), mode)
const company = { userType: HolderType.enterprise, holderName: '杭州青禾公寓管理有限公司' }
/**
 * Spread into each wallet that uses it, so that they don't share one settings object. The history
 * takes the rate for its withdrawal fees from here as well.
 */
const quick = { isSupportQuickWithdraw: 1, withdrawRate: 6000 }

/** A wallet for each platform that differs, each way of confirming and each state. They exist before any story is played. */
export function sampleWallets(): Wallet[] {
  // Hashed once and shared. Wallets without it can't hand a payment over to the password page.
  const tradePassword = hashPassword(sampleTradePassword)
  // A function, so that each wallet gets its own application and authorisations; `opening.ts`
  // changes wallets in place, and shared objects would change together.
  const merchant = (): Partial<Wallet> => ({
    platform: Platform.yeepay,
    authorisations: [granted(ADMINISTRATOR, [basic, withdraw, bankCard, authorize])],
    yeepay: {
      userType: HolderType.person,
      areaId: cityDetails['杭州市']!.areas[0]![0],
      address: '文三路478号华星时代广场A座',
      micro: {
        signName: '林晓',
        phone: '13800000001',
        legalLicenceNo: '330106198803152312',
        idCardPhotoIdList: [],
        bankAccountType: 1,
        bankCardNo: '6225885710236618',
        bankName: '招商银行',
        bankCode: 'CMB',
        email: 'linxiao@example.com',
      },
    },
  })
  // Each entry states only how it differs from the defaults at the end. `w-chengdu`, for example,
  // has no bound phone and so shows how a payment is refused.
  const wallets: Record<string, Partial<Wallet> & Pick<Wallet, 'alias'>> = {
    'w-main': {
      alias: '青禾公寓总账户',
      ...company,
      deptId: 'd100',
      tradePassword,
      setting: { ...quick },
      authorisations: [
        owner(),
        granted(BOOKKEEPER, [basic, transfer]),
        granted(CHIEF_ACCOUNTANT, [basic, recharge, withdraw, transfer]),
      ],
    },
    'w-west': {
      alias: '城西门店',
      deptId: 'd111',
      tradePassword,
      setting: { ...quick },
      authorisations: [owner(), granted(BOOKKEEPER, [basic])],
    },
    'w-river': {
      alias: '滨江门店',
      ...company,
      platform: Platform.yeepay,
      deptId: 'd112',
      setting: { isEnableUniversalCollectionCode: 1 },
    },
    'w-owners': {
      alias: '业主租金专户',
      ...company,
      tradePassword,
      authorisations: [
        owner(VerifyMode.smsThenPassword),
        granted(BOOKKEEPER, [basic, transfer], VerifyMode.smsThenPassword),
      ],
    },
    'w-shanghai': {
      alias: '上海门店',
      deptId: 'd113',
      authorisations: [owner(VerifyMode.scan), granted(CHIEF_ACCOUNTANT, [basic, withdraw, transfer], VerifyMode.scan)],
    },
    'w-petty': {
      alias: '维修备用金',
      platform: Platform.adapay,
      setting: { withdrawPwdFreeVerifyList: [FreeCase.personToCard] },
    },
    'w-bank': {
      alias: '建行收款户',
      ...company,
      platform: Platform.ccb,
      authorisations: [granted(ADMINISTRATOR, [basic, authorize])],
    },
    'w-chengdu': { alias: '成都筹备处', isPhoneBound: false },
    'w-review': { alias: '未来科技城店', ...merchant(), status: WalletStatus.underReview },
    'w-sign': { alias: '钱江新城店', ...merchant(), status: WalletStatus.toSign },
    'w-rejected': {
      alias: '下沙大学城店',
      ...merchant(),
      status: WalletStatus.rejected,
      rejectReason: '身份证照片模糊，请重新上传',
    },
    'w-refused': { alias: '萧山机场店', status: WalletStatus.rejected, rejectReason: '姓名与身份证号不一致' },
    'w-opening': { alias: '良渚文化村店', platform: Platform.lakala, status: WalletStatus.opening },
    'w-north': { alias: '城北门店', deptId: 'd114', status: WalletStatus.disabled },
  }
  // The entry is spread last so that it wins over the defaults. `owner()` is called anew for each
  // wallet, which keeps the lists of authorisations apart.
  return Object.entries(wallets).map(([id, wallet]) => ({
    id,
    tenantId,
    platform: Platform.allinpay,
    status: WalletStatus.inUse,
    userType: HolderType.person,
    ownerId: ADMINISTRATOR,
    holderName: '林晓',
    idCardNo: '330106198803152312',
    photoIds: [],
    phone: '13800000001',
    isPhoneBound: true,
    authorisations: [owner()],
    setting: {},
    ...wallet,
  }))
}

const companyAccount = {
  bankName: '中国工商银行',
  bankCardNo: '6222021202020088316',
  isPublicAccount: 1 as const,
  bankAccountName: company.holderName,
  branchBankName: '中国工商银行杭州文三路支行',
  branchNumber: '102331002084',
}
const ownCard = {
  bankName: '招商银行',
  bankCardNo: '6225885710236618',
  cardholder: '林晓',
  bankReservedPhone: '13800000001',
  branchBankName: '招商银行杭州西湖支行',
}

function seedCards(store: Store): void {
  // The agreement counts as signed unless the card says otherwise.
  const add = (id: string, card: Parameters<typeof addCard>[2]) =>
    addCard(store, store.wallet.accounts.get(id)!, { isAgreementSigned: 1, ...card })
  for (const id of ['w-main', 'w-river', 'w-owners']) add(id, companyAccount)
  for (const id of ['w-main', 'w-river', 'w-west', 'w-shanghai', 'w-petty']) add(id, ownCard)
  // A second card for this wallet, left unsigned so that `applyWithdraw` has one to refuse.
  add('w-west', {
    ...ownCard,
    bankName: '中国建设银行',
    bankCardNo: '6217001540012345905',
    branchBankName: '中国建设银行杭州西湖支行',
    isAgreementSigned: 0,
  })
  store.wallet.terminals.add({
    id: store.newId(),
    walletId: 'w-main',
    type: 1,
    merchantNo: '56133106513A2KQ',
    terminalNo: '10023871',
  })
}

/**
 * Seven payers, six purchases and five shops are cycled by the same counter. As these lengths
 * share no factor, a combination comes back only after 210 payments.
 */
const payers = '沈佳宜 顾晨 陆一鸣 叶知秋 苏念 江远舟 温以宁'.split(' ')
const purchases: [summary: string, yuan: number][] = [
  ['短租房费', 1680],
  ['水电费预存', 300],
  ['车位租金', 450],
  ['短租房费', 2360],
  ['保洁服务', 128],
  ['补办门禁卡', 30],
]
/**
 * `w-west` is listed twice and so takes two payments in five.
 */
const shops = ['w-main', 'w-west', 'w-river', 'w-west', 'w-shanghai']

/** Ten weeks in which the shops take money at the desk and the company moves it on. */
function seedHistory(store: Store, size: SeedSize): void {
  // Gives a store set to that hour of that day, but never later than now. At eight in the morning,
  // `on(0, 9)` is eight o'clock.
  const on = (daysAgo: number, hour: number) =>
    at(store, Math.min(addDays(today(store), -daysAgo) + hour * HOUR, store.now()))
  const entry = (type: BelongType, yuan: number, summary: string, more: Partial<Entry>): Entry => ({
    tenantId,
    type,
    amount: toFen(yuan),
    summary,
    ...more,
  })

  // These come a day before the first sale and cover what leaves later. `w-west` starts with 8000
  // yuan and gives away three times 2500 and a refund of 300, which is 7800, so it doesn't depend
  // on its sales. `w-petty` is missing because the transfers below fill it.
  const paidIn = { 'w-main': 86_000, 'w-owners': 60_000, 'w-west': 8000, 'w-river': 12_000, 'w-shanghai': 5000 }
  for (const [payeeId, yuan] of Object.entries(paidIn))
    book(
      on(70, 10),
      entry(BelongType.recharge, yuan, '钱包充值', { payeeId, party: '林晓', channel: PayChannel.alipay }),
    )

  const perDay = size === 'large' ? 30 : 2
  // 140 payments in the small size, 2100 in the large one.
  for (let count = 0; count < 70 * perDay; count++) {
    const [summary, yuan] = purchases[count % purchases.length]!
    // With two a day, counts 0 and 1 fall 69 days ago and counts 138 and 139 fall today. The hour
    // runs from 9 to just under 19: count 1 gives 12.7, that is 12:42, and count 3 gives 10.1.
    receivePayment(on(69 - Math.floor(count / perDay), 9 + ((count * 3.7) % 10)), {
      tenantId,
      walletId: shops[count % shops.length],
      type: count % 4 ? BelongType.scanPayment : BelongType.tenant,
      amount: toFen(yuan),
      party: payers[count % payers.length]!,
      summary,
      channel: count % 3 ? PayChannel.wechat : PayChannel.alipay,
    })
  }

  const toAccount = { payerId: 'w-main', party: cardName(companyAccount) }
  // Each round spans four days. For 62 the withdrawal is dated 63 days ago, the transfers 62 and
  // 61, and the service fee 60. The withdrawal is booked last although it is the earliest, so the
  // order in the store isn't the order in time.
  for (const daysAgo of [62, 33, 4]) {
    book(on(daysAgo, 11), entry(BelongType.transfer, 2500, '门店营收归集', { payerId: 'w-west', payeeId: 'w-main' }))
    book(on(daysAgo - 1, 15), entry(BelongType.transfer, 800, '补充备用金', { payerId: 'w-main', payeeId: 'w-petty' }))
    book(on(daysAgo - 2, 9), entry(BelongType.serviceFee, 99, '账户月服务费', { payerId: 'w-main', party: '通联支付' }))
    book(
      on(daysAgo + 1, 14),
      entry(BelongType.withdrawal, 3000, '快速提现', {
        ...toAccount,
        fee: withdrawalFee(toFen(3000), WithdrawType.quick, quick.withdrawRate),
      }),
    )
  }
  book(on(12, 16), entry(BelongType.refund, 300, '退还水电费预存', { payerId: 'w-west', party: '顾晨' }))

  // The bank has sent one withdrawal back, and is still at work on another.
  const returned = begin(on(6, 10), entry(BelongType.withdrawal, 1200, '提现', { ...toAccount, detail: '银行退票' }))
  // The money is frozen first and then given up, so this withdrawal ends without having been paid.
  hold(store, returned)
  abandon(returned)
  // Held but neither settled nor abandoned, so it stays under way. Its entry sets no `expires`,
  // unlike the payments that `startPayment` begins.
  hold(store, begin(on(0, 9), entry(BelongType.withdrawal, 2000, '提现', toAccount)))
}

/**
 * `size` changes only the number of payments at the desk; cards, recharges and transfers are the
 * same in both.
 */
export function seedWallets(store: Store, size: SeedSize): void {
  seedCards(store)
  seedHistory(store, size)
}
