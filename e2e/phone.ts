// The built app in the web view of a phone: the real bridge script of the installed Capacitor, the plugins as their native
// sources announce them, and a stand-in for the native side. It shows what the app asks of a phone and how it takes the
// answers; it can't show that a native build works.
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import http from 'node:http'
import type { Page, Route } from '@playwright/test'
import { test as base } from './app'

export type System = 'android' | 'ios'
type Options = Record<string, never> & { eventName?: string; callbackId?: string }
type Fire = (plugin: string, event: string, data?: object) => void
/** What the native side answers, or does. A thrown error's `code` is the plugin's own. */
export type Answer = object | ((options: never, fire: Fire) => unknown)

export interface Phone {
  /** Every call to the native side. */
  calls: { name: string; options: Record<string, unknown> }[]
  callsOf(name: string): Record<string, unknown>[]
  /** By "Plugin.method"; flows change them as they need. */
  answers: Record<string, Answer>
  /** An event of the native side, such as a tapped notification. */
  fire: Fire
  /** Runs before the app's own code from the next load on, such as to take away what an old web view lacks. */
  before(script: string): Promise<unknown>
}

/** The app's calls leave by the native side only when they go to another origin, so the build's gateway gets one. */
const GATEWAY = 'http://gateway.test'
const BUILD_SETTINGS = 'VITE_API_KEY:'
const settings = { VITE_GATEWAY_URL: `${GATEWAY}/gateway`, VITE_WECHAT_APP_ID: 'wx1' }

const bridges = {
  android: 'node_modules/@capacitor/android/capacitor/src/main/assets/native-bridge.js',
  ios: 'node_modules/@capacitor/ios/Capacitor/Capacitor/assets/native-bridge.js',
}

interface Method {
  name: string
  rtype?: 'callback' | 'promise'
}

const kindOf = (text = ''): Method['rtype'] =>
  /callback/i.test(text) ? 'callback' : /none/i.test(text) ? undefined : 'promise'

/** Every plugin has these, whether or not it declares them. */
const usual: Method[] = [
  { name: 'addListener', rtype: 'callback' },
  { name: 'removeListener' },
  ...['removeAllListeners', 'checkPermissions', 'requestPermissions'].map(name => ({
    name,
    rtype: 'promise' as const,
  })),
]

const readers = {
  android(text: string, file: string) {
    if (!/@CapacitorPlugin/.test(text) || !/extends Plugin|: Plugin\(\)/.test(text)) return
    const name = /@CapacitorPlugin[^{]{0,300}?name\s*=\s*"(\w+)"/.exec(text)?.[1]
    const methods = text.matchAll(/@PluginMethod\s*(\([^)]*\))?[\s\S]{0,80}?(?:public\s+void|fun)\s+(\w+)/g)
    return {
      name: name ?? file.replace(/^.*\/|\.\w+$/g, ''),
      methods: [...methods].map(([, kind, method = '']) => ({ name: method, rtype: kindOf(kind) })),
    }
  },
  ios(text: string) {
    const name = /jsName = "(\w+)"/.exec(text)?.[1]
    if (!name) return
    const [list = ''] = text.slice(text.indexOf('pluginMethods')).split(/\n\s*\]/)
    const methods = list.matchAll(/(?:name: "|#selector\((?:\w+\.)?)(\w+)(?:"\)?,\s*returnType: (\w+))?/g)
    return { name, methods: [...methods].map(([, method = '', kind]) => ({ name: method, rtype: kindOf(kind) })) }
  },
}

const known: Partial<Record<System, object[]>> = {}

/** The plugins' names and methods, from their Java, Kotlin or Swift sources. */
function pluginsOf(system: System): object[] {
  const { dependencies } = JSON.parse(readFileSync('package.json', 'utf8')) as { dependencies: object }
  const places = [...Object.keys(dependencies), `@capacitor/${system}`].flatMap(name =>
    [system, 'capacitor', 'Capacitor'].map(folder => `node_modules/${name}/${folder}`),
  )
  return (known[system] ??= places.filter(existsSync).flatMap(folder =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' })
      .filter(file => /\.(java|kt|swift)$/.test(file) && !/[Tt]est/.test(file))
      .flatMap(file => readers[system](readFileSync(`${folder}/${file}`, 'utf8'), file) ?? [])
      .map(({ name, methods }) => ({
        name,
        methods: [...methods, ...usual.filter(one => !methods.some(method => method.name === one.name))],
      })),
  ))
}

