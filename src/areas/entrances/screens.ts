import type { FromMessage } from '@/areas/messages/screens'
import type { Plain } from '@/core/navigation'
import type { ChosenGuard, Pass, Passage } from './api'

declare module '@/core/navigation' {
  interface Screens {
    'pages/smart-entrance/index': Plain
    'pages/smart-entrance/bindEntrance': { result: true }
    'pages/smart-entrance/selectEntrance': { input?: ChosenGuard; result: ChosenGuard }
    /** `houseId` is the house that it was opened from, whose occupants can be let in. */
    'pages/smart-entrance/detail': { query: { id: string; houseId?: string } & FromMessage }
    'pages/smart-entrance/openDetail': { input: Passage }
    /** `businessId` is the entrance guard. */
    'pages/smart-entrance/authEntrance': { query: { businessId: string; houseId?: string } }
    /** `id` is the house's. */
    'pages/smart-entrance/occupantsManage': { query: { id: string }; result: { name: string; phone: string } }
    /** The authorization as its list had it serves where the gateway doesn't tell of one alone. */
    'pages/smart-entrance/authEntranceDetail': { query: { businessId: string; authId: string }; input?: Pass }
    'pages/smart-entrance/uploadPhoto': { query: { authId: string } }
  }
}
