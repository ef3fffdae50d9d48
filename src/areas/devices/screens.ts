/*
 * Adds the smart account pages to the app's `Screens`, so that their queries and results are typed
 * by path.
 */
import type { Plain } from '@/core/navigation'

declare module '@/core/navigation' {
  interface Screens {
    'pages/smart-account/index': Plain
    'pages/smart-account/addAccount': { query: { brand?: number }; result: number }
    'pages/smart-account/detail': { query: { id: string } }
    'pages/smart-account/guidance': { query: { brand: number; guidanceType: number } }
  }
}
