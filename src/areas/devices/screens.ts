import type { Plain } from '@/core/navigation'

declare module '@/core/navigation' {
  interface Screens {
    'pages/smart-account/index': Plain
    'pages/smart-entrance/index': Plain
    'pages/smart-entrance/detail': { query: { id: string; houseId?: string } }
    'pages/reportingInstallation/index': Plain
    'pages/reportingInstallation/add': { query: { bizId?: string } }
    'pages/reportingInstallation/device/index': Plain
    'pages/broadband/index': Plain
    'pages/houseExd/index/broadband': { query: { housePid: string; fullAddress?: string; isCooperation?: number } }
  }
}
