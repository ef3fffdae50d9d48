import type { AfterRentApply } from '@/areas/afterRent/api/applications'
import type { StayingOccupant } from './api/changes'
import type { RentFree, RentStage } from '@/areas/billPlan/api'
import type { HouseEntry } from '@/areas/houses/api/houses'
import type { ChosenHouse } from '@/areas/houses/rules/houseSearch'
import type { FromMessage } from '@/areas/messages/screens'
import type { Fen } from '@/core/money'
import type { AliasTable } from '@/core/navigation'
import type { BillSnapshot } from './api/afterQuit'
import type { Companion, ContractHouse, ContractRecord, CostBearing, InvoiceInfo, SignedHouse } from './api/record'
import type { RefusedSublet } from './flows/begin'
import type { Prospect, SignedReservation } from './rules/entry'
import type { ContractFields } from './rules/fields'
import type { ContractListQuery } from './rules/list'
import type { PeriodLayout, PeriodTerms } from '@/areas/billPlan/rules/periods'

export const aliases = {
  'pages/contract/tenant/gradingTenant': { route: 'pages/contract/tenant/hierarchical', query: { only: 'scattered' } },
  'pages/contract/tenant/manageList': { route: 'pages/contract/tenant/togetherList', query: { kind: 'manager' } },
  'pages/contract/tenant/manageInfo': { route: 'pages/contract/tenant/togetherInfo', query: { kind: 'manager' } },
  'pages/contractSubcontract/tenant/setTenantCostBear': {
    route: 'pages/contractSubcontract/tenant/setCostBear',
    query: { sides: 'contracts', isFramework: 1 },
  },
} as const satisfies AliasTable

/** A new contract names its house; a renewal names the contract before it, with `addType`. */
export type ContractFormQuery = {
  /** Where it was begun: a house, a reservation's detail or menu, a lead, an online reservation. */
  type?: 'houseFul' | 'list' | 'reserveFul' | 'reserveOperateFul' | 'sourceTenant' | 'onlineResDetail'
  houseId?: string
  houseReserve?: 'houseReserve' | 'indexReserve'
  id?: string
  addType?: 'addType'
  /** The contract of `id` is made anew; with `renew`, after a refused approval. */
  contractResetStatus?: 'contractResetStatus'
  renew?: 'renew'
  /** A `ResetType`. */
  resetType?: number | string
  /** The tenant's application to stay on, and the months that it asks for. */
  roomExtendApplyId?: string
  renewalPeriod?: number | string
} & RenewalOrigin

export interface ContractFormInput {
  house?: HouseEntry
  reservation?: SignedReservation
  prospect?: Prospect
}

export interface PeriodsInput {
  terms: PeriodTerms & PeriodLayout & Partial<RentFree>
  /** The department's `rentalPeriodDefaultConfig`. */
  config?: object
  /** The lowest rent of a stage. */
  floor?: Fen
  /** The stages share out the contract's rent-free time. */
  hasRentFree?: boolean
}

export interface HousePicking {
  chosen?: readonly ContractHouse[]
  /** The ids of those that are there already: they are ticked, and can't be chosen again. */
  taken?: readonly string[]
  /** Only the houses of this contract are listed: to leave it, or to be told apart. */
  contractId?: string
  isLeaving?: boolean
  /** Why a house can't be chosen; when left out, whatever keeps it from being let. */
  refusalOf?: (house: ContractHouse) => string
  /** Houses without an area can be chosen whatever the company has decided. */
  ignoresArea?: boolean
  /** Of an open contract: the area that it allows, and how much of that is taken. */
  area?: { allowed: number; taken?: number }
  /** What is done with the choice; the screen stays unless it answers true. */
  confirm?: (houses: ContractHouse[]) => Promise<boolean>
}

export interface CompanionsInput {
  /** Of a contract that exists; a form that is filled in keeps them itself. */
  contractId?: string
  people: readonly Companion[]
  /** Managers have no settings, and no stay. */
  fields?: ContractFields
  term?: { beginTime: string; endTime: string }
  /** What is done with the whole list; the screen stays unless it answers true. */
  save?: (people: Companion[]) => Promise<boolean>
}

export interface InvoiceInput {
  invoice: InvoiceInfo
  phone: string
  customerType: number
  settings?: ContractFields['invoice']
  /** The screen stays unless it answers true. */
  save?: (invoice: InvoiceInfo) => Promise<boolean>
}

export interface CompanionOfContract {
  person: Companion
  contract: ContractRecord
  /** An approval keeps the contract's people as they are. */
  isHeld?: boolean
}

/** The tab that a contract's detail opens on. */
export type DetailTabSign = 'bill' | 'tenent' | 'property'

