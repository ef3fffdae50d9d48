import { maskPhone } from './phone'

/** The value, or a dash where there is none; 0 is a value. */
export const orDash = <Value>(value: Value): Value | '-' => (value || value === 0 ? value : '-')

/** A figure of a reply: a dash until it has come, and 0 for what it leaves out. */
export const figureIn = <Figures extends object>(figures: Figures | undefined, name: keyof Figures) =>
  figures ? (figures[name] ?? 0) : '-'

const stars = (text: string, head: number, count: number, tail: number) =>
  text.slice(0, head) + '*'.repeat(count) + text.slice(tail)

function maskEmail(text: string): string {
  const [name = '', domain] = text.split('@')
  if (domain === undefined) return text
  const [ends, count] = name.length <= 6 ? [1, 2] : name.length <= 12 ? [2, 4] : [3, 10]
  return name.length <= 1 ? `*@${domain}` : `${stars(name, ends, count, name.length - ends)}@${domain}`
}

/** How a personal number is hidden: 0 phone, 1 identity card, "email", and the fixed shapes 2 to 5. */
export type MaskType = string | number

/** Hides the middle of a personal number; "-" and nothing stay as they are. */
export function maskNumber(value: string | null | undefined, type: MaskType = 0): string {
  const text = (value ?? '').trim()
  if (text === '' || text === '-') return text
  switch (String(type)) {
    case '0':
      return maskPhone(text)
    case '1':
      return stars(text, 6, 8, 14)
    case '2':
    case '4':
      return stars(text, 3, 4, 7)
    case '3':
      return text.length === 11 ? stars(text, 2, 6, 8) : stars(text, 2, 4, 6)
    case '5':
      return stars(text, 3, 13, 15)
    case 'email':
      return maskEmail(text)
    default:
      return '*'.repeat(text.length)
  }
}

/** For a record that is made from another: no request says whose a masked number is, so it would go out as it reads. */
export const withoutMasked = <Fields extends object>(fields: Fields): Fields =>
  JSON.parse(JSON.stringify(fields), (_, value: unknown) =>
    typeof value === 'string' && value.includes('**') ? '' : value,
  ) as Fields

/** Whether a number that may have come masked can be this one: its stars stand for anything. */
export function fitsMasked(sent = '', whole = ''): boolean {
  const plain = (text: string) => text.replace(/\s/g, '').toUpperCase()
  const parts = plain(sent).split(/\*+/)
  const [number, first, last] = [plain(whole), parts[0]!, parts.at(-1)!]
  return parts.length > 1 ? number.startsWith(first) && number.endsWith(last) : number === first
}

/** As `JSON.parse`. Numbers of 16 digits and more are ids, which that would round: they come as texts. */
export function parseJson(text: string, revive?: (name: string, value: unknown) => unknown): unknown {
  const hasLongNumber = /[:,[]\s*\d{16}/.test(text)
  const keepDigits = (part: string) => (/^\d{16,}$/.test(part) ? `"${part}"` : part)
  return JSON.parse(hasLongNumber ? text.replace(/"[^"\\]*(?:\\.[^"\\]*)*"|[-\d.eE+]+/g, keepDigits) : text, revive)
}

/**
 * What a text from outside holds, or the fallback where that is nothing, or no JSON. Some gateways send the record itself in
 * place of its text.
 */
export function parseJsonSafe<Value>(
  sent: unknown,
  fallback: Value,
  revive?: (name: string, value: unknown) => unknown,
): Value {
  const text = typeof sent === 'string' ? sent : JSON.stringify(sent ?? '')
  if (['', 'null', '""'].includes(text)) return fallback
  try {
    return parseJson(text, revive) as Value
  } catch {
    return fallback
  }
}

/** Adds parameters to a link as they are; `intoHash` puts them behind the "#" where the link has one. */
export function appendUrlParams(
  url: string,
  params: string | Record<string, string | number>,
  intoHash = true,
): string {
  const added =
    typeof params === 'string'
      ? params
      : Object.entries(params)
          .map(([key, value]) => `${key}=${value}`)
          .join('&')
  if (!url || !added) return url
  const [base = '', hash] = url.split('#')
  const join = (part: string) => `${part}${part.includes('?') ? '&' : '?'}${added}`
  if (hash && !base.includes('?') && (intoHash || hash.includes('?'))) return `${base}#${join(hash)}`
  return join(base) + (hash ? `#${hash}` : '')
}

/** A video's frame at the first second, as a picture that the file store draws. */
export const stillOf = (video: string): string =>
  video.includes('x-oss-process=')
    ? video
    : appendUrlParams(video, 'x-oss-process=video/snapshot,t_1000,f_jpg,w_0,h_0,m_fast')

const uniqueIds = new Set<unknown>()
/** It was made here, by `newUniqueId`. */
export const isUniqueId = (value: unknown): boolean => uniqueIds.has(value)

export function newUniqueId(): string {
  const bytes = crypto.getRandomValues(new Uint8Array(16))
  const id = Array.from(bytes, byte => byte.toString(16).padStart(2, '0')).join('')
  uniqueIds.add(id)
  return id
}

/** The address as a browser reads it, when it is that of a web page or file; a relative one needs a `base`. */
export function parseWebAddress(text: string, base?: string): URL | undefined {
  try {
    const address = new URL(text, base)
    return address.protocol === 'http:' || address.protocol === 'https:' ? address : undefined
  } catch {
    return undefined
  }
}
