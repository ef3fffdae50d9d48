import { flag } from '@/core/number'
import type { IdName } from '@/core/endpoint'
import { dropNulls, pick } from '@/core/copy'
import type { Fen } from '@/core/money'
import { parseJsonSafe } from '@/core/text'
import type { ContractDecision, DecisionSave } from '../api/autoRules'

// What the back end does by itself under a contract: reminders, frozen keys, cut power.

export interface Reminder {
  isAdvance?: boolean
  advanceDays?: number
  advanceSendOnce: number
  isOverdue?: boolean
  overDuedays?: number
  dueSendOnce: number
  noticeType: number[]
}

export interface HouseAllowance {
  houseId: string
  fullAddress: string
  houseName: string
  elecAllow?: Fen
  waterAllow?: Fen
}

/** Each rule has some of these. */
export interface RuleSettings {
  renter?: Reminder
  housekeeper?: Reminder

  overdueDays?: number
  overdays?: number
  isAllFeeSubject?: number
  feeSubjectList?: IdName[]

  autoPowerOff?: number
  noticeMethod?: number
  elecNoticeQuota?: Fen
  waterNoticeQuota?: Fen
  elecPowerOffQuota?: Fen
  waterPowerOffQuota?: Fen
  monthElecUseAllow?: Fen
  monthWaterUseAllow?: Fen
  enableSpecialConfig?: boolean
  specialConfig?: HouseAllowance[]
}

interface RuleKind {
  /** The number by which the gateway knows it. */
  uuid: number
  mark: string
  name: string
  tips?: string
  subText?: string
  form: 'reminders' | 'overdue' | 'expiry' | 'account'
  /** Where it keeps its number of days. */
  days?: 'overdueDays' | 'overdays'
}

export interface AutoRule extends RuleKind, Pick<ContractDecision, 'onOff' | 'operationConfig'> {
  /** 1: the contract has none yet. */
  isEdit: 0 | 1
  settings: RuleSettings
}

export const TOTAL_ACCOUNT = 'MULTIPLE_RCONTRACT_ELECTRIC_WATER_ACCOUNT_SETTING'

const kinds: RuleKind[] = [
  { uuid: 1, mark: 'FINANCE_BILL_PAY_URGE_AUTO_SEND_MSG', name: '自动发送催租消息', form: 'reminders' },
  {
    uuid: 2,
    mark: 'BILL_OVERDUE_AUTO_FREE_KEY',
    name: '租客账单逾期后，自动冻结门锁密码/钥匙',
    tips: '（此设置只针对智能门锁）',
    form: 'overdue',
    days: 'overdueDays',
  },
  {
    uuid: 3,
    mark: 'ELECTRIC_METER_RENTER_BILL_OVERDUR_AUTO_POWER_ONOFF',
    name: '租客账单逾期后，自动断电',
    tips: '（此设置只针对智能电表）',
    form: 'overdue',
    days: 'overdays',
  },
  {
    uuid: 6,
    mark: 'WATER_METER_RENTER_BILL_OVERDUE_AUTO_POWER_ONOFF',
    name: '租客账单逾期后，自动断水',
    tips: '（此设置只针对部分超仪水表）',
    form: 'overdue',
    days: 'overdays',
  },
  {
    uuid: 5,
    mark: 'ELECTRIC_METER_CONTRACT_OVERDUE_AUTO_POWER_OFF',
    name: '租客合同到期，自动断电',
    tips: '（此设置只针对智能电表）',
    form: 'expiry',
    days: 'overdueDays',
  },
  {
    uuid: 4,
    mark: TOTAL_ACCOUNT,
    name: '是否开启水电总账户',
    subText: '开启后：承租方直接充钱到总账户，房间产生的水电费自动从总账户扣除',
    form: 'account',
  },
]

export const noticeChannels = [
  { id: 1, name: '短信' },
  { id: 2, name: '消息推送' },
]