interface NativeRequest {
  url: string
  method?: string
  headers?: Record<string, string>
  data?: unknown
  dataType?: string
}

function ask(url: string, method = 'GET', headers: http.OutgoingHttpHeaders = {}, body?: Buffer) {
  return new Promise<{ status: number; headers: Record<string, string>; body: Buffer }>((resolve, reject) => {
    const request = http.request(url, { method, headers }, response => {
      const parts: Buffer[] = []
      response.on('data', (part: Buffer) => parts.push(part))
      response.on('error', reject)
      response.on('end', () => {
        const names = Object.entries(response.headers).map(([name, value]) => [name, String(value)])
        resolve({ status: response.statusCode!, headers: Object.fromEntries(names), body: Buffer.concat(parts) })
      })
    })
    request.on('error', reject)
    request.end(body)
  })
}

interface FormPart {
  key: string
  value: string
  type: string
  fileName?: string
  contentType?: string
}

/** Android writes the parts' headers byte by byte, which spoils what isn't Latin. */
function writeForm(system: System, parts: FormPart[], boundary: string): Buffer {
  const line = (text: string) => Buffer.from(text, system === 'ios' ? 'utf8' : 'latin1')
  return Buffer.concat([
    ...parts.flatMap(({ key, value, type, fileName, contentType }) => [
      line(`--${boundary}\r\nContent-Disposition: form-data; name="${key}"`),
      line(type === 'base64File' ? `; filename="${fileName}"\r\nContent-Type: ${contentType}\r\n\r\n` : '\r\n\r\n'),
      Buffer.from(value, type === 'base64File' ? 'base64' : 'utf8'),
      line('\r\n'),
    ]),
    line(`--${boundary}--\r\n`),
  ])
}

/** A request that the bridge has taken out of the web view. */
async function sendNatively(system: System, { url, method, headers = {}, data, dataType }: NativeRequest) {
  const sent = Object.fromEntries(Object.entries(headers).map(([name, value]) => [name.toLowerCase(), value]))
  delete sent['content-length']
  let body: Buffer | undefined
  if (dataType === 'formData') {
    sent['content-type'] = 'multipart/form-data; boundary=phone'
    body = writeForm(system, data as FormPart[], 'phone')
  } else if (dataType === 'file') body = Buffer.from(data as string, 'base64')
  else if (data !== undefined && data !== null)
    body = Buffer.from(typeof data === 'string' ? data : JSON.stringify(data))
  const reply = await ask(url, method, sent, body)
  const names = Object.entries(reply.headers).map(([name, value]) => [
    name.replace(/(^|-)\w/g, letter => letter.toUpperCase()),
    value,
  ])
  const text = reply.body.toString()
  const isJson = reply.headers['content-type']?.includes('application/json')
  return { status: reply.status, headers: Object.fromEntries(names), url, data: isJson ? JSON.parse(text) : text }
}

const refusal = (message: string, code = '') => Object.assign(new Error(message), { code })
export { refusal }

const MB = 1024 * 1024

/**
 * The files of a phone by their ending, with their size in MB. The plug-in's newer calls hand them over as they are, its older
 * ones write a photo as a JPEG of the quality that was asked for: ".jpeg" here.
 */
const kinds = {
  HEIC: { contentType: 'image/heic', size: 2 },
  jpg: { contentType: 'image/jpeg', size: 6 },
  jpeg: { contentType: 'image/jpeg', size: 3 },
  mp4: { contentType: 'video/mp4', size: 1 },
}

