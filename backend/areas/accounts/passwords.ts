/*
 * Hashes passwords with scrypt, checks them against a stored hash, and sets the rule for new ones.
 */
import { randomBytes, scryptSync, timingSafeEqual } from 'node:crypto'
import { fail } from '../../context'

// A low cost keeps the tests quick; these are sample accounts.
const digest = (password: string, salt: string) => scryptSync(password, salt, 32, { N: 1024 })

export function hashPassword(password: string): string {
  const salt = randomBytes(16).toString('hex')
  return `${salt}:${digest(password, salt).toString('hex')}`
}

export function isPassword(password: string | undefined, hash: string | undefined): boolean {
  const [salt, stored] = hash?.split(':') ?? []
  // The stored salt makes the digest repeatable; a missing or empty password or hash gives false
  // before scrypt runs.
  return Boolean(password && salt && stored) && timingSafeEqual(digest(password!, salt!), Buffer.from(stored!, 'hex'))
}

export function checkNewPassword(password: string): void {
  // "abc12345" passes, "12345678" lacks a letter.
  if (!/^(?=.*\d)(?=.*[a-z]).{6,16}$/i.test(password)) fail('6～16位字符，密码由字母+数字组合')
}
