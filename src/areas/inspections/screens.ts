import type { Plain } from '@/core/navigation'
import type { HouseFormInput } from '@/areas/houses/screens'

declare module '@/core/navigation' {
  interface Screens {
    'pages/houseInspection/index': Plain
    'pages/houseInspection/inspectorEdit': { query: { bizType: number; housePid: string }; input?: HouseFormInput }
  }
}
