import type { Mark } from '@/core/marks'
import { readPushMessage } from '../api'
import { toast } from '@/core/feedback'
import { openPlace } from '@/core/navigation'
import { isOk } from '@/core/request'
import { hasMark } from '@/core/session'
import { placeOfMessage } from './places'
import { readTarget } from './task'

export interface MessageRecord {
  id: string
  /** 0 while unread. */
  isRead: 0 | 1
  subType: number
  /** JSON text of what the message is about. */
  extraParam: string
}

const guarded: { subTypes: number[]; mark: Mark; refusal: string }[] = [
  { subTypes: [301], mark: 'mk_contract_tenant_ck', refusal: '暂无此租客合同查看权限' },
  { subTypes: [87, 89, 137], mark: 'mk_smartDevices_water_ck', refusal: '暂无查看水表资源权限' },
]
const FAILED_INVOICE = 112

/** Opens what a message of the message centre is about. True when the message counts as read from now on. */
export async function openMessage(message: MessageRecord): Promise<boolean> {
  // The message opens at once, whatever comes of this.
  const reading = message.isRead === 0 ? readPushMessage({ id: message.id }).catch(() => undefined) : undefined
  const refusal = guarded.find(({ subTypes, mark }) => subTypes.includes(message.subType) && !hasMark(mark))?.refusal
  if (refusal) toast(refusal)
  else if (message.subType === FAILED_INVOICE) toast('请前往电脑端查看开票失败原因')
  else {
    const target = readTarget({ ...message, id: undefined })
    const place = placeOfMessage({ ...target, msgId: target.msgId ?? message.id }, 'list')
    if (place) void openPlace(place)
  }
  return !reading || isOk(await reading)
}
