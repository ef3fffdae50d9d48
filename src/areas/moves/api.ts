import type { HouseType } from '@/areas/houses/codes'
import type { ChangeReason } from '@/areas/afterRent/api/applications'
import type { ConfirmedPlan, PlanGroup } from '@/areas/billPlan/api'
import type { CheckInPayload, FeePreviewQuery, StayFee } from '@/areas/checkIns/api'
import type { CheckOutRequest, PayInfo, QuitLine, QuitRequest, StayLine, StoredQuit } from '@/areas/endings/api'
import type { PaymentRecord } from '@/areas/fees/rules/payment'
import type { PropertyDelivery } from '@/areas/handover/api'
import type { ContractPayload, PlanQuery, SavedContract } from '@/areas/tenantContracts/api/drafting'
import { change, get, post } from '@/core/endpoint'
import type { Fen, Yuan } from '@/core/money'

// A move ends one record and begins the next, in one save. What is due back on the first can pay bills of the second.

export interface CarryOverQuery {
  quitBillDetailList: QuitLine[]
  /** 1: the refund is carried over. */
  isBreakDeduct: 0 | 1
}

export interface MovePreview {
  /** The new bills. What the refund pays of a line is its `occurredMoney`. */
  addCalDtoList: PlanGroup[]
  quitBillDetailList: QuitLine[]
  /** How much of the refund they take, if any. */
  paidMoney?: Fen
  /** Proposed as the payment's note. */
  comment?: string
}

/** With `checkInId` it follows on that check-in, and not on a contract. Only several houses are listed. */
export type NewContract = Omit<ContractPayload, 'houseIdList'> & { houseIdList?: string[]; checkInId?: string }

/** `isBreakDeduct` counts only with a refund, which alone makes `isChangeRoom` 1 in a room change. */
export type MovePreviewQuery = PlanQuery &
  Pick<CarryOverQuery, 'quitBillDetailList'> & {
    checkInId?: string
    name?: string
    managerPhone?: string
    isChangeRoom?: 1
    isBreakDeduct?: 0 | 1
  }

/**
 * Who is paid, and how, is said of the whole move. `totalMoney` is in yuan where a contract follows, and negative when the
 * occupant is owed; where another check-in does, it is in fen and without sign.
 */
export type StayQuit = Omit<CheckOutRequest, 'payInfo' | 'payeeInfo'> & { terminateBizType: number; totalMoney: number }

/** The new contract's bills, from which its snapshot is made. */
export interface MoveBills {
  isBreakDeduct: 0 | 1
  totalBreakDeductAmount: Yuan
  addBillInfoList: PlanGroup[]
}

/** What only a move says of its new contract. */
export interface MovedInto {
  /** The contract that it takes the place of. */
  breakContractId?: string
  houseType?: HouseType
  /** The signing employee's department, where it is known. */
  signDeptId?: string
  assistEmpName?: string
  /** Only of an electronic contract. Its template is always one that is certified. */
  notCertified?: 0
  isFinancialMonthly?: 0 | 1
  actualContractBill: MoveBills
  originalContractBill: MoveBills
}

export type MovedContract = NewContract & ConfirmedPlan & Partial<MovedInto>

export interface MoveRequest<Quit = QuitRequest & { totalMoney?: Yuan }> extends Partial<ChangeReason> {
  addInfo: MovedContract
  quitInfo: Quit
  /** How what is marked as settled was paid. */
  payInfo: PayInfo
  isBreakDeduct: 0 | 1
  /** What the settlement comes to; negative when the tenant is owed. */
  carryOverMoney: Fen
  /** The application that it carries out. */
  roomChangeApplyId?: string
  /** The refused approval that it is submitted in place of. */
  auditInstanceId?: string
}

/** Nothing is saved unless it is allowed, nor with `isCertified` 0: the tenant's identity couldn't be verified. */
export type MoveReply = SavedContract & { isAllowedHandleBusiness: boolean; isCertified?: 0 | 1 }

const endpointsOf = (name: string) => ({
  preview: post<MovePreviewQuery, MovePreview>(`/app2b/renter_contract/calc_${name}_bill`, { fresh: true }),
  /** The document's link; with `isHtml`, its text with the places to fill in. */
  document: post<MovedContract & { isHtml?: 1 }, string | undefined>(`/app2b/renter_contract/preview_${name}`, {
    fresh: true,
  }),
  save: change<MoveRequest | MoveRequest<StayQuit>, MoveReply>(`/app2b/renter_contract/${name}`),
})

export const moveEndpoints = { change: endpointsOf('change_room'), sublet: endpointsOf('sublet') }

/** A room change that was refused. Gateways that keep no more than its reason and contracts have the rest entered anew. */
export interface RefusedChange extends ChangeReason, Partial<Pick<MoveRequest, 'isBreakDeduct' | 'roomChangeApplyId'>> {
  originalContractId: string
  newContractId: string
  /** The handover of the new house. */
  delivery?: PropertyDelivery
  quitInfo?: StoredQuit
  /** The new bills as they were confirmed, and as their terms had given them. */
  billInfos: PlanGroup[]
  originalContractBill?: Pick<MoveBills, 'addBillInfoList'>
  payment?: PaymentRecord
}

export const getRefusedChange = get<{ instanceId: string }, RefusedChange>(
  '/app2b/renter_contract/change_room_again_audit_info?instanceId',
)

// A check-in says the same under names of its own. In the preview, `id` is the check-in that is left.

export const houseCheckInChangeRoomCalView = post<
  FeePreviewQuery & { quitFeeInfoList: StayLine[]; isBreakDeduct: 0 | 1; carryOverMoney?: Fen },
  { feeInfoList: StayFee[]; quitFeeInfoList: (StayLine & { isHidden?: boolean })[]; comment?: string }
>('/app2b/house_check_in/change_room/cal_view', { fresh: true, always: { isChangeRoom: 1 } })

export interface StayMoveRequest extends Pick<MoveRequest, 'roomChangeApplyId'> {
  /** With an application its time is a day, and else a moment. */
  payInfo: Omit<PayInfo, 'practicalTime'> & { practicalTime?: string | number }
  /** With an application it names the old check-in, as `tenantId` too. */
  addInfo: CheckInPayload & { billFeeList: StayFee[]; tenantId?: string }
  quitInfo: StayQuit
}

export const changeCheckInRoom = change<StayMoveRequest, { id: string; auditFlag?: 0 | 1 }>(
  '/app2b/house_check_in/change_room',
)
