/*
 * Tells the navigation which screens this area has, what each one takes and returns, and which
 * older-style paths lead to another screen. Apart from the alias table everything here is types,
 * merged into the interfaces of the navigation module.
 */
import type { AliasTable, Plain } from '@/core/navigation'
import type { IdName } from '@/core/endpoint'

/**
 * An alias can carry a query that puts the shared screen into one mode: `pages/mine/set-password`
 * becomes `change-password` with `kind` set to `first`. `as const` keeps the literal paths for the
 * type below, while `satisfies` still checks the table's shape.
 */
export const aliases = {
  'pages/mine/search': { route: 'pages/register/search' },
  'pages/mine/set-password': { route: 'pages/mine/change-password', query: { kind: 'first' } },
  'pages/mine/changeSafePassword': { route: 'pages/mine/change-password', query: { kind: 'safe' } },
  'pages/mine/authenticationInfoPerson': { route: 'pages/mine/authentication-detail', query: { allPictures: 1 } },
} as const satisfies AliasTable

/**
 * Interfaces of the same name merge, so these entries join those declared elsewhere instead of
 * replacing them.
 */
declare module '@/core/navigation' {
  interface Screens {
    'pages/login/index': { query: { tipsType?: string; reportingInstallationId?: string } }
    'pages/login/codeloginok': Plain
    'pages/login/grantwebqrcodelogin': { input: { q: string } }
    /** For how long, in the back end's words. */
    'pages/login/maintain': { input?: { y?: string; h?: string } }
    'pages/register/index': Plain
    'pages/register/addRegister': Plain
    'pages/register/enterpriseList': Plain
    'pages/register/joinCompany': Plain
    'pages/register/reset': Plain
    'pages/register/search': { input: readonly IdName[]; result: IdName[] }
    'pages/mine/addcertification': { result: boolean }
    'pages/mine/apartmentInfo': Plain
    'pages/mine/authentication-detail': { query: { allPictures?: 1 } }
    'pages/mine/change-password': { query: { kind?: 'first' | 'safe' } }
    'pages/mine/changePhone': Plain
    'pages/mine/description': { query: { apartmentName?: string; authCode?: string } }
    'pages/mine/imgCode': Plain
    'pages/mine/invite-employees': Plain
    'pages/mine/myEnterprise': Plain
    'pages/mine/other-companies': Plain
    'pages/mine/personalInformation': Plain
    'pages/mine/setUp': Plain
    'pages/mine/to-join-companies': Plain
  }
  interface Aliases {
    accounts: typeof aliases
  }
}
