import type { Plain } from '@/core/navigation'
import type { FromMessage } from '@/areas/messages/screens'

declare module '@/core/navigation' {
  interface Screens {
    'pages/wallet/index': Plain
    'pages/wallet/detail': { query: { id: string } & FromMessage }
    'pages/mine/confirmPayment': { input: { traceId: string } }
    'pages/mine/walletScanAuth': { input: { traceId: string } }
  }
}
