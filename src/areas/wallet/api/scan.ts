/*
 * Declares the requests for confirming a scanned transaction and for verifying the device that
 * does it. Each kind of transaction has the same three under the same names: `check` and `affirm`
 * answer a result code, while `info` answers the amounts and names.
 */
import { change, post } from '@/core/endpoint'
import type { Fen } from '@/core/money'
import type { ScanResult } from '../codes'

export interface Scan {
  traceId: string
  empId: string
  deviceId: string
}

/** The transaction that a scanned code stands for. */
export interface ScanConfirmInfo {
  amount: Fen
  serviceFee: Fen
  handlingFee: Fen
  accountName?: string
  receiverName?: string
  summary?: string
}

/**
 * The password travels with `affirm` alone; `check` and `info` send the bare scan.
 */
type Affirmation = Scan & { securePassword: string }

/**
 * The keys match those of `scanPrefixes`, so a `ScanKind` can index this object; a new kind needs
 * an entry in both.
 */
export const scanEndpoints = {
  transfer: {
    check: post<Scan, ScanResult>('/wallet/biz/transfer_scan_check', { fresh: true }),
    info: post<Scan, ScanConfirmInfo>('/wallet/biz/transfer_scan_info'),
    affirm: change<Affirmation, ScanResult>('/wallet/biz/transfer_scan_affirm'),
  },
  payment: {
    check: post<Scan, ScanResult>('/wallet/biz/agent_pay_scan_check', { fresh: true }),
    info: post<Scan, ScanConfirmInfo>('/wallet/biz/agent_pay_scan_info'),
    affirm: change<Affirmation, ScanResult>('/wallet/biz/agent_pay_scan_affirm'),
  },
  withdrawal: {
    check: post<Scan, ScanResult>('/wallet/biz/withdraw_scan_check', { fresh: true }),
    info: post<Scan, ScanConfirmInfo>('/wallet/biz/withdraw_scan_info'),
    affirm: change<Affirmation, ScanResult>('/wallet/biz/withdraw_scan_affirm'),
  },
}

// A device that confirms for the first time is verified by SMS.

export const sendScanVerifyCode = change<{ phoneNumber: string; apiFactor?: string; apiSecurityKey?: string }>(
  '/wallet/biz/scan_send_verify_code',
  { always: { throwing: true }, repeatable: true },
)
/**
 * Unlike the request that sends the code, this one names the device.
 */
export const checkScanVerifyCode = change<{ phoneNumber: string; verifyCode: string; deviceId: string }>(
  '/wallet/biz/scan_check_verify_code',
  { repeatable: true },
)
