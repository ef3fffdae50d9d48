import { open } from '@/core/navigation'

/**
 * Where codes lead, by what their text contains; the first that fits counts. The code travels as input: if an
 * address could carry it, a link would be enough to make somebody confirm a stranger's sign-in or payment.
 */
const targets: { contains: string[]; follow: (text: string) => unknown }[] = [
  {
    contains: ['WA_TRANSFER_APPLY_SCAN_REG_', 'WA_TRANSACTION_CONFIRM_SCAN_REG_', 'WA_WITHDRAW_APPLY_SCAN_REG_'],
    follow: traceId => open('pages/mine/confirmPayment', {}, { traceId }),
  },
  { contains: ['WA_AUTHORIZE_SCAN_REG_'], follow: traceId => open('pages/mine/walletScanAuth', {}, { traceId }) },
  { contains: ['/loginqrcode/emp/'], follow: q => open('pages/login/grantwebqrcodelogin', {}, { q }) },
  { contains: ['/reportingInstallation/'], follow: q => open('pages/reportingInstallation/add', { q }) },
]

/** Opens what a scanned code is for, or a screen that says that it isn't for this app. */
export function followCode(text: string): void {
  const target = targets.find(({ contains }) => contains.some(part => text.includes(part)))
  if (target) target.follow(text)
  else void open('pages/addressBook/scanNoResult')
}
