/** The kind of a certificate as forms hold it: 1 and "1" are the same. */
export type CertificateType = number | string | null | undefined

export interface CertificateRules {
  /** What stands for a unified social credit code in the caller's list of kinds. */
  creditCodeType?: number
  /** Limits every kind of number. */
  force?: boolean
}

const IDENTITY_CARD = 1
const CREDIT_CODE = 5
const LIMIT = 18

const isCreditCode = (type: CertificateType, rules: CertificateRules) =>
  Number(type) === (rules.creditCodeType ?? CREDIT_CODE)
const isLimited = (type: CertificateType, rules: CertificateRules) =>
  rules.force === true || Number(type) === IDENTITY_CARD || isCreditCode(type, rules)

/** How many characters an input takes; a stored number that is longer stays editable. */
function getCertificateNoEditingMaxLength(
  value: string | null | undefined,
  type: CertificateType,
  fallback: number,
  rules: CertificateRules = {},
): number {
  return Math.max(isLimited(type, rules) ? LIMIT : fallback, value?.length ?? 0)
}

/** The number as it is kept: no blanks in an identity number, capitals in a credit code. */
export function normalizeCertificateNo(
  value: string | null | undefined,
  type: CertificateType,
  rules: CertificateRules = {},
): string {
  const text = value ?? ''
  if (Number(type) === IDENTITY_CARD) return text.replace(/\s/g, '')
  return isCreditCode(type, rules) ? text.trim().toUpperCase() : text
}

/** What an input keeps of a text. Blanks go before it is measured, so that a number pasted in groups stays whole. */
export function takeCertificateNo(
  text: string,
  before: string | null | undefined,
  type: CertificateType,
  fallback: number,
  rules: CertificateRules = {},
): string {
  // What was stored stays as it is until somebody edits it.
  if (text === before) return text
  const limit = getCertificateNoEditingMaxLength(before, type, fallback, rules)
  const number = normalizeCertificateNo(text, type, rules)
  // One more character in a full field must not push the last one out.
  return before?.length === limit && number.length === limit + 1 ? before : number.slice(0, limit)
}

function kindName(type: CertificateType, rules: CertificateRules): string {
  if (Number(type) === IDENTITY_CARD) return '身份证号'
  return isCreditCode(type, rules) ? '统一社会信用代码' : '证件号码'
}

/** What is wrong with the number, empty when nothing is. `label` names the field where one name wouldn't do. */
export function validateCertificateNo(
  value: string | null | undefined,
  type: CertificateType,
  label = '',
  rules: CertificateRules = {},
): string {
  const number = normalizeCertificateNo(value, type, rules)
  const name = label || kindName(type, rules)
  if (isLimited(type, rules) && number.length > LIMIT) return `${name}不能超过18位`
  return isCreditCode(type, rules) && /[^0-9A-Z]/.test(number) ? `${name}仅支持输入字母和数字` : ''
}

/** Normalises the people's numbers and answers the first thing wrong with one of them. */
export function validateCertificateList(
  people: readonly object[] | null | undefined,
  label: string,
  numberKey = 'certificateNo',
  typeKey = 'certificationType',
): string {
  for (const person of (people ?? []) as Record<string, string | undefined>[]) {
    person[numberKey] = normalizeCertificateNo(person[numberKey], person[typeKey])
    const problem = validateCertificateNo(person[numberKey], person[typeKey], label)
    if (problem) return problem
  }
  return ''
}
