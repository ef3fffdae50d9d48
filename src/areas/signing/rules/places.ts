import { isIdCardNo } from '@/core/identity'
import { isValidPhone } from '@/core/phone'

// The places that staff fill in a template's text: "@@{label}@@" is a text, "§" a person's seal, "‡" a company's,
// and "@@@name@@@" something that a seal says.

const TEXT = /@@\{(.*?)\}@@/g
const ANY = /@@\{(.*?)\}@@|@@@(.*?)@@@|[§‡]/g
const UNNAMED = '自定义内容'

/** The first three are a person's, in the order in which their values are kept. The last comes with the company. */
const sealItems = [
  '自定义盖章：姓名',
  '自定义盖章：手机号',
  '自定义盖章：身份证号',
  '自定义盖章(企业)：名称',
  '自定义盖章(企业)：统一社会信用代码',
]

const CREDIT_CODE = 4

function sealItemOf(name: string): number {
  if (/信用代码/.test(name)) return CREDIT_CODE
  if (/企业|公司/.test(name)) return 3
  return /身份证/.test(name) ? 2 : /手机|电话/.test(name) ? 1 : 0
}

export interface TextPlace {
  label: string
  /** Places with the same label share their value. */
  positions: number[]
}

export function readPlaces(html: string) {
  const texts: TextPlace[] = []
  const labels = [...html.matchAll(TEXT)].map(([, label]) => label || UNNAMED)
  for (const [position, label] of labels.entries()) {
    const shared = label === UNNAMED ? undefined : texts.find(place => place.label === label)
    if (shared) shared.positions.push(position)
    else texts.push({ label: label === UNNAMED ? label + (position + 1) : label, positions: [position] })
  }
  const items = [...html.matchAll(ANY)].flatMap(([, , name]) => (name === undefined ? [] : sealItemOf(name)))
  return {
    texts,
    count: labels.length,
    hasPersonalSeal: html.includes('§'),
    hasCompanySeal: html.includes('‡'),
    personalOrder: items.filter(item => item < 3),
  }
}

export function sealProblem([name = '', phone = '', idNo = '']: readonly string[]): string {
  if (!/^\D{1,20}$/.test(name.trim())) return '姓名最长 20 个字符且不能含有数字，必填'
  if (!isValidPhone(phone)) return '请输入正确的手机号，必填'
  return isIdCardNo(idNo) ? '' : '请输入正确的身份证号，必填'
}

/** Name, phone and identity number, also from a list that was kept in the template's order. */
export function personalSealOf(stored: readonly string[], order: readonly number[]): string[] {
  const isInOrder = stored.length !== order.length || !sealProblem(stored)
  return [0, 1, 2].map(item => stored[isInOrder ? item : order.indexOf(item)] ?? '')
}

const escaped = (text: string) => text.replace(/[&<>"]/g, sign => `&#${sign.charCodeAt(0)};`)
const place = (value: string | undefined, empty: string) =>
  `<span class="${value ? 'filled' : 'empty'}">${value ? escaped(value) : empty}</span>`

/** The text with what has been filled in so far; `seals` in the order of their items. */
export function fillPlaces(html: string, texts: readonly string[], seals: readonly (string | undefined)[]): string {
  const hasSeals = /[§‡]/.test(html)
  let position = 0
  return html.replace(ANY, (marker, label?: string, name?: string) => {
    if (label !== undefined) return place(texts[position++], label && label !== UNNAMED ? label : UNNAMED + position)
    if (name !== undefined) {
      const item = sealItemOf(name)
      if (!hasSeals) return marker
      return item === CREDIT_CODE ? sealItems[item]! : place(seals[item], sealItems[item]!)
    }
    return marker === '§' ? '自定义盖章(个人)' : '自定义盖章(企业)'
  })
}
