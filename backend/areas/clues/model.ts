import type {
  ClueFields,
  ClueShare,
  Enquiry as EnquiryView,
  NoteDetails,
  OfferedHouse,
  SignedPeriod,
} from '@/areas/clues/api'
import type { ClueKind, ClueStatus, EnquiryKind } from '@/areas/clues/codes'
import type { Table } from '../../table'
import type { Picture } from '../houses/model'

/** Who looks after a lead, since when, and who handed it to them. */
export interface Held {
  id: string
  tenantId: string
  deptId: string
  assigneeId?: string
  assignedAt?: number
  dispatcherId?: string
  createTime: number
}

type StoredHouse = Omit<OfferedHouse, 'isFree' | 'picList'> & { isFree?: 0 | 1; pictures?: Picture[] }
export type StoredFields = Omit<ClueFields, 'houseList'> & { houseList?: StoredHouse[] }

export interface Clue extends Held, StoredFields {
  kind: ClueKind
  status: ClueStatus
  demandHouseTypeIds: string[]
  closingReason?: string
  /** The contract that was signed from it. */
  contractId?: string
  shares: ClueShare[]
}

export interface Enquiry extends Held, Omit<EnquiryView, 'roomPicList'> {
  kind: EnquiryKind
  pictures?: Picture[]
}

/** A message that waits for its time. It lapses with its note. */
export interface Reminder {
  id: string
  clueId: string
  /** Who set it. */
  empId: string
  /** They held the lead then, so whoever holds it by now is told. */
  isHolders: boolean
  time: number
  content: string
}

declare module '../../store' {
  interface Records {
    clues: Table<Clue, 'tenant'>
    enquiries: Table<Enquiry, 'tenant'>
    clueReminders: Table<Reminder>
  }
}

declare module '../followUps/actions' {
  interface FollowUpExtras extends NoteDetails, SignedPeriod {}
}
