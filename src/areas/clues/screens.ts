/*
 * Declares what each screen of this area is opened with and what it answers, by merging the
 * entries into the navigation module's `Screens` under their paths. It is types alone, with
 * nothing that runs. Shapes that several screens share are named first, so that lists or details
 * change together.
 */
import type { EmployeeRow } from '@/core/api/staff'
import type { IdName } from '@/core/endpoint'
import type { FoundHouse } from '@/areas/houses/rules/houseSearch'
import type { FromMessage } from '@/areas/messages/screens'
import type { ClueKind, ClueStatus, EnquiryKind, Pool } from './codes'

/** `type` is the pool; any `status` begins with the open ones; `seeTimeType` 1 today, 2 tomorrow, 3 the next week. */
export interface LeadListQuery {
  type?: Pool
  status?: number
  /**
   * Counted from 1, as `leadPresets` takes one off to index `seeSpans`: 2 gives days 1 to 1, and 3
   * gives days 1 to 7. The order there must match.
   */
  seeTimeType?: number
}

/**
 * `operateClue` passes `id` to edit a lead, or `reactivate` with the lead's id to bring it back,
 * each with the pool.
 */
export interface ClueFormQuery {
  id?: string
  reactivate?: string
  clueType?: Pool
}

type Detail = { query: { id: string } & FromMessage }
/**
 * `sourceOwner` is 1 for an owner's lead and left out for a tenant's.
 */
type Note = { query: { sourceId: string; sourceOwner?: 1 }; result: true }

declare module '@/core/navigation' {
  interface Screens {
    'pages/source/index': { query: LeadListQuery }
    'pages/source/detail': Detail
    'pages/source/ownerIndex': { query: LeadListQuery }
    'pages/source/ownerDetail': Detail
    'pages/source/onlineReservation': { query: LeadListQuery }
    'pages/source/onlineResDetail': Detail
    'pages/source/delegateIndex': { query: LeadListQuery }
    'pages/source/delegateDetail': Detail
    /** Both forms answer the pool that the lead now lies in. */
    'pages/source/addsource/index': { query: ClueFormQuery; result: Pool }
    'pages/source/addsource/addOwner': { query: ClueFormQuery; result: Pool }
    'pages/source/closesource/index': { query: { id: string; status: ClueStatus; type?: ClueKind } }
    'pages/source/shareList/index': { query: { id: string; type?: ClueKind } }
    'pages/source/follow-box/followUp': { query: Partial<Note['query']> & { cancelroomId?: string }; result: true }
    'pages/source/follow-box/remindUp': Note
    'pages/source/appoint': {
      /**
       * A single lead comes by its `id`; `input` has room for several.
       */
      query: { type: ClueKind; id?: string; deptId?: string }
      input?: { idList: string[]; typeName: string }
      result: true
    }
    /** For an enquiry it assigns at once. */
    'pages/source/assigned/assigned': {
      query: { type: ClueKind | EnquiryKind; id?: string; deptId?: string }
      result: EmployeeRow
    }
    'pages/source/houseListAddress': { input?: IdName[]; result: IdName[] }
    'pages/source/houseAddress': { input?: string; result: FoundHouse }
    'pages/source/selectNation/index': { query: { keyWords?: string }; result: string }
  }
}