function withDefaults({ form }: RuleKind, stored: RuleSettings): RuleSettings {
  const reminder = (part?: Reminder) => ({
    ...{ isAdvance: false, isOverdue: false, noticeType: [1, 2], advanceSendOnce: 0, dueSendOnce: 0 },
    ...part,
  })
  if (form === 'reminders') return { renter: reminder(stored.renter), housekeeper: reminder(stored.housekeeper) }
  if (form === 'account')
    return { autoPowerOff: 0, noticeMethod: 1, enableSpecialConfig: false, specialConfig: [], ...stored }
  return form === 'overdue' ? { isAllFeeSubject: 1, feeSubjectList: [], ...stored } : stored
}

export const rulesOf = (decisions: readonly ContractDecision[], offersAccount: boolean): AutoRule[] =>
  kinds
    .filter(({ mark }) => offersAccount || mark !== TOTAL_ACCOUNT)
    .map(kind => {
      const own = decisions.find(({ mark }) => mark === kind.mark)
      const stored = parseJsonSafe<RuleSettings>(own?.value, {})
      dropNulls(stored)
      return {
        ...kind,
        onOff: own?.onOff ? 1 : 0,
        operationConfig: own?.operationConfig ?? Number(kind.form === 'account'),
        isEdit: flag(!own && kind.form !== 'account'),
        settings: withDefaults(kind, stored),
      }
    })

export const toDecision = ({ settings, ...rule }: AutoRule): DecisionSave => ({
  ...pick(rule, ['uuid', 'mark', 'name', 'tips', 'subText', 'onOff', 'operationConfig', 'isEdit']),
  value: settings,
})

const isMissing = (value: unknown) => (value ?? '') === ''

function reminderProblem(parts: Partial<Reminder>[]): string {
  if (!parts.some(part => part.isAdvance || part.isOverdue)) return '请完善配置项'
  const problems = parts.flatMap(part => [
    part.isAdvance && isMissing(part.advanceDays) && '请输入提前天数',
    part.isOverdue && isMissing(part.overDuedays) && '请输入逾期天数',
  ])
  return problems.find(Boolean) || ''
}

function accountProblem({ enableSpecialConfig, specialConfig = [], ...settings }: RuleSettings): string {
  if (!enableSpecialConfig) return ''
  if (isMissing(settings.monthWaterUseAllow)) return '请设置水费可用额度'
  if (isMissing(settings.monthElecUseAllow)) return '请设置电费可用额度'
  return specialConfig.some(house => isMissing(house.waterAllow) || isMissing(house.elecAllow)) ? '请完善数据' : ''
}

/** What its settings still lack; they count only while it is on and has settings of its own. */
export function ruleProblem({ onOff, operationConfig, form, days, settings }: AutoRule): string {
  if (!onOff || !operationConfig) return ''
  if (form === 'reminders') return reminderProblem([settings.renter ?? {}, settings.housekeeper ?? {}])
  if (form === 'account') return accountProblem(settings)
  if (isMissing(settings[days!])) return form === 'expiry' ? '设置必填项' : '设置逾期天数'
  return settings.isAllFeeSubject === 0 && !settings.feeSubjectList?.length ? '请选择指定费用科目' : ''
}

function reminderText(whom: string, part: Partial<Reminder> = {}): string {
  const times = [part.isAdvance && `提前${part.advanceDays}天`, part.isOverdue && `逾期${part.overDuedays}天`]
  return times.some(Boolean) ? `${times.filter(Boolean).join('、')}提醒${whom}` : ''
}

/** Its settings in a line. */
export function ruleText(rule: AutoRule): string {
  const { form, days, settings } = rule
  if (!rule.operationConfig) return '按公司配置执行'
  if (ruleProblem(rule)) return '待完善'
  if (form === 'account') return settings.autoPowerOff ? '余额不足时自动断水断电' : '余额不足时仅提醒'
  if (form === 'reminders')
    return [reminderText('租客', settings.renter), reminderText('管家', settings.housekeeper)]
      .filter(Boolean)
      .join('；')
  if (form === 'expiry') return `到期${settings[days!]}天后执行`
  const subjects = settings.isAllFeeSubject ? '任一费用' : settings.feeSubjectList!.map(({ name }) => name).join('、')
  return `${subjects}逾期${settings[days!]}天后执行`
}
