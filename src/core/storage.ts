import { isPhone } from '@/platform/result'

/**
 * Synchronous key-value store of JSON values. Phones keep their values in a store
 * that answers later: everything is read into memory before the first screen and
 * written through from there.
 */
interface Backing {
  load(): Promise<Record<string, string>>
  write(key: string, text: string | undefined): void
}

const [TOKEN, ACCOUNT] = ['app.token', 'app.empAccountId']
/** Who is at work in which company, and what belongs to that. */
const isOfCompany = (key: string) =>
  key.startsWith('company.') ||
  /^app\.(token|markArr|employeeObj|isAdmin|empAccountId|accountName|themeColor)$/.test(key)

const entriesOf = (store: Storage, isWanted: (key: string) => boolean) =>
  Object.keys(store)
    .filter(isWanted)
    .map(key => [key, store.getItem(key) ?? ''] as const)

/** Another tab may read meanwhile, so nothing that stays is ever missing. */
function copyCompany(from: Storage, to: Storage): void {
  for (const [key, text] of entriesOf(from, isOfCompany)) to.setItem(key, text)
  for (const [key] of entriesOf(to, isOfCompany)) if (from.getItem(key) === null) to.removeItem(key)
}

/** Signing out in one tab ends the session of all, and so does whoever signs in there next. */
const isEndedElsewhere = () =>
  !!sessionStorage.getItem(TOKEN) &&
  (!localStorage.getItem(TOKEN) || localStorage.getItem(ACCOUNT) !== sessionStorage.getItem(ACCOUNT))

const companyOf = (store: Storage) =>
  (JSON.parse(store.getItem('app.employeeObj') ?? '{}') as { authCode?: string }).authCode

/** Each tab stays in its own company, also when it is reloaded. A new one begins in the company of the last. */
const browserBacking: Backing = {
  async load() {
    // Tabs of one company share the newest token: the one before it ends soon.
    const isApart = sessionStorage.getItem(TOKEN) && companyOf(sessionStorage) !== companyOf(localStorage)
    if (!isApart || isEndedElsewhere()) copyCompany(localStorage, sessionStorage)
    const shared = entriesOf(localStorage, key => !isOfCompany(key))
    return Object.fromEntries([...shared, ...entriesOf(sessionStorage, isOfCompany)])
  },
  write(key, text) {
    try {
      const isShared = !isEndedElsewhere()
      const store = isOfCompany(key) ? sessionStorage : localStorage
      if (text === undefined) store.removeItem(key)
      else store.setItem(key, text)
      // As a whole, or a new tab would show one company's name over another's data.
      if (store === sessionStorage && isShared) copyCompany(sessionStorage, localStorage)
    } catch {
      // The value lives on in memory.
    }
  },
}

async function phoneBacking(): Promise<Backing> {
  const { Preferences } = await import('@capacitor/preferences')
  const { SecureStorage } = await import('@aparajita/capacitor-secure-storage')
  const secure = new Set(['app.token', 'device.drafts'])
  return {
    async load() {
      const { keys } = await Preferences.keys()
      const plain = await Promise.all(
        keys.map(async key => [key, (await Preferences.get({ key })).value ?? ''] as const),
      )
      // After a restored backup the phone can't decipher them: the user signs in again.
      const secret = await Promise.all(
        [...secure].map(async key => [key, await SecureStorage.getItem(key).catch(() => null)] as const),
      )
      return Object.fromEntries([...plain, ...secret.filter((pair): pair is [string, string] => pair[1] !== null)])
    },
    write(key, text) {
      const store = secure.has(key)
        ? { set: (value: string) => SecureStorage.setItem(key, value), remove: () => SecureStorage.removeItem(key) }
        : { set: (value: string) => Preferences.set({ key, value }), remove: () => Preferences.remove({ key }) }
      void (text === undefined ? store.remove() : store.set(text)).catch(() => {})
    },
  }
}

let backing: Backing = browserBacking
const memory = new Map<string, string>()

export async function openStorage(): Promise<void> {
  if (isPhone) backing = await phoneBacking()
  memory.clear()
  // A full or forbidden store must not stop the app.
  const stored: Record<string, string> = await backing.load().catch(() => ({}))
  for (const [key, text] of Object.entries(stored)) memory.set(key, text)
}

function createArea(area: string) {
  const fullKey = (key: string) => `${area}.${key}`
  return {
    get<Value>(key: string): Value | undefined {
      const text = memory.get(fullKey(key))
      if (text === undefined) return undefined
      try {
        return JSON.parse(text) as Value
      } catch {
        return undefined
      }
    },
    set(key: string, value: unknown): void {
      if (value === undefined) return this.remove(key)
      const text = JSON.stringify(value)
      memory.set(fullKey(key), text)
      backing.write(fullKey(key), text)
    },
    remove(key: string): void {
      memory.delete(fullKey(key))
      backing.write(fullKey(key), undefined)
    },
    keys(): string[] {
      return [...memory.keys()].filter(key => key.startsWith(`${area}.`)).map(key => key.slice(area.length + 1))
    },
    clear(): void {
      for (const key of this.keys()) this.remove(key)
    },
  }
}

/** What belongs to the session and the user; signing out empties it but for a few keys. */
export const storage = createArea('app')
/** What the user has of the company they work in; a switch to another one empties it too. */
export const companyStorage = createArea('company')
/** What belongs to this device and outlives every sign-out. */
export const deviceStorage = createArea('device')