/** What follows a JPEG's end is no part of the picture. */
function fileOf(ending: string, picture: Buffer) {
  const { contentType, size } = kinds[ending as keyof typeof kinds] ?? kinds.jpg
  const start = contentType === 'image/jpeg' ? picture : Buffer.from(ending)
  return { contentType, body: Buffer.concat([start, Buffer.alloc(size * MB)]) }
}

/** An iPhone names a file by its address, Android by its path. */
const chosen = (system: System, path: string) => ({
  uri: system === 'ios' ? `file://${encodeURI(path)}` : path,
  webPath: `/_capacitor_file_${system === 'ios' ? encodeURI(path) : path}`,
})

function camera(system: System, picture: Buffer): Record<string, Answer> {
  const own = chosen(system, system === 'ios' ? '/DCIM/IMG_0001.HEIC' : '/DCIM/IMG_0001.jpg')
  const video = chosen(system, '/Documents/上门视频 100%.mp4')
  const written = chosen(system, '/tmp/photo-1.jpeg')
  const dataUrl = `data:image/jpeg;base64,${fileOf('jpeg', picture).body.toString('base64')}`
  return {
    'Camera.takePhoto': system === 'ios' ? written : own,
    'Camera.recordVideo': video,
    'Camera.chooseFromGallery': ({ mediaType }: { mediaType: number }) => ({
      results: [mediaType === 1 ? video : own],
    }),
    'Camera.getPhoto': ({ resultType }: { resultType: string }) => (resultType === 'dataUrl' ? { dataUrl } : written),
    'Camera.pickImages': { photos: [written] },
  }
}

/** A phone on which everything is allowed and works. */
function usualAnswers(system: System, origin: () => string): Record<string, Answer> {
  // Whoever uses it has been through the first start.
  const plain = new Map([['device.hasAgreed', 'true']])
  const secret = new Map<string, string>()
  const isIos = system === 'ios'
  return {
    'Preferences.keys': () => ({ keys: [...plain.keys()] }),
    'Preferences.get': ({ key }: { key: string }) => ({ value: plain.get(key) ?? null }),
    'Preferences.set': ({ key, value }: { key: string; value: string }) => void plain.set(key, value),
    'Preferences.remove': ({ key }: { key: string }) => void plain.delete(key),
    'SecureStorage.internalGetItem': (one: { prefixedKey: string }) => ({ data: secret.get(one.prefixedKey) ?? null }),
    'SecureStorage.internalSetItem': (one: { prefixedKey: string; data: string }) =>
      void secret.set(one.prefixedKey, one.data),
    'SecureStorage.internalRemoveItem': (one: { prefixedKey: string }) => ({ success: secret.delete(one.prefixedKey) }),
    'Device.getId': { identifier: 'phone-1' },
    'Device.getInfo': { model: 'phone', platform: system, operatingSystem: system, osVersion: '15', manufacturer: '' },
    'App.getInfo': { name: 'App', id: 'com.example.rental', build: '523', version: '5.2.3' },
    'App.getLaunchUrl': {},
    'App.minimizeApp': {},
    'App.exitApp': {},
    'Geolocation.requestPermissions': { location: 'granted', coarseLocation: 'granted' },
    'LocalNotifications.createChannel': {},
    'LocalNotifications.checkPermissions': { display: 'granted' },
    'PushNotifications.register': (_: object, fire: Fire) =>
      fire('PushNotifications', 'registration', { value: 'push-1' }),
    'LocalNotifications.schedule': ({ notifications }: { notifications: object[] }) => ({ notifications }),
    'Badge.set': {},
    'Haptics.impact': {},
    'Keyboard.setAccessoryBarVisible': {},
    'AppLauncher.openUrl': { completed: true },
    'Browser.open': {},
    'Filesystem.downloadFile': ({ path }: { path: string }) => ({ path: `/cache/${path}` }),
    'Filesystem.mkdir': {},
    'Filesystem.rmdir': {},
    'Filesystem.deleteFile': {},
    'Filesystem.getUri': ({ path }: { path: string }) => ({ uri: `file:///cache/${path}` }),
    'Media.getAlbums': { albums: [{ name: '管家', identifier: '/albums/管家' }] },
    'Media.saveVideo': {},
    'FileViewer.openDocumentFromLocalPath': {},
    'FileViewer.openDocumentFromUrl': {},
    'CapacitorWechat.initialize': {},
    'CapacitorWechat.isInstalled': { installed: true },
    'CapacitorHttp.request': (request: NativeRequest) =>
      sendNatively(system, { ...request, url: request.url.replace(GATEWAY, origin()) }),
    ...bluetooth(isIos, origin),
  }
}

