import type { Fen } from '@/core/money'
import type { AliasTable, Plain } from '@/core/navigation'
import type { UsableContract } from './api'

/** Where the signing service sends the user back to. */
export const aliases = {
  'pages/success': { route: 'pages/reportingInstallation/signed' },
  'pages/fail': { route: 'pages/reportingInstallation/signed', query: { hasFailed: 1 } },
} as const satisfies AliasTable

declare module '@/core/navigation' {
  interface Screens {
    'pages/reportingInstallation/index': Plain
    'pages/reportingInstallation/detail': { query: { id: string } }
    /** With `id` it submits that report again. Answers the id under which it goes on, or true for a new one. */
    'pages/reportingInstallation/addNew': { query: { id?: string }; result: string | true }
    'pages/reportingInstallation/deviceContractList': { result: UsableContract }
    /** An invitation to a device contract: its id, or the link that names it. */
    'pages/reportingInstallation/add': { query: { bizId?: string; q?: string } }
    'pages/reportingInstallation/signed': { query: { hasFailed?: 1 } }
    'pages/reportingInstallation/device/index': Plain
    'pages/reportingInstallation/device/detail': { query: { id: string } }
    /** The payments of one stage. */
    'pages/reportingInstallation/device/waterList': { query: { id: string; occurredMoney?: Fen } }
  }
  interface Aliases {
    installations: typeof aliases
  }
}
