/*
 * Requests that act on an existing owner contract: confirming, voiding, deleting, editing, and
 * handling its quit. Those that alter something go through `change`, while checks and links go
 * through `post`. A check and the action it belongs to are separate calls that nothing here
 * chains, so the caller has to ask first and act on the answer.
 */
import type { PreviewQuery } from '@/areas/signing/api'
import type { InvitationData } from '@/areas/signing/rules/invitations'
import type { FileRecord } from '@/core/api/files'
import { change, post, type ById, type Stamp } from '@/core/endpoint'
import type { OwnerSigner } from './record'

export const inviteOwnerConfirm = change<ById>('/app2b/owner_contract/invite_confirm')

/** Refuses, with the reason, when it can't be declared void. */
export const checkOwnerContractVoidable = post<ById>('/app2b/owner_contract/check_voidable')
export const voidOwnerContract = change<ById & { invalidReason: string }>('/app2b/owner_contract/obsolete')
export const deleteOwnerContract = change<ById>('/app2b/owner_contract/delete')

/**
 * All four values are required, so a caller that alters one must send the present values of the
 * others too. `signTime` is a `Stamp` here, but a string in the contract's form.
 */
export const editOwnerSigning = change<
  ById & { deptId: string; maintainerId: string; signEmpId: string; signTime: Stamp }
>('/app2b/owner_contract/sign_edit')

/**
 * `fileIds` has to be omitted before it is declared again, because `FileRecord[]` doesn't fit the
 * inherited `string[]` and the interface wouldn't compile.
 */
export interface OwnerEdit extends Omit<OwnerSigner, 'fileIds'> {
  contractId: string
  isProxy: 0 | 1
  /** Here the records themselves, twice. */
  fileIds: FileRecord[]
  picVideoList: FileRecord[]
  rmPicVideoIdList: string[]
}

export const editOwnerSigner = change<OwnerEdit>('/app2b/owner_contract/edit_signer')

// After a quit. `noType` 1: it is older than 90 days · 2: money has moved for it · 4: old data · 6: the income was shared.

export const checkOwnerQuitEditable = post<ById, { isCanEdit: number; noType?: number }>(
  '/app2b/owner_contract/check_quit_editable',
)
export const checkOwnerQuitRestorable = post<ById, { isCanReduction: number; noType?: number }>(
  '/app2b/owner_contract/check_quit_restorable',
)
export const restoreOwnerQuit = change<ById>('/app2b/owner_contract/restore_quit')
/**
 * Every field of the answer is optional, so check for `confirmUrl` before using it.
 */
export const getOwnerQuitConfirmLink = post<{ contractId: string }, Partial<InvitationData> & { confirmUrl?: string }>(
  '/app2b/owner_contract/get_quit_confirm_link',
)
export const getOwnerQuitPreviewUrl = post<PreviewQuery, { breakViewUrl?: string }>(
  '/app2b/owner_contract/get_quit_preview_url',
  { fresh: true },
)
