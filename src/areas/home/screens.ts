/*
 * Maps alternative paths to the screens that serve them, and adds to the navigation module's types
 * which query, input and result the home screens have. The table exists at run time; the module
 * declaration is for type checking only.
 */
import type { AliasTable, Plain } from '@/core/navigation'
import type { AppVersion } from './api/app'
import type { CustomCard, CustomCardChange } from './flows/customCard'

/**
 * `as const` keeps the literal paths for `typeof aliases` below, while `satisfies` checks the
 * table without widening it.
 */
export const aliases = {
  'pages/index/index': { route: 'pages/index/home' },
  'pages/index/route': { route: 'pages/index/home' },
  'pages/message/message': { route: 'pages/index/home', query: { key: 'message' } },
  'pages/user/user': { route: 'pages/index/home', query: { key: 'user' } },
  'pages/index/message': { route: 'pages/index/home', query: { key: 'message' } },
  'pages/index/mine': { route: 'pages/index/home', query: { key: 'user' } },
  'pages/mine/webView': { route: 'pages/plugin/webView', query: { isDirect: 1 } },
} as const satisfies AliasTable

declare module '@/core/navigation' {
  interface Screens {
    'pages/index/home': { query: { key?: 'index' | 'message' | 'user' } }
    'pages/index/setTabBar': Plain
    'pages/index/upgrade-popup': { query: { isAutoUpdate?: boolean }; input: AppVersion }
    'pages/dashboard/addCustomIndicatorCard': {
      query: { type?: 2 }
      /**
       * Partial because `editCustomCard` passes `{}` for a new card; an existing one comes with
       * `type: 2`.
       */
      input: Partial<CustomCard>
      result: CustomCardChange
    }
    'pages/dashboard/applicationCenter': Plain
    'pages/dashboard/editingApplication': { query: { goType?: 'center' } }
    'pages/addressBook/scanNoResult': Plain
    'pages/plugin/webView': { query: { url: string; title?: string; isDirect?: 1; isSecure?: 1 } }
  }
  interface Aliases {
    home: typeof aliases
  }
}
