// Passwords of six digits are soon guessed, so wrong ones are counted: by wallet or by account.
import { fail, failAndNote } from '../../context'
import type { Store } from '../../store'

const MOST_TRIES = 5

export const isLockedOut = (store: Store, key: string): boolean =>
  (store.wallet.wrongTries.read(key) ?? 0) >= MOST_TRIES

export function requireTriesLeft(store: Store, key: string): void {
  if (isLockedOut(store, key)) fail('密码错误次数过多，请稍后再试或重置密码')
}

export function limitTries(store: Store, key: string, isRight: boolean, message: string): void {
  const { wrongTries } = store.wallet
  if (isRight) return void wrongTries.take(key)
  const tries = (wrongTries.read(key) ?? 0) + 1
  failAndNote(`${message}，还可尝试${MOST_TRIES - tries}次`, () => wrongTries.issue(tries, key))
}
