import { pickFeeSubjects } from '@/areas/fees/flows/subjects'
import {
  noticeChannels,
  type AutoRule,
  type HouseAllowance,
  type Reminder,
  type RuleSettings,
} from '@/areas/tenantContracts/rules/autoRules'
import type { Column } from '@/components/configured/columns'
import { pickSeveral } from '@/components/pickers/pick'

const days = { type: 'number', unit: '天', limits: { dot: 0, max: 365 }, required: true } as const
const choice = (...names: string[]) => ({ type: 'choice', options: names.map((name, id) => ({ id, name })) }) as const
const frequency = { name: '提醒频率', ...choice('每天提醒', '仅一次') }

async function chooseChannels(reminder: Reminder) {
  const list = noticeChannels.map(({ id, name }) => ({ id: String(id), name }))
  const picked = await pickSeveral({ title: '通知方式', list, checkIdList: reminder.noticeType.map(String) })
  if (picked?.length) reminder.noticeType = picked.map(({ id }) => Number(id))
}

export const reminderColumns: Column<Reminder>[] = [
  { prop: 'isAdvance', name: '应收日前提醒', type: 'toggle' },
  { prop: 'advanceDays', name: '提前天数', ...days, isShow: ({ isAdvance }) => isAdvance },
  { prop: 'advanceSendOnce', ...frequency, isShow: ({ isAdvance }) => isAdvance },
  { prop: 'isOverdue', name: '逾期后提醒', type: 'toggle' },
  { prop: 'overDuedays', name: '逾期天数', ...days, isShow: ({ isOverdue }) => isOverdue },
  { prop: 'dueSendOnce', ...frequency, isShow: ({ isOverdue }) => isOverdue },
  {
    prop: 'noticeType',
    name: '通知方式',
    type: 'link',
    isShow: ({ isAdvance, isOverdue }) => isAdvance || isOverdue,
    text: ({ noticeType }) =>
      noticeChannels.flatMap(({ id, name }) => (noticeType.includes(id) ? name : [])).join('、'),
    click: chooseChannels,
  },
]

async function chooseSubjects(settings: RuleSettings) {
  const stored = settings.feeSubjectList
  const picked = await pickFeeSubjects(
    stored?.map(({ id }) => id),
    { stored },
  )
  if (picked) settings.feeSubjectList = picked.map(({ id, name }) => ({ id, name }))
}

const cutsOff = ({ autoPowerOff }: RuleSettings) => autoPowerOff
const asksAllowances = ({ enableSpecialConfig }: RuleSettings) => !!enableSpecialConfig

/** An account may run into debt before anything is done about it. */
const balance = { type: 'money', signed: true } as const

const accountColumns: Column<RuleSettings>[] = [
  { prop: 'noticeMethod', name: '通知方式', type: 'choice', options: noticeChannels },
  { prop: 'elecNoticeQuota', name: '电费提醒余额', ...balance },
  { prop: 'waterNoticeQuota', name: '水费提醒余额', ...balance },
  { prop: 'autoPowerOff', name: '余额不足自动断水断电', type: 'toggle' },
  { prop: 'elecPowerOffQuota', name: '断电余额', ...balance, isShow: cutsOff },
  { prop: 'waterPowerOffQuota', name: '断水余额', ...balance, isShow: cutsOff },
  { prop: 'monthElecUseAllow', name: '每月电费可用额度', type: 'money', required: asksAllowances },
  { prop: 'monthWaterUseAllow', name: '每月水费可用额度', type: 'money', required: asksAllowances },
  { prop: 'enableSpecialConfig', name: '按房源单独设置额度', type: 'toggle' },
]

export const allowanceColumns: Column<HouseAllowance>[] = [
  { prop: 'elecAllow', name: '电费可用额度', type: 'money', required: true },
  { prop: 'waterAllow', name: '水费可用额度', type: 'money', required: true },
]

/** The rows of every rule but the reminders, which has a section for each recipient. */
export function settingColumns({ form, days: prop }: AutoRule): Column<RuleSettings>[] {
  if (!prop) return form === 'account' ? accountColumns : []
  if (form === 'expiry') return [{ prop, name: '到期天数', ...days }]
  return [
    { prop, name: '逾期天数', ...days },
    { prop: 'isAllFeeSubject', name: '费用科目', ...choice('指定科目', '全部科目') },
    {
      prop: 'feeSubjectList',
      name: '指定费用科目',
      type: 'link',
      required: true,
      isShow: ({ isAllFeeSubject }) => isAllFeeSubject === 0,
      text: ({ feeSubjectList = [] }) => feeSubjectList.map(({ name }) => name).join('、'),
      click: chooseSubjects,
    },
  ]
}

export const modeColumns: Column<AutoRule>[] = [
  { prop: 'operationConfig', name: '配置方式', ...choice('按公司配置', '本合同单独配置') },
]
