// The lists that several houses, tenants or owners are chosen from
import type { HouseType, SearchPurpose } from '@/areas/houses/codes'
import type { CustomerType } from '@/areas/people/codes'
import type { HouseEntry } from '@/areas/houses/api/houses'
import { post, type Page, type PageQuery, type Stamp } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type { PartyStanding } from '../codes'

/** A house, or a person with their contract or stay. */
export interface SelectRow {
  id: string
  houseId: string
  housePid: string
  houseAlias?: string
  fullAddress: string
  actualPrice?: Fen
  customerType?: CustomerType
  name?: string
  phone?: string
  managerName?: string
  managerPhone?: string
  beginTime?: Stamp
  endTime?: Stamp
  /** Why it can't be chosen. */
  statusName?: string
}

/** A tenant or an owner with their contract. */
export interface PartyRow extends SelectRow {
  /** Of a check-in, its `CheckInStatus`. */
  status: PartyStanding
}

type Optional<Value> = Value | '' | null

interface SelectQuery extends PageQuery {
  fuzzyKeyword?: string
  status?: Optional<number>
}

export interface HouseSelectQuery extends SelectQuery {
  isHasBook?: number
  isLocked?: number
  houseType?: Optional<HouseType>
  actualPriceBegin?: Optional<Fen>
  actualPriceEnd?: Optional<Fen>
  /** 1: whole houses in place of their rooms. */
  mainRoom?: Optional<number>
  isIncludePubArea?: number
  isUnDeviceReport?: number
  deptId?: string
  maintainerId?: string
}

export interface PartySelectQuery extends SelectQuery {
  beginTime?: string
  endTime?: string
  signTimeStart?: string
  signTimeEnd?: string
  signEmpId?: string
  signDeptId?: string
  /** Check-ins, in place of tenants. */
  useBiz?: typeof SearchPurpose.bill
}

export type SelectableHouse = SelectRow &
  HouseEntry & {
    /** Who holds it. `renterModelType` is a `CheckInModel`. */
    houseCheckId?: string
    renterContractId?: string
    renterModelType?: number
  }

export const listSelectHouse = post<HouseSelectQuery, Page<SelectableHouse>>('/app2b/house_pub/list_select_house')
/** Those of the chosen houses that still exist. */
export const getSelectHouseData = post<{ houseIdList: string[] }, { houseIdList: string[] }>(
  '/app2b/house_pub/get_select_house_data',
)
export const listSelectTenants = post<PartySelectQuery, Page<PartyRow>>('/app2b/house_check_in/list_select')
export const listSelectOwners = post<PartySelectQuery, Page<PartyRow>>('/app2b/owner_contract/list_select_contract')
