import { buildSettings } from '@/core/settings'
import { attempt, isPhone, onPhone, phoneSystem, type PlatformResult } from './result'

/** Tells when the app comes to the front and when it goes to the back. */
export function onAppVisibility(handler: (visible: boolean) => void): void {
  if (isPhone)
    void import('@capacitor/app').then(({ App }) => App.addListener('appStateChange', state => handler(state.isActive)))
  else document.addEventListener('visibilitychange', () => handler(document.visibilityState === 'visible'))
}

/**
 * Many phones ask first whether the app may open another one. Who says no has seen the app all the time, and only
 * Capacitor's two events tell of it.
 */
const COMING_AND_GOING = ['visibilitychange', 'pause', 'resume']

/** Ends when the user is back from another app, such as the phone's settings, and has stayed for so many ms. */
export function returnToApp(stay = 0): Promise<void> {
  return new Promise(resolve => {
    let timer: ReturnType<typeof setTimeout> | undefined
    function look({ type }: Event) {
      clearTimeout(timer)
      if (type !== 'pause' && document.visibilityState === 'visible') timer = setTimeout(end, stay)
    }
    function end() {
      for (const event of COMING_AND_GOING) document.removeEventListener(event, look)
      resolve()
    }
    for (const event of COMING_AND_GOING) document.addEventListener(event, look)
  })
}

/** The key that Android phones have; browsers step back by their history. */
export function onBackKey(handler: () => void): void {
  if (isPhone) void import('@capacitor/app').then(({ App }) => App.addListener('backButton', handler))
}

const OWN_LINK = /^rental:\/*/i

/**
 * A link of the app's own kind ("rental://pages/bill/billDetail?id=1") was opened; the handler gets its path.
 * The link by which WeChat leads back comes here too, and is none of them.
 */
export function onAppLink(handler: (path: string) => void): void {
  if (!isPhone) return
  void import('@capacitor/app').then(({ App }) =>
    App.addListener('appUrlOpen', ({ url }) => OWN_LINK.test(url) && handler(url.replace(OWN_LINK, ''))),
  )
}

const schemeOf = (url: string) => new URL(url, location.href).protocol

const schemes = ['http:', 'https:', 'tel:', 'geo:', 'maps:', 'weixin:']

/** Hands an address to the system: a web page, a phone number, a map, another app. No other kind is opened, such as code. */
export const openUrl = (url: string): Promise<PlatformResult> =>
  attempt(async () => {
    if (![...schemes, schemeOf(buildSettings.signPlugin)].includes(schemeOf(url)))
      throw new Error(`The app opens no ${url}`)
    if (isPhone) {
      const { AppLauncher } = await import('@capacitor/app-launcher')
      const { completed } = await AppLauncher.openUrl({ url })
      if (!completed) throw new Error(`Nothing opens ${url}`)
    } else if (/^https?:/.test(url)) window.open(url, '_blank', 'noopener')
    else location.assign(url)
  })

/** Shows a web page over the app, in a view of the iPhone's own that knows nothing of the app. Ends when the user closes it. */
export const visitPage = (url: string): Promise<PlatformResult> =>
  attempt(async () => {
    const { Browser } = await import('@capacitor/browser')
    let close = () => {}
    const closed = new Promise<void>(resolve => (close = resolve))
    const listener = await Browser.addListener('browserFinished', close)
    try {
      await Browser.open({ url })
      await closed
    } finally {
      void listener.remove()
    }
  })

/**
 * Opens a number in the phone's dialler; nothing without a number. Of several, and of one with an extension
 * ("0571-88888888转801"), it is the first. An iPhone takes no address with a space in it.
 */
export function callPhone(number: string | null | undefined): void {
  const [first = ''] = (number ?? '').split(/[/、,，;；转]/)
  const dialled = first.replace(/[^\d+-]/g, '')
  if (dialled) void openUrl(`tel:${dialled}`)
}

/** Leads to what the user allows the app. Ends when they are back. */
export const visitAppSettings = (): Promise<PlatformResult> =>
  onPhone(async () => {
    const { NativeSettings, AndroidSettings, IOSSettings } = await import('capacitor-native-settings')
    const isBack = returnToApp()
    await NativeSettings.open({ optionAndroid: AndroidSettings.ApplicationDetails, optionIOS: IOSSettings.App })
    // Android has answered only now that they are back, an iPhone at once.
    if (phoneSystem === 'ios') await isBack
  })

/**
 * Leaves for the phone's own home screen. The app stays in memory, so it is back at once; `forGood`, it starts anew. iPhones
 * leave that to the user.
 */
export function exitApp(forGood = false): void {
  void onPhone(async () => (await import('@capacitor/app')).App[forGood ? 'exitApp' : 'minimizeApp']())
}
