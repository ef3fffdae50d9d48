/*
 * The payee's account as an application for payment holds it, and the call that saves a corrected
 * one.
 */
import type { CustomerType } from '@/areas/people/codes'
import type { Annex, FileRecord } from '@/core/api/files'
import { change } from '@/core/endpoint'

export interface ApplicationPayee {
  payeeType?: CustomerType
  payeeName?: string
  payeePhone?: string
  idNo?: string
  paymentAccountType?: number
  bankAccountType?: number
  bankCardNo?: string
  bankName?: string
  branchBankName?: string
}

/** What the payee's editor reads of an application for payment. */
export interface PayeeOfApplication extends ApplicationPayee {
  id: string
  deptId?: string
  applyRemarks?: string
  receiverAccountPlatform?: number
  annexList?: FileRecord[]
}

/**
 * Attachments are read as `FileRecord`s but saved as `Annex`es, and those taken away are named by
 * id in `rmAnnexIdList`, which is required even when empty.
 */
export const payeeEdit = change<
  ApplicationPayee & { id: string; applyRemarks?: string; annexList: Annex[]; rmAnnexIdList: string[] }
>('/app2b/payment_apply/payee_edit')
