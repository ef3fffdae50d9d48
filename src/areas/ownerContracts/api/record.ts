import type { HouseType, RentalMode } from '@/areas/houses/codes'
import type { Confirmation, QuitSync, SigningKind } from '@/areas/tenantContracts/codes'
import type { Audit } from '@/areas/approvals/api'
import type { ContractFee, RentFree, RentStage, ScatteredPeriod } from '@/areas/billPlan/api'
import type { FreePosition, PayPattern, Scattered } from '@/areas/billPlan/codes'
import type { Agreement, CustomFieldValue } from '@/areas/contracts/api'
import type { ChosenBuilding } from '@/areas/houses/api/floors'
import type { OwnerPayee, PersonDetails, Principal } from '@/areas/people/api/customers'
import type { CertificateKind, CustomerType, Sex } from '@/areas/people/codes'
import type { QuitPayee } from '@/areas/people/rules/payee'
import type { Medium } from '@/areas/signing/rules/medium'
import type { FileRecord } from '@/core/api/files'
import { get, post, type ById, type Day, type Stamp } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type { HouseScope, OwnerMode, OwnerStatus, OwnerStage, PlaceScope } from '../codes'
import { readOwnerView } from '../rules/view'
import type { Allocation, SplitConfig, StoredSplit } from './split'

// An owner contract as its form sends it and its view gives it back. Amounts are fen; days are "YYYY-MM-DD" unless
// their type says otherwise.

/** The owner, with whoever signs for them and whoever gets their money. */
export interface OwnerSigner extends PersonDetails, Principal, OwnerPayee {
  customerType: CustomerType
  name: string
  phone: string
  gender: Sex
  certificateType: CertificateKind
  certificateNo: string
  /** The owner's papers and the agent's. */
  fileIds?: string[]
}

/** What every list tells of a contract. */
export interface OwnerTerms {
  contractMode: OwnerMode
  houseId: string
  housePid: string
  beginTime: Day
  endTime: Day
  /** None where the income is shared. */
  price?: Fen
  deposit?: Fen
  depositMonth: number
  periodMonth: number
  signEmpId: string
}

/** Everything else that its form asks. */
export interface OwnerDetails extends RentFree, Allocation {
  signType: SigningKind
  /** Given by the gateway. A contract that is made anew keeps it. */
  contractNo?: string
  /** The contract that it renews. */
  contractPid?: string
  houseScopeType: HouseScope
  /** Counts only while the contract has no house. */
  fullAddress: string
  buildingFloorRoomList: ChosenBuilding[]
  deptId: string
  maintainerId: string
  signTime: string
  deliveryTime?: Day
  /** How the house may be let: 1 whole, 2 by the room. */
  rentalTypeList: RentalMode[]
  contractMedium: Medium
  templateId?: string
  certPlatform?: number
  /** 1: the owner of a contract on paper is asked by SMS to confirm it. */
  sendFlg: number
  /** 1: an agent signs for the owner. */
  isProxy: 0 | 1
  freePeriodPosition: FreePosition
  payPattern?: PayPattern
  payPatternValue?: number | string
  zeroRentPeriod: Scattered
  scatteredInfoBefore?: ScatteredPeriod
  scatteredInfoAfter?: ScatteredPeriod
  stagedList: RentStage[]
  otherExpenses: ContractFee[]
  isProduceRentDeposit: 0 | 1
  /** What the house is expected to bring in a month, where that is shared. */
  predictRent?: Fen
  ownerContractAllocationConfig?: SplitConfig
  addExplanation?: string
  internalComment?: string
  lableList: string[]
  customFieldConfigList: CustomFieldValue[]
  /** Its attachments. */
  fileIds: string[]
}

/** How the end of a contract stands. */
export interface OwnerQuitState {
  breakIsSyncTenant?: QuitSync
  breakIsSign?: number
  breakTemplateId?: string
  breakEcontractId?: string
  /** 0: it was quit before quits could be taken back. */
  isCanBeRestored?: number
  /** JSON text: when the owner may sign the quit. */
  signDecision?: string
}

type Converted = 'beginTime' | 'endTime' | 'signTime' | 'ownerContractAllocationConfig' | 'isProduceRentDeposit'

/** The payee is that of the quit. */
export interface OwnerRecord extends Omit<OwnerTerms & OwnerDetails, Converted>, OwnerQuitState, QuitPayee, Audit {
  id: string
  tenantId: string
  contractNo: string
  status: OwnerStatus
  statusName: string
  contractStatus?: OwnerStage
  /** 1: may be quit while its approval runs. */
  auditingAllowBreak?: number
  isDelete: 0 | 1
  beginTime: Stamp
  endTime: Stamp
  signTime: Stamp
  /** It makes bills unless it says otherwise, and it may not say. */
  isProduceRentDeposit?: 0 | 1
  /** Why it was declared void. */
  invalidReason?: string
  houseAlias?: string
  houseType?: HouseType
  /** The house to open; none where it covers several, or only names an address. */
  jumpHouseId?: string
  roomQuantity: number
  deptName: string
  maintainerName: string
  signEmpName: string
  /** Of a contract on paper. */
  isSyncTenant?: Confirmation
  isSendEcontract: 0 | 1
  econtractId?: string
  isOpenAllocation: 0 | 1
  ownerContractAllocationConfig?: StoredSplit
  otherExpenseDTOList?: ContractFee[]
  contractAddAgreementList: Agreement[]
  fileDTOList: FileRecord[]
}

export interface OwnerView {
  ownerContractViewDTO: OwnerRecord
  /** Papers and accounts only for those who may see them. */
  contractSigner: OwnerSigner & { fileDTOList: FileRecord[] }
  /** The contracts that it follows, the latest first. */
  ownerContractViewDTOList?: OwnerRecord[]
}

export const viewOwnerContract = post<ById, OwnerView>('/app2b/owner_contract/view', { read: readOwnerView })
/** For the form that renews the contract or makes it anew. */
export const viewOwnerRenewal = get<ById, OwnerView>('/app2b/owner_contract/renew_view?id', { read: readOwnerView })
export const ownerContrActauditView = get<ById, OwnerView>('/app2b/owner_contract/audit_view?id', {
  read: readOwnerView,
})
/** By the id under which the quit is approved. */
export const auditOwnerBreakView = get<ById, OwnerView>('/app2b/owner_contract/audit_break_view?id', {
  read: readOwnerView,
})

export interface CoveredPlace {
  houseId: string
  houseType?: HouseType
  /** 1: it is let as a whole. */
  rentalMode?: RentalMode
  houseAlias?: string
  address: string
  contractScopeType: PlaceScope
  floorList: number[]
  doorplateList: string[]
}

export const listOwnerContractHouses = post<ById, CoveredPlace[]>('/app2b/owner_contract/list_house')
