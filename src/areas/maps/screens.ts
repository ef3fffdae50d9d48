import type { Plain } from '@/core/navigation'

declare module '@/core/navigation' {
  interface Screens {
    'pages/houseSubcontract/houseMap/index': Plain
    'pages/houseSubcontract/houseMap/list': Plain
  }
}
