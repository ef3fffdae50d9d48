export interface PhoneArea {
  label: string
  /** "+86" */
  value: string
  /** The longest local number. */
  localLength: number
}

export const MAINLAND = '+86'
const SHORTEST_FOREIGN = 7

export const phoneAreas: readonly PhoneArea[] = [
  { label: '中国大陆 +86', value: MAINLAND, localLength: 11 },
  { label: '中国香港 +852', value: '+852', localLength: 8 },
  { label: '中国澳门 +853', value: '+853', localLength: 8 },
  { label: '中国台湾 +886', value: '+886', localLength: 10 },
  { label: '美国/加拿大 +1', value: '+1', localLength: 10 },
  { label: '日本 +81', value: '+81', localLength: 11 },
  { label: '韩国 +82', value: '+82', localLength: 11 },
  { label: '新加坡 +65', value: '+65', localLength: 8 },
  { label: '马来西亚 +60', value: '+60', localLength: 11 },
  { label: '泰国 +66', value: '+66', localLength: 10 },
  { label: '越南 +84', value: '+84', localLength: 10 },
  { label: '菲律宾 +63', value: '+63', localLength: 11 },
  { label: '印度尼西亚 +62', value: '+62', localLength: 12 },
  { label: '印度 +91', value: '+91', localLength: 10 },
  { label: '澳大利亚 +61', value: '+61', localLength: 10 },
  { label: '新西兰 +64', value: '+64', localLength: 11 },
  { label: '英国 +44', value: '+44', localLength: 11 },
  { label: '德国 +49', value: '+49', localLength: 12 },
  { label: '法国 +33', value: '+33', localLength: 10 },
  { label: '意大利 +39', value: '+39', localLength: 11 },
  { label: '西班牙 +34', value: '+34', localLength: 9 },
  { label: '俄罗斯 +7', value: '+7', localLength: 10 },
  { label: '阿联酋 +971', value: '+971', localLength: 10 },
]

/** `value` is the text to keep: a mainland number as it is, another as "+852-12345678". */
export interface PhoneValue {
  areaCode: string
  localPhone: string
  value: string
}

export function joinPhone(areaCode: string, localPhone: string): string {
  return areaCode === MAINLAND || !localPhone ? localPhone : `${areaCode}-${localPhone}`
}

/** Address books copy a mobile number in groups, with its country code, and between marks that nobody sees. */
const COPIED = /^[^\p{L}\d+]*(?:(?:\+|00)?86[^\p{L}\d]*)?(1[3-9]\d)[^\p{L}\d]?(\d{4})[^\p{L}\d]?(\d{4})[^\p{L}\d]*$/u

/** The mobile number that a text is, however it is written; undefined where it is anything else. */
export const mobileIn = (text: string): string | undefined => COPIED.exec(text)?.slice(1).join('')

/** Two numbers in one field: without the space between them they would be none. */
const TWO_NUMBERS = /\d{7}\s+\S*\d{7}/

export function parsePhone(value: string | null | undefined): PhoneValue {
  const sent = mobileIn(value ?? '') ?? (value ?? '').trim()
  const text = TWO_NUMBERS.test(sent) ? sent : sent.replace(/\s/g, '')
  const listed = phoneAreas
    .filter(area => text.startsWith(area.value))
    .sort((a, b) => b.value.length - a.value.length)[0]?.value
  const areaCode = /^\+\d+(?=-)/.exec(text)?.[0] ?? listed ?? MAINLAND
  const localPhone = text.startsWith(areaCode) ? text.slice(areaCode.length).replace(/^-/, '') : text
  return { areaCode, localPhone, value: joinPhone(areaCode, localPhone) }
}

export interface PhoneCleaning {
  maxLength?: number
  /** Dashes and plus signs. */
  keepSeparators?: boolean
  trimLeadingZero?: boolean
}

/** What a field may hold of the typed local number. A zero in front needs a place of its own: 0571-88888888 has twelve digits. */
export function cleanPhone(
  text: string,
  { maxLength, keepSeparators = false, trimLeadingZero = false }: PhoneCleaning = {},
): string {
  const typed = (mobileIn(text) ?? text).replace(keepSeparators ? /[^\d+-]/g : /\D/g, '')
  // That of a landline is part of its number.
  const kept = trimLeadingZero ? typed.replace(/^0(?=1[3-9])/, '') : typed
  return kept.slice(0, maxLength && maxLength + Number(kept.startsWith('0')))
}

const MAINLAND_MOBILE = /^0?1[3-9]\d{9}$/

/** Some screens test a mainland number by a rule of their own; numbers of other areas by their length. */
export function isValidPhone(value: string | null | undefined, mainlandTest: RegExp = MAINLAND_MOBILE): boolean {
  const { areaCode, localPhone } = parsePhone(value)
  if (areaCode === MAINLAND) return mainlandTest.test(localPhone)
  const longest = phoneAreas.find(area => area.value === areaCode)?.localLength ?? 15
  return /^\d+$/.test(localPhone) && localPhone.length >= SHORTEST_FOREIGN && localPhone.length <= longest
}

/** A number for a new account. A mainland one has no zero before it: without that it would be another account. */
export const isAccount = (value: string | null | undefined): boolean => isValidPhone(value, /^1[3-9]\d{9}$/)

/** What a form may keep: also a number that came masked, since that is the one on record. */
export const isGoodPhone = (value: string | null | undefined, mainlandTest?: RegExp): boolean =>
  !!value?.includes('*') || isValidPhone(value, mainlandTest)

/** Where a number is searched for or sent on, one that came masked is as good as none. */
export const wholePhone = (value?: string | null): string => (!value || value.includes('*') ? '' : value)

const SERVICE_NUMBER = /^(0?1[3-9]\d{9}|0(10|[2-9]\d{1,2})-?\d{7,8}|[48]00-?\d{3}-?\d{4}|(1[0-2]|9[56])\d{3,6})$/

/** The number of a shop or a repair service, which may also be a landline or a hotline. */
export const isServicePhone = (value: string | null | undefined): boolean => isGoodPhone(value, SERVICE_NUMBER)

/** "138****5678"; the area code stays, and so does a number that came masked. */
export function maskPhone(value: string | null | undefined): string {
  const { areaCode, localPhone } = parsePhone(value)
  if (localPhone.includes('*')) return value?.trim() ?? ''
  return joinPhone(areaCode, maskTail(localPhone))
}

function maskTail(text: string): string {
  if (text.length >= 7) return `${text.slice(0, -8)}****${text.slice(-4)}`
  return text.length === 6 ? `${text.slice(0, 2)}**${text.slice(-2)}` : text
}
