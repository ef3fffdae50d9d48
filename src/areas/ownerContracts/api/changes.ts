import type { SigningKind } from '@/areas/tenantContracts/codes'
import type { ContractFee, PlanBill, PlanGroup, RentStage } from '@/areas/billPlan/api'
import type { Payday } from '@/areas/billPlan/rules/payday'
import type { CustomerType } from '@/areas/people/codes'
import { change, post, type ById, type Day, type Stamp } from '@/core/endpoint'
import type { Fen } from '@/core/money'

// Changing a contract that runs, with an owner or with a tenant. Days are milliseconds, except those of a plan.

export interface ContractChange {
  ownerContractId?: string
  renterContractId?: string
  originBeginTime: number
  originEndTime: number
  originPrice: Fen
  newBeginTime: number
  newEndTime: number
  newPrice: Fen
  newPredictBeginTime?: number
  newPredictEndTime?: number
  comment: string
}

/** The change that is saved together with the bills. */
interface WithChange {
  isChangeAndReset?: boolean
  changeRecordAddForm?: ContractChange
}

export interface BillResetInfo extends Payday {
  id: string
  deptId: string
  price: Fen
  periodMonth: number
  beginTime: Stamp
  endTime: Stamp
  /** All that can be reset: what lies before has been paid. */
  resetBeginTime: Stamp
  resetEndTime: Stamp
  stagedList: RentStage[]
  /** Of a tenant's contract. */
  contractDeposit?: Fen
  depositEditable?: number
  houseId: string
  customerType: CustomerType
  phone: string
  managerPhone: string
  signTime: Day
  signType: SigningKind
}

type StageDay = 'beginTime' | 'endTime' | 'periodBeginTime' | 'periodEndTime'
interface SentStage extends Omit<RentStage, StageDay> {
  beginTime: Stamp | Day
  endTime: Stamp | Day
  periodBeginTime?: Stamp | Day
  periodEndTime?: Stamp | Day
}

export interface BillResetTerms extends Payday, WithChange {
  contractId: string
  deptId: string
  beginTime: Stamp | Day
  endTime: Stamp | Day
  price: Fen
  contractDeposit?: Fen
  stagedList: SentStage[]
  otherExpenses: ContractFee[]
  followPeriodsNum?: number
}

/** The days of a reset's bills travel as moments, and once more as they were planned; those of their lines don't. */
interface ResetBill extends Omit<PlanBill, 'billDate' | 'beginDate' | 'endDate'> {
  billDate: Stamp | Day
  beginDate: Stamp | Day
  endDate: Stamp | Day
  billDateBefore: Stamp | Day
  beginDateBefore: Stamp | Day
  endDateBefore: Stamp | Day
}
export type ResetGroup = Omit<PlanGroup, 'bills'> & { bills: ResetBill[] }

/** With `isCanReset` 0 and `type` 1, a tenant's bills can be made anew, but not together with a change of the contract. */
interface BillResetCheck {
  isCanReset: 0 | 1
  type?: number
  descirbe?: string
}

/** Of the contract's bills, all that nothing has been paid of. */
const always = { resetBillIdList: [] }

const changesOf = (family: string) => ({
  addChange: change<ContractChange>(`/app2b/${family}_change/add`),
  /** True while no money has come or gone. */
  checkResettable: post<ById, boolean>(`/app2b/${family}/check_resettable`),
  checkBillReset: post<ById, BillResetCheck>(`/app2b/${family}/check_bill_reset`),
  viewBillReset: post<ById, BillResetInfo>(`/app2b/${family}/view_bill_reset`, { always }),
  previewBillReset: post<BillResetTerms, PlanGroup[]>(`/app2b/${family}/preview_bill_reset`, { always, fresh: true }),
  saveBillReset: change<BillResetTerms & ById & { billInfoList: ResetGroup[]; paymentMethod?: string }>(
    `/app2b/${family}/save_bill_reset`,
    { always },
  ),
})

export const contractChanges = { owner: changesOf('owner_contract'), tenant: changesOf('renter_contract') }
