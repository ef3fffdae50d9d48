import type { Plain } from '@/core/navigation'
import type { FromMessage } from '@/areas/messages/screens'

declare module '@/core/navigation' {
  interface Screens {
    'pages/source/index': Plain
    'pages/source/detail': { query: { id: string } & FromMessage }
    'pages/source/ownerIndex': Plain
    'pages/source/ownerDetail': { query: { id: string } & FromMessage }
    'pages/source/onlineReservation': Plain
    'pages/source/onlineResDetail': { query: { id: string } & FromMessage }
    'pages/source/delegateIndex': Plain
  }
}
