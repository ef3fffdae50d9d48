import { formatDate, type DateValue } from './date'

/** What a resident identity number tells. */
export interface Identity {
  birthday: string
  /** 1 male, 2 female. */
  gender: 1 | 2
  age: number
}

const REGION = /^(1[1-5]|2[1-3]|3[1-7]|4[1-6]|5[0-4]|6[1-5]|71|8[12])/
const WEIGHTS = [7, 9, 10, 5, 8, 4, 2, 1, 6, 3, 7, 9, 10, 5, 8, 4, 2]

const birthdayOf = (digits: string) => formatDate(`${digits.slice(0, 4)}-${digits.slice(4, 6)}-${digits.slice(6)}`)

function hasCheckCharacter(number: string): boolean {
  const sum = WEIGHTS.reduce((total, weight, index) => total + weight * Number(number[index]), 0)
  return '10X98765432'[sum % 11] === number[17]
}

/** A mainland resident identity number of 18 characters, or one of the older ones of 15 digits. */
export function isIdCardNo(text: string | null | undefined): boolean {
  const number = (text ?? '').toUpperCase()
  if (/^\d{15}$/.test(number)) return birthdayOf(`19${number.slice(6, 12)}`) !== ''
  return /^\d{17}[\dX]$/.test(number) && birthdayOf(number.slice(6, 14)) !== '' && hasCheckCharacter(number)
}

const DAY = '(0[1-9]|1[0-2])(0[1-9]|[12]\\d|3[01])'
const FORM = new RegExp(`^[1-9]\\d{5}((18|19|[23]\\d)\\d{2}${DAY}\\d{3}|\\d{2}${DAY}\\d{2})[\\dX]$`, 'i')

/** Whether a text is written like an identity number; its check character may be wrong. */
export const hasIdCardForm = (text: string): boolean => FORM.test(text)

/** Reads birthday, gender and age off a number of 18 characters without doubting it. */
export function readIdCardNo(text: string, today: DateValue = Date.now()): Identity {
  const birthday = birthdayOf(text.slice(6, 14))
  const day = formatDate(today)
  return {
    birthday,
    gender: Number(text[16]) % 2 === 1 ? 1 : 2,
    age: Number(day.slice(0, 4)) - Number(birthday.slice(0, 4)) - Number(day.slice(5) < birthday.slice(5)),
  }
}

/** Undefined unless it is the number of somebody born by today in a known region. */
export function parseIdCardNo(text: string | null | undefined, today: DateValue = Date.now()): Identity | undefined {
  if (!text || text.length !== 18 || !REGION.test(text) || !isIdCardNo(text)) return undefined
  const identity = readIdCardNo(text, today)
  return identity.birthday >= '1900' && identity.birthday <= formatDate(today) ? identity : undefined
}
