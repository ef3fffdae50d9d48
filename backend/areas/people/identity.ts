import { fitsMasked } from '@/core/text'

/** What tells people apart. An enterprise's phone is that of whoever signs for it. */
export interface Identity {
  name?: string
  phone?: string
  certificateNo?: string
  /** Enterprises have no surname: one of another name is another one. */
  isEnterprise?: boolean
}

/** No phone and no certificate has a shorter number. */
const SHORTEST_NUMBER = 7

/** Undefined where a number is unknown or half typed. Stars stand for any digits. */
function isSameNumber(one = '', other = ''): boolean | undefined {
  const [short, long] = [one, other].map(text => text.replace(/\s/g, '')).sort((a, b) => a.length - b.length)
  if (!short) return undefined
  if (fitsMasked(short, long) || fitsMasked(long, short)) return true
  return short.length < SHORTEST_NUMBER || long!.startsWith(short) ? undefined : false
}

/**
 * Whether a form still holds whom a record tells of. A single change is a correction, and two make somebody else, for a
 * number may have been left standing. So does another surname alone, unless the certificate is the same.
 */
export function isSamePerson(one: Identity, other: Identity): boolean {
  const [name, otherName] = [one, other].map(person => person.name?.replace(/\s/g, '') ?? '')
  const certificate = isSameNumber(one.certificateNo, other.certificateNo)
  const isBegun = !one.isEnterprise && (name!.startsWith(otherName!) || otherName!.startsWith(name!))
  const isRenamed = Boolean(name && otherName) && name !== otherName && !isBegun
  const changes = [isRenamed, certificate === false, isSameNumber(one.phone, other.phone) === false].filter(Boolean)
  const keepsSurname = !one.isEnterprise && name![0] === otherName![0]
  return changes.length === 0 || (changes.length === 1 && (!isRenamed || keepsSurname || certificate === true))
}
