/*
 * Decides what a viewer can do with an application for payment and how its terms read.
 * `applicationOperations` joins two menus, the approval's entries and the application's own, both
 * built from the same record and held marks. The state tests at the top feed the `when` of several
 * entries, so changing one of them shifts more than one button. The remaining functions turn a
 * record or a setting into texts or flags and keep no state.
 */
import { AuditPlatform } from '@/areas/approvals/codes'
import { isFree, leadingApprovalEntries, type ApprovalOperation } from '@/areas/approvals/rules/audit'
import { AccountKind, DEBIT_CARD } from '@/areas/people/codes'
import { Platform } from '@/areas/wallet/codes'
import type { HeldMarks } from '@/core/marks'
import { buildMenu, isOneOf, type MenuEntry, type OperationItem } from '@/core/menu'
import type { ApplicationRecord, CollectionAccountConfig } from '../api/applications'
import { ApplicationStatus, PlatformStatus } from '../codes'

export type Application = Pick<ApplicationRecord, 'status' | 'auditStatus'> & Partial<ApplicationRecord>

const { pending, inPayment, paid, invalid } = ApplicationStatus

/**
 * Being pending isn't enough: while `isFree` fails, paying, changing the payee and cancelling are
 * all withheld.
 */
export const isPayable = (application: Application) => application.status === pending && isFree(application)
export const isCancellable = (application: Application) =>
  isOneOf(application.status, pending, inPayment) && isFree(application)

/**
 * A wallet alias is what splits the two ways to pay: of a payable application,
 * `paymentApplyOnline` fits one without an alias and `confirmPayment` one with it.
 */
const goesToAccount = (application: Application) => isPayable(application) && !application.recvWalletAlias

export type ApplicationOperation =
  | 'confirmPayment'
  | 'paymentApplyOffline'
  | 'paymentApplyOnline'
  | 'changePayeeInfo'
  | 'cancelApply'
  | 'resubmit'
  | 'deleteApply'
  | 'reInitiate'
  | 'viewAgentPayDetail'

type Entry = Omit<MenuEntry<Application, ApplicationOperation>, 'sort'>

/**
 * The position in this array becomes the `sort`, so an entry put in between moves those after it.
 */
const entries = (cancelsInPayment: boolean): Entry[] => [
  {
    type: 'confirmPayment',
    name: '确认付款',
    icon: 'wallet',
    marks: ['mk_finance_bill_fk'],
    when: one => isPayable(one) && !goesToAccount(one),
  },
  {
    type: 'paymentApplyOffline',
    name: '线下已付',
    icon: 'banknote',
    marks: ['mk_payment_apply_xxyf'],
    when: isPayable,
  },
  {
    type: 'paymentApplyOnline',
    name: '线上代付',
    icon: 'credit-card',
    marks: ['mk_payment_apply_fqxsdf'],
    when: goesToAccount,
  },
  {
    type: 'changePayeeInfo',
    name: '修改收款人信息',
    icon: 'user-round-pen',
    marks: ['mk_payment_apply_xgskrxx'],
    when: goesToAccount,
  },
  {
    type: 'cancelApply',
    name: '取消申请',
    icon: 'ban',
    marks: ['mk_payment_apply_zwwx'],
    // A pending one can be cancelled from anywhere. One in payment also needs the caller's
    // `cancelsInPayment` and a `thirdStatus` other than accepted; a missing `thirdStatus` passes.
    when: one =>
      isPayable(one) || (cancelsInPayment && isCancellable(one) && one.thirdStatus !== PlatformStatus.accepted),
  },
  {
    type: 'resubmit',
    name: '再次付款',
    icon: 'repeat',
    marks: ['mk_finance_bill_sqfk'],
    when: one => one.status === paid && isFree(one),
  },
  {
    type: 'reInitiate',
    name: '重新发起',
    icon: 'refresh-cw',
    marks: ['mk_payment_apply_cxfq'],
    when: one => one.status === invalid,
  },
  {
    type: 'deleteApply',
    name: '删除',
    icon: 'trash-2',
    marks: ['mk_payment_apply_sc'],
    when: one => one.status === invalid,
  },
  {
    type: 'viewAgentPayDetail',
    name: '查看代付详情',
    icon: 'file-search',
    // It names no marks, so it asks for no right, just for an agent payment to open.
    when: one => one.status === inPayment && !!one.billAgentPayId,
  },
]

/** What can be done with an application; what its approval asks of the viewer comes first. */
export function applicationOperations(
  application: Application,
  marks: HeldMarks,
  { cancelsInPayment = false } = {},
): OperationItem<ApplicationOperation | ApprovalOperation>[] {
  if (application.isDelete === 1) return []
  // An approval run on another platform can't be decided here, so its buttons stay away whatever
  // marks are held.
  const deciding =
    application.auditPlatform === AuditPlatform.own ? buildMenu(leadingApprovalEntries, application, marks) : []
  // Gives the nine entries the sorts 10 to 18.
  const own = entries(cancelsInPayment).map((entry, index) => ({ ...entry, sort: 10 + index }))
  return [...deciding, ...buildMenu(own, application, marks)]
}

/** Why the platform can't pay to its account. */
export const onlineRefusal = (application: Partial<ApplicationRecord>): string | undefined =>
  application.receiverAccountPlatform === Platform.allinpay &&
  !(application.paymentAccountType === AccountKind.bankCard && application.bankAccountType === DEBIT_CARD)
    ? '线上代付仅支持“银联-借记卡”的收款账号类型，其他类型仅支持线下支付噢！'
    : undefined

/** What a payment from a wallet of this platform asks for. */
export const platformTerms = (platform: number | undefined) => ({
  offersInvitation: platform === Platform.yeepay,
  offersRemark: isOneOf<number>(platform, Platform.allinpay, Platform.yeepay, Platform.citicDirect),
  needsRemark: platform === Platform.citicDirect,
})

export function feeShareText(config: CollectionAccountConfig = {}): string {
  if (!Object.keys(config).length) return '-'
  // A config with other keys but no percent counts as 0, so the payer bears 100%; just an empty
  // one reads '-'.
  const share = config.payeeAgentPayHandlingFeePercent ?? 0
  // The share is in hundredths of a percent: 2500 gives 25% for the tenant and 75% for the payer.
  return `租客承担${share / 100}%，付款方承担${(10_000 - share) / 100}%`
}
