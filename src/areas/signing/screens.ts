import type { AliasTable } from '@/core/navigation'
import type { CustomContents } from './api'

export const aliases = {
  'pages/contract/webView': { route: 'pages/plugin/webView', query: { isDirect: 1 } },
} as const satisfies AliasTable

declare module '@/core/navigation' {
  interface Screens {
    'pages/contract/tenant/perfectContract': {
      query: { templateId: string; type?: 'previe' | 'generate' }
      /** The template's text with its markers, and what was filled in before. */
      input: { html: string; contents?: CustomContents }
      result: CustomContents
    }
  }
  interface Aliases {
    signing: typeof aliases
  }
}
