import { pick } from '@/core/copy'
import { fitsMasked } from '@/core/text'

/** What tells people apart. An enterprise's phone is that of whoever signs for it. */
export interface Identity {
  name?: string
  phone?: string
  certificateNo?: string
  /** Enterprises have no surname: one of another name is another one. */
  isEnterprise?: boolean
}

const identityKeys = ['name', 'phone', 'certificateNo'] as const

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

/** A number that was typed for another one: no name can make up for it, since that is typed to find somebody. */
export function hasOtherNumber(one: Identity, other: Identity): boolean {
  const certificate = isSameNumber(one.certificateNo, other.certificateNo)
  return certificate === false || (!certificate && isSameNumber(one.phone, other.phone) === false)
}

/** Which of `people` stands there. Two of whom nothing in common is known are taken for one only while one is quite blank. */
export function placeOf(people: readonly Identity[], present: Identity): number {
  const told = (one: Identity) => identityKeys.filter(key => one[key])
  const isComparable = (one: Identity) =>
    !told(one).length || !told(present).length || told(one).some(key => told(present).includes(key))
  return people.findIndex(one => isSamePerson(one, present) && isComparable(one))
}

/**
 * One of `people`, by what stands there now: what was begun is typed to its end, and what was left standing from those before
 * them gives way. Before there is a number, the name may also be put right. Nothing else is followed: what is deleted makes
 * room for somebody else, and one correction after the other would make anybody of them.
 */
export function completed(people: readonly Identity[], place: number, present: Identity): Identity {
  const one = people[place]!
  const begins = (key: keyof Identity, shorter: Identity, longer: Identity) =>
    String(longer[key] ?? '').startsWith(String(shorter[key] ?? ''))
  const isLeft = (key: keyof Identity) => one[key] && people.slice(0, place).some(former => begins(key, one, former))
  const isOfAnother = (key: keyof Identity) => people.some(other => other !== one && begins(key, present, other))
  const isPutRight = !one.phone && !one.certificateNo && !begins('name', present, one)
  const followed = (Object.keys(present) as (keyof Identity)[]).filter(
    key => isLeft(key) || (begins(key, one, present) && !isOfAnother(key)),
  )
  return { ...one, ...pick(present, followed), ...(isPutRight && { name: present.name }) }
}
