import { DAY, parseDate } from '../date'
import { isUniqueId } from '../text'

/** The same value with every text trimmed; dates, files and other special objects stay as they are. */
export function deepTrim<Value>(value: Value): Value {
  if (typeof value === 'string') return value.trim() as Value
  if (Array.isArray(value)) return value.map(deepTrim) as Value
  if (isPlainRecord(value)) {
    return Object.fromEntries(Object.entries(value).map(([key, item]) => [key, deepTrim(item)])) as Value
  }
  return value
}

function isPlainRecord(value: unknown): value is Record<string, unknown> {
  if (typeof value !== 'object' || value === null) return false
  const prototype = Object.getPrototypeOf(value) as unknown
  return prototype === Object.prototype || prototype === null
}

/** A moment of the last day, in any form in which requests carry one. */
function hasJustPassed(value: unknown): boolean {
  const time = typeof value === 'string' && value.includes(':') ? parseDate(value)?.getTime() : value
  return typeof time === 'number' && time > Date.now() - DAY && time <= Date.now()
}

/** Tells texts apart, and says nothing of what stands in them. */
function digestOf(text: string): string {
  let digest = 0x811c9dc5
  for (let at = 0; at < text.length; at++) digest = Math.imul(digest ^ text.charCodeAt(at), 0x01000193)
  return (digest >>> 0).toString(36)
}

/**
 * Equal for what a user takes for the same save. What the app adds by itself is another one each time, in whichever
 * field it stands, and doesn't count: the present moment, and ids from `newUniqueId`.
 */
export function saveKey(url: string, data: unknown): string {
  const said: unknown = JSON.parse(JSON.stringify(data ?? null), (_key, value: unknown) =>
    hasJustPassed(value) || isUniqueId(value) ? '' : value,
  )
  return digestOf(requestKey('', url, said))
}

/** Equal for equal requests: the order of the top-level fields doesn't matter, a time stamp `t` neither. */
export function requestKey(method: string, url: string, data: unknown): string {
  const body = isPlainRecord(data)
    ? Object.entries(data)
        .filter(([key, value]) => key !== 't' && value !== undefined)
        .sort(([a], [b]) => (a < b ? -1 : 1))
    : (data ?? [])
  return `${method}|${url}|${JSON.stringify(body)}`
}
