import { watch } from 'vue'
import { loadCode } from '@/core/loadCode'
import { HOME, isRoute, LOGIN, open, openPlace, relaunch, topScreen } from '@/core/navigation'
import { session } from '@/core/session'
import { storage } from '@/core/storage'
import { parseJsonSafe } from '@/core/text'
import { readPushMessage } from '../api'
import type { MessageTarget } from './places'

const KEY = 'pushMessageRedirectUrl'

/** What has opened last, on which screen. Where the session proves to have lapsed there, it opens again after the sign-in. */
let opened: { message: MessageTarget; screenId?: string } | undefined
function keepOpened(isSignedIn: boolean): void {
  if (!isSignedIn && opened && opened.screenId === topScreen.value?.id) storage.set(KEY, opened.message)
  opened = undefined
}
// While the screens still stand.
watch(session.isSignedIn, keepOpened, { flush: 'sync' })

/** It may come as the text of a text. */
function readRecord(value: unknown): Record<string, unknown> {
  const record = parseJsonSafe<Record<string, unknown> | string>(value, {})
  return typeof record === 'string' ? readRecord(record) : record
}

/** Reads what a message carries, whether its parts came as records or as their JSON text. */
export function readTarget(message: unknown): MessageTarget {
  const payload = readRecord(message)
  const extra = payload.extraParam ? readRecord(payload.extraParam) : payload
  // What is empty may come as null, or as an empty text.
  const text = (value: unknown) => ((value ?? '') === '' ? undefined : String(value))
  return {
    id: text(extra.id || payload.id || extra.bizId) ?? '',
    bizId: text(extra.bizId),
    subType: Number(payload.pushMsgSubType || payload.subType || extra.pushMsgSubType) || 0,
    scene: Number(extra.bizScene || payload.bizScene) || 0,
    type: text(extra.type),
    title: text(extra.title),
    auditInstanceId: text(extra.auditInstanceId),
    pushMsgType: text(extra.pushMsgType),
    source: text(extra.source),
    msgId: text(payload.messageId || extra.msgId),
    tenantId: text(payload.tenantId || extra.tenantId),
  }
}

/** For what the employee opens: as a guest of one approval nobody could read another record. */
export function leaveVisit(): void {
  if (!session.isGuest()) return
  session.endVisit()
  relaunch(session.isSignedIn.value ? HOME : LOGIN)
}

/** The user tapped a notification: its record opens now, or after the sign-in. Until then it waits in storage. */
export const followNotification = (payload: unknown): void => followMessage(readTarget(payload))

export function followMessage(message: MessageTarget): void {
  storage.set(KEY, message)
  leaveVisit()
  if (session.isSignedIn.value) void resumePush()
  else if (topScreen.value?.route !== LOGIN) void open(LOGIN)
}

/** Opens what a tapped notification is waiting for, on top of the present screen, once somebody is signed in. */
export async function resumePush(): Promise<void> {
  if (!session.isSignedIn.value || session.isGuest()) return
  const message = storage.get<MessageTarget>(KEY)
  storage.remove(KEY)
  const place = message && (await loadCode(() => import('./places')))?.placeOfMessage(message, 'push')
  if (!place) return
  if (!session.isSignedIn.value) return storage.set(KEY, message)
  const { id, subType, tenantId, msgId } = message
  // The way to another enterprise asks where a form is open, switches, and follows the message again.
  if (tenantId && tenantId !== String(session.employee.value?.authCode))
    return void open('pages/message/messageroute', { id, pushMsgSubType: subType, tenantId }, message)
  void openPlace(place)
  if (!isRoute(place.route)) return
  opened = { message, screenId: topScreen.value?.id }
  if (msgId) void markRead(msgId)
}

async function markRead(id: string): Promise<void> {
  await readPushMessage({ id }, { silent: true }).catch(() => {})
}
