import type { HouseType } from '@/areas/houses/codes'
import type { FileRecord } from '@/core/api/files'
import {
  change,
  get,
  post,
  type ById,
  type Day,
  type IdName,
  type Page,
  type PageQuery,
  type Sent,
  type Stamp,
} from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type { FollowUp } from '@/areas/followUps/api'
import type { Sex } from '@/areas/people/codes'
import {
  contactTypes,
  followStatuses,
  nameIn,
  type ClueStatus,
  type EnquiryStatus,
  type Pool,
  type PriceUnit,
} from './codes'

export interface Layout {
  room?: number
  livingRoom?: number
  kitchen?: number
  toilet?: number
}

/** A house or a project that an owner offers. */
export interface OfferedHouse extends Layout {
  id?: string
  cityId?: string
  cityName?: string
  areaId?: string
  areaName?: string
  townId?: string
  townName?: string
  address?: string
  area?: number
  decorationTypeId?: string
  roomTypeQuantity?: number
  roomQuantity?: number
  price?: Fen
  /** What its rent is typed in. */
  unit: PriceUnit
  leasePeriod?: number
  /** 1 while it stands empty. */
  isFree: 0 | 1
  picList: FileRecord[]
  picIdList?: string[]
}

/** What the forms of both kinds enter. */
export interface ClueFields {
  clueType: Pool
  name: string
  phone: string
  gender?: Sex
  socialAccount?: string
  sourceChannelId?: string
  sourceChannelName?: string
  urgencyLevel?: number
  leasePeriod?: number
  seeTime?: Day | number
  comment?: string
  // Of renters
  maritalStatus?: number
  nation?: string
  companyName?: string
  followStatus?: number
  predictCheckinTime?: Day | number
  cityId?: string
  cityName?: string
  locationInfo?: string
  minMoney?: Fen
  maxMoney?: Fen
  demandLabelList?: string[]
  // Of owners
  clueHouseType?: number
  houseList?: OfferedHouse[]
}

export type ClueForm = ClueFields & { id?: string; demandHouseTypeList?: string[] }

/** In the public pool `phone` and `socialAccount` come masked. */
export interface Clue extends ClueFields {
  id: string
  status: ClueStatus
  deptId: string
  originPhone: string
  originSocialAccount?: string
  demandHouseTypeList: IdName[]
  closingReason?: string
  createTime: Stamp
  /** The gateway names it here, and asks for its number. */
  followStatusName?: string
}

export interface NoteDetails {
  followType?: string
  /** When to be reminded. */
  reserveSeeTime?: Stamp
  houseId?: string
  housePid?: string
  fullAddress?: string
}
/** What a note is unless somebody chooses otherwise. */
export type UsualNote = Pick<NoteDetails, 'followType'>
export interface SignedPeriod {
  signedBeginTime?: Stamp
  signedEndTime?: Stamp
}
export type ClueNote = FollowUp & NoteDetails & SignedPeriod
type NewNote = NoteDetails & {
  renterClueId?: string
  ownerClueId?: string
  content: string
  picIdList: string[]
  isManual?: 1
}

/** With the criteria of `flows/filters.ts`. */
export type LeadQuery = PageQuery & { clueType?: Pool; fuzzyKeyword?: string }

/** Renters' requests name the assignee `userId`, the others `empId`; `userIdList` are those to be told. */
export interface Assignment {
  id?: string
  idList?: string[]
  userId?: string
  empId?: string
  userIdList?: string[]
}

/** `result` 1: the assignee stays within the company's limit for `ruleLimitTime` days. */
export interface LimitCheck {
  result: number
  currentClueTotal: number
  ruleLimitTime: number
}

/** Those of owners' leads name their time and writer in a way of their own. */
const readNote = (note: (ClueNote & { time?: number; person?: string }) | null | undefined) =>
  note && {
    ...note,
    createTime: note.createTime ?? note.time,
    createrName: note.createrName ?? note.person ?? '',
    followType: nameIn(contactTypes, Number(note.followType)) ?? note.followType,
  }

const readClue = (sent: Sent<Clue>) => ({
  ...sent,
  followStatus: sent.followStatus ?? followStatuses.find(({ name }) => name === sent.followStatusName)?.id,
})

const cluesAt = (base: string, take: string) => ({
  list: post<LeadQuery, Page<Clue>>(`${base}/list`),
  view: get<ById, Clue>(`${base}/view?id`, { read: readClue }),
  notes: get<ById, ClueNote[]>(`${base}/list_follow_up_by_id?id`, { read: notes => notes.map(readNote) }),
  add: change<ClueForm, string>(`${base}/add`),
  edit: change<ClueForm>(`${base}/edit`),
  reactivate: change<ClueForm>(`${base}/reactivate`),
  close: change<ById & SignedPeriod & { status: ClueStatus; closingReason: string }>(`${base}/close`),
  remove: change<ById>(`${base}/remove`),
  take: change<ById>(`${base}/${take}`),
  release: change<ById>(`${base}/turn_pub`),
  followUp: change<NewNote>(`${base}/follow_up`),
  checkLimit: post<Assignment, LimitCheck>(`${base}/assigned_limit_check`, { fresh: true }),
  assign: change<Assignment>(`${base}/assigned`),
  share: change<ById & { partnerIdList: string[] }>(`${base}/share`),
})
export const clueApi = {
  renter: cluesAt('/app2b/renter_clue', 'grab'),
  owner: cluesAt('/app2b/owner_clue', 'turn_private'),
}

export interface ClueShare extends ById {
  /** The partner. */
  name: string
  createrName: string
  createTime: Stamp
}
export const listClueShares = get<ById, ClueShare[]>('/app2b/renter_clue/list_shared_by_renter_clue_id?id')
export const listPartners = get<{ name: string }, IdName[]>('/app2b/resource_partner/list_select?name')

/** A viewing booked online, or an owner's delegation. */
export interface Enquiry extends Layout {
  id: string
  status: EnquiryStatus
  name: string
  phone: string
  gender?: Sex
  fullAddress: string
  sourceType: number
  deptId: string
  createTime: Stamp
  cancelReason?: string
  // Of viewings
  houseId?: string
  houseType?: HouseType
  seeTime?: Stamp
  seeHour?: number
  // Of delegations
  type?: number
  cityId?: string
  cityName?: string
  orientation?: number
  orientationName?: string
  area?: number
  price?: Fen
  roomPicList?: FileRecord[]
}

const enquiriesAt = (base: string) => ({
  list: post<LeadQuery, Page<Enquiry>>(`${base}/list`),
  view: get<ById, Enquiry>(`${base}/view?id`),
  toPublic: change<ById>(`${base}/turn_pub_clue`),
  toPrivate: change<ById>(`${base}/turn_private_clue`),
  cancel: change<ById & { reason: string }>(`${base}/cancel`),
  assign: change<Assignment>(`${base}/assigned`),
})
export const enquiryApi = { online: enquiriesAt('/app2b/reservation'), delegate: enquiriesAt('/app2b/delegate') }
