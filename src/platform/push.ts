import { attempt, done, isPhone, onPhone, phoneSystem, type PlatformResult } from './result'

/** A message as it arrived: what it is about is a record, or the JSON text of one. */
export interface PushMessage {
  title?: string
  content?: string
  payload?: unknown
}

export interface PushHandlers {
  /** The user tapped a notification, also the one that started the app. */
  click(payload: unknown): void
  /** A message arrived while the app is in front; the system shows nothing by itself then. */
  receive(message: PushMessage): void
}

let handlers: PushHandlers | undefined

let clientId = ''
let asking: Promise<string> | undefined

let listening: Promise<unknown> | undefined
let settle = (_id: string) => {}

/** An id that comes late, or is changed by the service, is there for the next who asks. */
async function register(): Promise<string> {
  const { PushNotifications } = await import('@capacitor/push-notifications')
  const answer = new Promise<string>(resolve => (settle = resolve))
  await (listening ??= Promise.all([
    PushNotifications.addListener('registration', ({ value }) => settle((clientId = value))),
    PushNotifications.addListener('registrationError', () => settle('')),
  ]))
  await PushNotifications.register()
  return answer
}

const emptyAfter = (ms: number) => new Promise<string>(resolve => setTimeout(resolve, ms, ''))

/**
 * The id that push messages reach this device by; empty when the phone doesn't tell it in time. The gateway hears of it with a
 * sign-in only, so one that comes later is of use from the next sign-in on.
 */
export function getPushClientId(timeout = 2000): Promise<string> {
  if (clientId || !isPhone) return Promise.resolve(clientId)
  asking ??= Promise.race([register().catch(() => ''), emptyAfter(timeout)]).finally(() => (asking = undefined))
  return asking
}

export function listenForPush(next: PushHandlers): void {
  handlers = next
  if (isPhone) void attempt(listenOnPhone)
}

/** How Android's settings list the messages. At this importance they also slide in over the app. */
const channel = { id: 'messages', name: '消息', importance: 4, vibration: true } as const

async function listenOnPhone(): Promise<void> {
  const { LocalNotifications } = await import('@capacitor/local-notifications')
  if (phoneSystem === 'android') await LocalNotifications.createChannel(channel)
  await LocalNotifications.addListener('localNotificationActionPerformed', ({ notification }) =>
    handlers?.click(notification.extra),
  )
  // Throws where no push service is set up.
  const { PushNotifications } = await import('@capacitor/push-notifications')
  const payloadOf = (data: { payload?: unknown } | undefined) => data?.payload ?? data
  await PushNotifications.addListener('pushNotificationActionPerformed', ({ notification }) =>
    handlers?.click(payloadOf(notification.data)),
  )
  await PushNotifications.addListener('pushNotificationReceived', ({ title, body, data }) =>
    handlers?.receive({ title: title || data?.title, content: body || data?.content, payload: payloadOf(data) }),
  )
}

/** Shows a notification of the app's own; tapping it is a click like any other. */
export async function showNotification({ title = '', content = '', payload }: PushMessage): Promise<PlatformResult> {
  if (!isPhone) return showBanner(`${title}\n${content}`, () => handlers?.click(payload))
  return attempt(async () => {
    const { LocalNotifications } = await import('@capacitor/local-notifications')
    const id = Date.now() % 2 ** 31
    // Inexact: otherwise Android leads the user into its settings for alarms.
    const manner = { channelId: channel.id, isExactNotification: false }
    await LocalNotifications.schedule({ notifications: [{ id, title, body: content, extra: payload, ...manner }] })
  })
}

async function showBanner(message: string, onTap: () => void): Promise<PlatformResult> {
  const [{ showNotify, closeNotify }] = await Promise.all([import('vant/es/notify'), import('vant/es/notify/style')])
  showNotify({
    message,
    color: '#fff',
    background: 'var(--themeColor)',
    duration: 5000,
    onClick() {
      closeNotify()
      onTap()
    },
  })
  return done(undefined)
}

/** The number on the app's icon. The plugin would ask for the leave to show that, and for nothing else. */
export function setBadge(count: number): void {
  void onPhone(async () => {
    const { LocalNotifications } = await import('@capacitor/local-notifications')
    if ((await LocalNotifications.checkPermissions()).display !== 'granted') return
    await (await import('@capawesome/capacitor-badge')).Badge.set({ count })
  })
}

/** Whether the user lets the app show notifications; who was never asked is asked by the system now. */
export const askForNotifications = (): Promise<PlatformResult<'allowed' | 'refused' | 'refusedNow'>> =>
  onPhone(async () => {
    const { LocalNotifications } = await import('@capacitor/local-notifications')
    const { display } = await LocalNotifications.checkPermissions()
    if (display === 'granted') return 'allowed'
    if (display === 'denied') return 'refused'
    return (await LocalNotifications.requestPermissions()).display === 'granted' ? 'allowed' : 'refusedNow'
  })

export const openNotificationSettings = (): Promise<PlatformResult> =>
  onPhone(async () => {
    const { NativeSettings, AndroidSettings, IOSSettings } = await import('capacitor-native-settings')
    const { status } = await NativeSettings.open({
      optionAndroid: AndroidSettings.AppNotification,
      optionIOS: IOSSettings.App,
    })
    if (!status) throw new Error('The settings did not open')
  })

/** Browsers get no push messages. In trial and development builds the console can play one: `injectPush('click', { … })`. */
export function injectPush(type: keyof PushHandlers, message: PushMessage): void {
  if (type === 'click') handlers?.click(message.payload)
  else handlers?.receive(message)
}

declare global {
  interface Window {
    injectPush?: typeof injectPush
  }
}

if (import.meta.env.MODE !== 'production') window.injectPush = injectPush
