import { open, type Query } from '@/core/navigation'

/** What codes lead to, by what their text contains; the first that fits counts. */
const targets: { contains: string[]; route: string; query: (text: string, empId: string) => Query }[] = [
  {
    contains: ['WA_TRANSFER_APPLY_SCAN_REG_', 'WA_TRANSACTION_CONFIRM_SCAN_REG_', 'WA_WITHDRAW_APPLY_SCAN_REG_'],
    route: 'pages/mine/confirmPayment',
    query: traceId => ({ traceId }),
  },
  { contains: ['WA_AUTHORIZE_SCAN_REG_'], route: 'pages/mine/walletScanAuth', query: traceId => ({ traceId }) },
  { contains: ['/loginqrcode/emp/'], route: 'pages/login/grantwebqrcodelogin', query: (q, empId) => ({ q, empId }) },
]

/** Opens what a scanned code is for, or a screen that says that it isn't for this app. */
export function followCode(text: string, empId: string): void {
  const target = targets.find(({ contains }) => contains.some(part => text.includes(part)))
  if (target) void open(target.route, target.query(text, empId))
  else void open('pages/addressBook/scanNoResult')
}
