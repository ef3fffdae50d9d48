import { formatPeriod } from '@/core/date'
import type { HeldMarks, Mark } from '@/core/marks'
import { buildMenu, isOneOf, type MenuEntry } from '@/core/menu'
import { isGoodPhone } from '@/core/phone'
import type { DeviceReport, DeviceTerm, OrderedDevice, Reporter, UsableContract } from '../api'
import { ReportStatus } from '../codes'

export type ReportOperation = 'contract' | 'withdraw' | 'resubmit' | 'void' | 'delete'

type State = Pick<DeviceReport, 'status'>
const isIn =
  (...states: ReportStatus[]) =>
  ({ status }: State) =>
    isOneOf(status, ...states)

const entries: readonly MenuEntry<State, ReportOperation>[] = [
  {
    type: 'contract',
    name: '查看合同',
    icon: 'file-text',
    sort: 1,
    marks: ['mk_smartdevice_reportingInstallation_cksbht'],
  },
  {
    type: 'withdraw',
    name: '撤回',
    icon: 'undo-2',
    sort: 2,
    marks: ['mk_smartdevice_reportingInstallation_ch'],
    when: isIn(ReportStatus.pending),
  },
  {
    type: 'resubmit',
    name: '重新提交',
    icon: 'send',
    sort: 3,
    marks: ['mk_smartdevice_reportingInstallation_cxtj'],
    when: isIn(ReportStatus.withdraw),
  },
  {
    type: 'void',
    name: '作废',
    icon: 'ban',
    sort: 4,
    marks: ['mk_smartdevice_reportingInstallation_zf'],
    when: isIn(ReportStatus.pending, ReportStatus.withdraw),
  },
  {
    type: 'delete',
    name: '删除',
    icon: 'trash-2',
    sort: 5,
    marks: ['mk_smartdevice_reportingInstallation_sc'],
    when: isIn(ReportStatus.invalid),
  },
]

/** Whoever may do anything with reports sees them. */
export const reportMarks: readonly Mark[] = [
  'mk_smartdevice_reportingInstallation_tjbzsq',
  ...entries.flatMap(({ marks = [] }) => marks),
]

export const reportOperations = (report: State, marks: HeldMarks) => buildMenu(entries, report, marks)

export const reporterRules = [
  { field: 'reporterName', message: '请输入报装人姓名！' },
  { field: 'reporterPhone', message: '请输入报装人电话！' },
  {
    field: 'reporterPhone',
    message: '手机号码输入错误!',
    test: ({ reporterPhone }: Reporter) => isGoodPhone(reporterPhone),
  },
] as const

export const reporterOf = ({ reporterName, reporterPhone }: Reporter): string => `${reporterName}-${reporterPhone}`
export const describeDevices = (devices: readonly OrderedDevice[]): string =>
  devices.map(({ name, num }) => `${name}*${num}`).join('、')
export const termOf = ({ beginTime, endTime, signPeriod }: DeviceTerm): string =>
  formatPeriod(beginTime, endTime, { separator: '~' }) + (signPeriod && `(${signPeriod})`)

/** How many rooms can still be reported from the contract. */
export const roomsLeft = ({ includeRooms, reportedRooms = 0 }: UsableContract): number =>
  Math.max(includeRooms - reportedRooms, 0)

/** How the stages of a device contract are paid. */
export const paymentTips = [
  '总价按房间数计算，平均分到各期。',
  '自动分账：到期从租金收款中扣除；人工付款：请在应付日期前转账。',
]

/** The invitation that a scanned link names. */
export const invitationIn = (link: string): string => /[?&]id=([^?&=#]*)/.exec(link)?.[1] ?? ''