interface NearbyDevice {
  name: string
  mac: string
}

/** The local back end's devices, as the radio of a phone finds them. On iPhones a device belongs to the manager that found it. */
function bluetooth(isIos: boolean, origin: () => string): Record<string, Answer> {
  const uuidOf = (short: string) => `0000${short}-0000-1000-8000-00805f9b34fb`
  const [service, notify, write] = ['fff0', 'fff1', 'fff2'].map(uuidOf) as [string, string, string]
  const idOf = ({ mac }: NearbyDevice) => (isIos ? `device-${mac.slice(-5)}` : mac)
  const properties = { notify: false, write: false, writeWithoutResponse: false }
  let found = new Set<string>()
  const take = ({ deviceId, value }: { deviceId: string; value: string }, fire: Fire) => {
    if (!found.has(deviceId)) throw refusal('Not connected to device.')
    if (!value.startsWith('aa'))
      setTimeout(fire, 100, 'BluetoothLe', `notification|${deviceId}|${service}|${notify}`, { value: `${value}0101` })
  }
  return {
    'BluetoothLe.initialize': () => void (isIos && (found = new Set())),
    'BluetoothLe.isEnabled': { value: true },
    'BluetoothLe.isLocationEnabled': { value: true },
    'BluetoothLe.startEnabledNotifications': {},
    'BluetoothLe.stopEnabledNotifications': {},
    async 'BluetoothLe.requestLEScan'(_: object, fire: Fire) {
      const nearby = await ask(`${origin()}/gateway/isc/simulated/nearby`, 'POST')
      for (const device of JSON.parse(nearby.body.toString()) as NearbyDevice[]) {
        found.add(idOf(device))
        fire('BluetoothLe', 'onScanResult', {
          device: { deviceId: idOf(device), name: device.name },
          localName: device.name,
          manufacturerData: { [0x4d4c]: `6400${device.mac.replaceAll(':', '')}` },
        })
      }
    },
    'BluetoothLe.stopLEScan': {},
    'BluetoothLe.connect': ({ deviceId }: { deviceId: string }) => {
      if (!found.has(deviceId)) throw refusal('Connection timeout.')
    },
    'BluetoothLe.disconnect': {},
    'BluetoothLe.getServices': {
      services: [
        {
          uuid: service,
          characteristics: [
            { uuid: notify, properties: { ...properties, notify: true }, descriptors: [] },
            { uuid: write, properties: { ...properties, write: true, writeWithoutResponse: true }, descriptors: [] },
          ],
        },
      ],
    },
    'BluetoothLe.startNotifications': {},
    'BluetoothLe.stopNotifications': {},
    'BluetoothLe.write': take,
    'BluetoothLe.writeWithoutResponse': take,
  }
}

interface NativeCall {
  callbackId: string
  pluginId?: string
  methodName: string
  options?: Options
}

