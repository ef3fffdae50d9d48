/*
 * Declares the global search page as a `Plain` screen for typed navigation.
 */
import type { Plain } from '@/core/navigation'

declare module '@/core/navigation' {
  interface Screens {
    'pages/globalSearch/index': Plain
  }
}
