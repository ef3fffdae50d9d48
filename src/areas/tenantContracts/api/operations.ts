import type { ConfirmedPlan } from '@/areas/billPlan/api'
import type { CustomerType } from '@/areas/people/codes'
import { change, post, type ById, type Stamp } from '@/core/endpoint'
import type { QuitReply, QuitRequest } from '@/areas/endings/api'

// What can be done with a contract without a form of its own, and what is asked before.

export interface VoidInfo {
  /** Other than 0: it ended in a room change, which a void can't undo. */
  type?: number
  /** The contract that it has replaced can be put back in force. */
  isCanReductionOriginal?: number
}

export const getRenterContractVoidInfo = post<ById, VoidInfo>('/app2b/renter_contract/pre_invalid')
export const deleteTenantContract = change<ById>('/app2b/renter_contract/delete')

export interface ConfirmationCode {
  /** Missing once it is confirmed. */
  confirmUrl?: string
  customerType: CustomerType
  signerName: string
  signerPhone: string
  managerName: string
  managerPhone: string
}

/** Of the contract; once it is quit, of its quit. */
export const getContractConfirmCode = post<{ contractId: string }, ConfirmationCode>(
  '/app2b/renter_contract/get_confirm_code',
  { fresh: true },
)
export const inviteToConfirmContract = change<ById>('/app2b/renter_contract/invite_to_confirm')
/** Reminds the tenant, or the co-resident that is named. */
export const remindFaceVerification = change<{ contractId: string; togetherId?: string }>(
  '/app2b/renter_contract/remind_face_verification',
)
/** Opens the meters' accounts ahead of the term. */
export const openContractDevices = change<ById>('/app2b/renter_contract/open_smart_devices')

// A framework contract isn't renewed: its term is lengthened.

export const extendContractDuration = change<ById & ConfirmedPlan & { endTime: Stamp; fileIdList: string[] }>(
  '/app2b/renter_contract/extend_duration',
)

/** Takes one room out of a contract, a half-open one without a form; `id` is that of the room's row. */
export const quitContractRoom = change<(ById & Pick<QuitRequest, 'extraScene'>) | QuitRequest, QuitReply | void>(
  '/app2b/renter_contract_extra/break_rent',
)
