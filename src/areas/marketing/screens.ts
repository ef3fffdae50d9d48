import type { Plain } from '@/core/navigation'

declare module '@/core/navigation' {
  interface Screens {
    'pages/marketing/index': Plain
    'pages/marketing/account': Plain
    'pages/marketing/declarationRecord': Plain
    'pages/coupon/index': Plain
  }
}
