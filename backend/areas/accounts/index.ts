/*
 * Joins the accounts area to the back end by pairing its seeded records with its six handler
 * groups.
 */
import type { Area } from '../../area'
import { consoleHandlers } from './console'
import { employeeHandlers } from './employees'
import { enterpriseHandlers } from './enterprises'
import { profileHandlers } from './profile'
import { seedAccounts, type AccountData } from './seed'
import { signInHandlers } from './signIn'
import { smsCodeHandlers } from './smsCodes'

/**
 * Adds the `accounts` key to the shared store type, so that handlers read `store.accounts` fully
 * typed.
 */
declare module '../../store' {
  interface Records {
    accounts: AccountData
  }
}

export const accounts: Area = {
  records: base => ({ accounts: seedAccounts(base) }),
  handlers: [consoleHandlers, employeeHandlers, enterpriseHandlers, profileHandlers, signInHandlers, smsCodeHandlers],
}
