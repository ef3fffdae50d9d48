import type { AliasTable } from '@/core/navigation'
import type { LeavingQuit } from '@/areas/endings/flows/form/useQuitForm'
import type { NewHouse } from '@/areas/endings/flows/useMeterCarryOver'
import type { HouseEntry } from '@/areas/houses/api/houses'
import type { ContractHouseEntry } from '@/areas/houses/api/links'
import type { FromMessage } from '@/areas/messages/screens'
import type { CheckInRecord } from './api'
import type { CheckInFields, DetailSettings, StayFields } from './rules/fields'
import type { Reserved } from './rules/form'
import type { CheckInListQuery } from './rules/list'
import type { Person } from './rules/person'

export const aliases = {
  'pages/checkin/billPreview': { route: 'pages/contract/tenant/billPreview' },
  'pages/checkin/nameInfo': { route: 'pages/contract/tenant/nameInfo' },
} as const satisfies AliasTable

export type CheckInFormQuery = {
  /** Where it was begun: a house, or a reservation's detail or menu. */
  type?: 'houseFul' | 'reserveFul' | 'reserveOperateFul'
  houseId?: string
  /** Whose settings count; the user's own department when left out. */
  deptId?: string
  /** The check-in of `checkInId` is submitted anew, or moves to another room. */
  resubmit?: 1
  isChangeRoom?: 1
  checkInId?: string
  /** The application that the room change carries out. */
  roomChangeApplyId?: string
}

/** A reservation without `house` brings its own. */
export interface CheckInFormInput {
  house?: HouseEntry
  reservation?: Reserved
}

export interface CoResidentsInput {
  fields: CheckInFields
  stay: { id?: string; houseId: string; contractId?: string }
  /** Those on the list so far, and which of them is changed; without `index`, further ones are added. */
  people: readonly Person[]
  index?: number
  /** For a check-in that exists: one person at a time is sent. The screen stays unless it answers true. */
  save?: (person: Person) => Promise<boolean>
}

declare module '@/core/navigation' {
  interface Screens {
    'pages/checkin/index': { query: CheckInListQuery }
    'pages/checkin/detail': { query: { id: string; tabSign?: 'user' | 'property' | 'bill' } & FromMessage }
    /** Answers the check-in's id. */
    'pages/checkin/addCheckin': { query: CheckInFormQuery; input?: CheckInFormInput; result: string }
    'pages/checkin/editCheckin': { input: { record: CheckInRecord; fields: StayFields }; result: true }
    'pages/checkin/editInfo': { input: { record: CheckInRecord; fields: CheckInFields }; result: true }
    /** Answers the whole new list. */
    'pages/checkin/togetherList': { input: CoResidentsInput; result: Person[] }
    'pages/checkin/moreInformation': { input: { person: Person; settings: DetailSettings }; result: Person }
    'pages/checkin/houseAddress': { query: { fullAddress?: string }; result: HouseEntry }
    'pages/checkin/searchContract': { query: { houseId: string }; result: ContractHouseEntry }
    /** In a room change, nothing is saved: `next` gets the check-out. */
    'pages/checkin/quit': {
      query: { checkInId: string; resubmit?: 1; isChangeRoom?: 1; source?: 'houseFul' }
      input?: { movesTo?: NewHouse; nextBegin: string; next(quit: LeavingQuit): unknown }
    }
  }
  interface Aliases {
    checkIns: typeof aliases
  }
}