/** `type` while an approval holds the contract, `initFul` otherwise. */
export type QuitQuery = {
  id: string
  type?: string
  initFul?: string
  renew?: 'cancelRent'
  resubmit?: 1
  contratBreakId?: string
  /** The tenant's application, and the day that it asks for. */
  roomQuitId?: string
  quitTime?: number
}

/** Where a renewal was begun. */
export type RenewalOrigin = { goType?: string; houseAdd?: 'houseAdd'; houseType?: number | string }

declare module '@/core/navigation' {
  interface Screens {
    'pages/contract/tenant/index': { query: ContractListQuery }
    'pages/contract/tenant/detail': {
      query: { id: string; goType?: string; houseType?: number; tabSign?: DetailTabSign } & FromMessage
    }
    'pages/contract/tenant/addTenantContract': { query: ContractFormQuery; input?: ContractFormInput; result: string }
    'pages/contract/tenant/hierarchical': { query: { only?: 'scattered' }; input: PeriodsInput; result: PeriodLayout }
    /** `houseOnOff` 1: a typed address isn't enough. With `connectId`, that contract is tied to the house. */
    'pages/contract/tenant/houseAddress': {
      query: {
        fullAddress?: string
        connectId?: string
        ownerType?: string
        changeType?: string
        houseOnOff?: number
        bookSubType?: number
      }
      result: ChosenHouse
    }
    'pages/contract/tenant/houseList': { input: { houseIdList: string[] } }
    'pages/contract/tenant/houseListAddress': { input: HousePicking; result: ContractHouse[] }
    'pages/contract/tenant/checkedHouse': {
      input: { houses: readonly ContractHouse[] }
      result: ContractHouse[]
    }
    'pages/contract/tenant/togetherList': { query: { kind?: 'manager' }; input: CompanionsInput; result: Companion[] }
    'pages/contract/tenant/addInvoiceInfo': { input: InvoiceInput; result: InvoiceInfo }
    /** `sides` "contracts": between a framework contract and those under it. */
    'pages/contractSubcontract/tenant/setCostBear': {
      query: { isFramework?: 1; sides?: 'contracts' }
      input: CostBearing
      result: CostBearing
    }
    'pages/contract/tenant/togetherInfo': { query: { kind?: 'manager' }; input: CompanionOfContract }
    'pages/contract/tenant/quiteRoom': { input: CompanionOfContract; result: true }
    'pages/contract/tenant/signRoom': { query: { contractId: string } }
    'pages/contract/tenant/selectCheckIn': {
      query: { contractId: string }
      input?: StayingOccupant[]
      result: StayingOccupant[]
    }
    'pages/contract/customizeInfo': { input: { stages: readonly RentStage[] } }
    'pages/contractSubcontract/tenant/editInfo': { query: { id: string } }
    'pages/contractSubcontract/tenant/editSignHouseInfo': {
      query: { bizId: string }
      input: SignedHouse & { houseType?: number }
    }
    'pages/contractSubcontract/tenant/viewContractInvoice': { input: Pick<ContractRecord, 'invoicingList'> }
    'pages/contractSubcontract/tenant/waterElectricityRecord': { query: { checkInId?: string; contractId?: string } }
    'pages/contract/tenant/cancelRent': {
      query: QuitQuery & { editFul?: 'editFul'; isSublet?: 'true'; isSubletDetail?: 'true' }
      /** Of a sublet: the application that it carries out with `isSubletDetail`, or with `resubmit` the refused one. */
      input?: AfterRentApply | { refused: RefusedSublet }
    }
    /** A quit that is settled later, on the next screen. */
    'pages/contract/tenant/cancelRentNo': { query: QuitQuery & { editFul?: 'editFul' } }
    'pages/contractSubcontract/tenant/billplease': { query: QuitQuery }
    /** `id` is that of the room's row in `listContractHouses`. */
    'pages/contractSubcontract/tenant/roomCancelRent': {
      query: {
        id: string
        contractId?: string
        houseId?: string
        type?: string
        editFul?: string
        resubmit?: string
        contratBreakId?: string
        roomQuitId?: string
      }
    }
    /** `bizType` 1 edits the remark of a quit, 2 its vouchers. */
    'pages/contractSubcontract/contract/editSomeOther': {
      query: { id: string; bizType: 1 | 2 }
      input: Pick<ContractRecord, 'quiteComment' | 'breakFileDTOList'>
    }
    'pages/contractSubcontract/previewExpenseBill/index': { input: BillSnapshot & { billType: number; deptId: string } }
  }
  interface Aliases {
    tenantContracts: typeof aliases
  }
}
