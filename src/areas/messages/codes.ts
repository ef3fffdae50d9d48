export const MessageType = {
  wallet: 1,
  bill: 2,
  contract: 3,
  house: 4,
  clue: 5,
  workorder: 6,
  workflow: 7,
  smartDevice: 8,
  systemBulletin: 9,
  at: 11,
} as const

/** In the order of the message centre. Those with a `subject` can be passed on to WeChat. */
export const messageTypes: readonly { value: number; label: string; name: string; subject?: string }[] = [
  { value: MessageType.wallet, label: '钱包', name: '钱包消息', subject: '钱包' },
  { value: MessageType.bill, label: '账单', name: '账务消息', subject: '账务' },
  { value: MessageType.contract, label: '合约', name: '合约消息', subject: '合约' },
  { value: MessageType.house, label: '房源', name: '房源消息', subject: '房源' },
  { value: MessageType.clue, label: '线索', name: '线索消息', subject: '线索' },
  { value: MessageType.workorder, label: '工单', name: '工单消息', subject: '工单' },
  { value: MessageType.workflow, label: '审批', name: '审批消息', subject: '审批' },
  { value: MessageType.smartDevice, label: '智能设备', name: '智能设备消息', subject: '智能设备' },
  { value: MessageType.at, label: '@我', name: '@我' },
  { value: MessageType.systemBulletin, label: '系统消息', name: '系统消息' },
]

export const messageTypeName = (type: unknown): string =>
  messageTypes.find(({ value }) => value === Number(type))?.name ?? '所有消息'

/** The sub-types of system messages. */
export const NoticeSubType = { bulletin: 91, platform: 93, todo: 94 } as const
