import { open, openPlace, placeAt, type Place } from '@/core/navigation'

/** What codes lead to, by what their text contains; the first that fits counts. */
const targets: { contains: string[]; place: (text: string, empId: string) => Place }[] = [
  {
    contains: ['WA_TRANSFER_APPLY_SCAN_REG_', 'WA_TRANSACTION_CONFIRM_SCAN_REG_', 'WA_WITHDRAW_APPLY_SCAN_REG_'],
    place: traceId => placeAt('pages/mine/confirmPayment', { traceId }),
  },
  { contains: ['WA_AUTHORIZE_SCAN_REG_'], place: traceId => placeAt('pages/mine/walletScanAuth', { traceId }) },
  { contains: ['/loginqrcode/emp/'], place: (q, empId) => placeAt('pages/login/grantwebqrcodelogin', { q, empId }) },
]

/** Opens what a scanned code is for, or a screen that says that it isn't for this app. */
export function followCode(text: string, empId: string): void {
  const target = targets.find(({ contains }) => contains.some(part => text.includes(part)))
  if (target) void openPlace(target.place(text, empId))
  else void open('pages/addressBook/scanNoResult')
}