async function becomePhone(page: Page, system: System): Promise<Phone> {
  const origin = () => new URL(page.url()).origin
  const calls: Phone['calls'] = []
  const picture = await page.screenshot({ type: 'jpeg' })
  const answers = { ...usualAnswers(system, origin), ...camera(system, picture) }
  const listeners = new Map<string, { pluginId: string; event?: string }>()

  const reply = (result: object) =>
    page
      .evaluate(
        one => (window as never as { Capacitor: { fromNative(one: object): void } }).Capacitor.fromNative(one),
        result,
      )
      .catch(() => {})
  // What nobody hears yet waits for its listener, as with the real plugins.
  const unheard: Parameters<Fire>[] = []
  const fire: Fire = (plugin, event, data = {}) => {
    const heard = [...listeners].filter(([, one]) => one.pluginId === plugin && one.event === event)
    if (!heard.length) unheard.push([plugin, event, data])
    for (const [callbackId, { pluginId }] of heard)
      void reply({ callbackId, pluginId, methodName: 'addListener', success: true, save: true, data })
  }
  await page.exposeFunction('toNative', async ({ callbackId, pluginId, methodName, options = {} }: NativeCall) => {
    if (!pluginId || pluginId === 'Console') return
    const name = `${pluginId}.${methodName}`
    calls.push({ name, options })
    if (methodName === 'addListener') {
      listeners.set(callbackId, { pluginId, event: options.eventName })
      return unheard.splice(0).forEach(event => fire(...event))
    }
    if (methodName === 'removeListener') return void listeners.delete(options.callbackId!)
    const result = { callbackId, pluginId, methodName, save: false }
    try {
      const answer = answers[name]
      if (!answer) throw refusal(`${name} has no stand-in`, 'UNIMPLEMENTED')
      const data: unknown = typeof answer === 'function' ? await answer(options as never, fire) : answer
      await reply({ ...result, success: true, data: data ?? {} })
    } catch (error) {
      const { message, code } = error as Error & { code?: string }
      await reply({ ...result, success: false, error: { message, code } })
    }
  })

  const pass = async (route: Route, address: string) => {
    const request = route.request()
    const body = request.postDataBuffer() ?? undefined
    const asked = ask(address.replace(GATEWAY, origin()), request.method(), request.headers(), body)
    const answered = await asked.catch(() => undefined)
    // What is still on its way when a flow ends breaks off, as on a lost line.
    await (answered ? route.fulfill(answered) : route.abort().catch(() => {}))
  }
  await page.route(`${GATEWAY}/**`, route => pass(route, route.request().url()))
  await page.route('**/_capacitor_http_interceptor_?*', route =>
    pass(route, new URL(route.request().url()).searchParams.get('u')!),
  )
  await page.route('**/_capacitor_file_/**', route =>
    route.fulfill(fileOf(decodeURIComponent(route.request().url()).split('.').pop()!, picture)),
  )

  const scripts = `${process.env.APP_DIR ?? 'dist'}/assets`
  for (const file of readdirSync(scripts).filter(name => name.endsWith('.js'))) {
    const script = readFileSync(`${scripts}/${file}`, 'utf8')
    if (!script.includes(BUILD_SETTINGS)) continue
    const body = script.replace(BUILD_SETTINGS, `...${JSON.stringify(settings)},${BUILD_SETTINGS}`)
    await page.route(`**/assets/${file}`, route => route.fulfill({ contentType: 'text/javascript', body }))
  }

  const side = '{ postMessage: call => toNative(typeof call === "string" ? JSON.parse(call) : structuredClone(call)) }'
  const sides = {
    android: `androidBridge = ${side}; CapacitorHttpAndroidInterface = { isEnabled: () => true }`,
    ios: `webkit = { messageHandlers: { bridge: ${side} } }; CapacitorNativeConfig = { httpEnabled: true }`,
  }
  const before = (script: string) => page.addInitScript(`if (top === window) { ${script} }`)
  await before(`
    ${sides[system]}
    WEBVIEW_SERVER_URL = location.origin
    Capacitor = { PluginHeaders: ${JSON.stringify(pluginsOf(system))}, Plugins: {}, DEBUG: false, isLoggingEnabled: false }
    ${readFileSync(bridges[system], 'utf8')}`)
  return {
    calls,
    callsOf: name => calls.filter(one => one.name === name).map(one => one.options),
    answers,
    fire,
    before,
  }
}

/** As the flows in a browser, on a phone of the `system`. */
export const test = base.extend<{ system: System; phone: Phone }>({
  system: ['android', { option: true }],
  phone: async ({ page, system }, use) => use(await becomePhone(page, system)),
  // The phone has to be there before the app is opened.
  app: async ({ phone: _phone, app }, use) => use(app),
})

export { expect } from './app'
