/*
 * Lets someone confirm a running payment by scanning its code, as an alternative to typing the SMS
 * code. Each kind of code gets the same three endpoints, and all three go through `check`. On an
 * unknown device `check` answers `newDevice`; the two handlers at the end then send and take a
 * code and add the device to `trustedDevices`, after which the same scan can succeed.
 */
import { checkScanVerifyCode, scanEndpoints, sendScanVerifyCode, type Scan } from '@/areas/wallet/api/scan'
import { ScanResult, TransactionStatus, VerifyMode, type ScanKind, scanPrefixes } from '@/areas/wallet/codes'
import { answer, fail, type Context } from '../../context'
import { isPassword } from '../accounts/passwords'
import { sendSmsCode, takeSecurityFactor, takeSmsCode } from '../accounts/smsCodes'
import { authorisationOf } from './access'
import { complete, payerOf, receiverOf } from './payments'
import { statusOf } from './state'

/**
 * Trust belongs to the pair: a device accepted for one account is still new for another.
 */
const deviceKey = ({ me }: Context, deviceId: string) => `${me.account.id}/${deviceId}`
const codeKey = ({ me }: Context) => `wallet/device/${me.account.id}`

function handlersOf(kind: ScanKind) {
  // The prefix keeps a code of one kind from being used at the endpoints of another, where it
  // counts as lapsed.
  const find = ({ store }: Context, traceId: string) =>
    traceId.includes(scanPrefixes[kind])
      ? store.wallet.transactions.all().find(({ request }) => request?.traceId === traceId)
      : undefined

  /** Who scans is told by the session, whatever `empId` says. */
  function check({ traceId, deviceId }: Scan, context: Context): ScanResult {
    const { store, me } = context
    const transaction = find(context, traceId)
    // `statusOf` is asked because the stored status doesn't show that the time has run out.
    if (!transaction || statusOf(store, transaction) !== TransactionStatus.running) return ScanResult.lapsed
    const wallet = payerOf(store, transaction)
    const { empId } = me.employee
    // Whoever confirms by scanning for this wallet may do so, and so may its owner in any mode.
    const isManager = authorisationOf(wallet, empId)?.transactionVerifyMode === VerifyMode.scan
    if (!isManager && wallet.ownerId !== empId) return ScanResult.noRight
    // Comes before the device, since `affirm` can't go on without this password.
    if (!me.account.safePassword) return ScanResult.noPassword
    return store.wallet.trustedDevices.has(deviceKey(context, deviceId)) ? ScanResult.ok : ScanResult.newDevice
  }

  const endpoints = scanEndpoints[kind]
  return [
    answer(endpoints.check, check),

    answer(endpoints.info, (scan, context) => {
      const { store } = context
      if (check(scan, context) !== ScanResult.ok) fail('二维码已失效，请重新扫码')
      const transaction = find(context, scan.traceId)!
      return {
        amount: transaction.amount,
        serviceFee: 0,
        handlingFee: transaction.fee,
        accountName: payerOf(store, transaction).alias,
        receiverName: receiverOf(store, transaction),
        summary: transaction.summary,
      }
    }),

    answer(endpoints.affirm, ({ securePassword, ...scan }, context) => {
      const { store, me } = context
      // Checked afresh, because the payment may have lapsed or been paid since the scan. The
      // result is returned, not thrown, so that the caller can tell a new device from a lapsed
      // code.
      const result = check(scan, context)
      if (result !== ScanResult.ok) return result
      // This is the password of the scanning person's account, not the wallet's trade password. A
      // wrong one leaves the payment running.
      if (!isPassword(securePassword, me.account.safePassword)) fail('安全密码错误')
      complete(store, find(context, scan.traceId)!)
      return ScanResult.ok
    }),
  ]
}

export const scanHandlers = [
  ...(Object.keys(scanPrefixes) as ScanKind[]).flatMap(handlersOf),

  answer(sendScanVerifyCode, (query, context) => {
    const { store, me } = context
    // Must succeed before the SMS is sent.
    takeSecurityFactor(store, query)
    sendSmsCode(store, me.account.phone, { key: codeKey(context), about: '新设备确认支付，' })
  }),

  answer(checkScanVerifyCode, ({ verifyCode, deviceId }, context) => {
    // A refused code ends the request here, so the device isn't added.
    takeSmsCode(context.store, codeKey(context), verifyCode)
    context.store.wallet.trustedDevices.add(deviceKey(context, deviceId))
  }),
]
