import { useRecord, type RecordState } from '@/components/frame/useRecord'
import { emitEvent } from '@/core/events'
import { screens, useScreen, useScreenContext } from '@/core/navigation'
import { isOk, type Envelope } from '@/core/request'
import { listWalletAuth, type WalletAccount } from '../api/accounts'
import { isWalletOperationSupported, UNSUPPORTED, type WalletRight } from '../rules/operations'

/** The wallet that a screen is for, with what else it needs. It fails where the wallet doesn't offer the operation. */
export function useWallet<More extends object = object>(
  id: string,
  operation: WalletRight,
  more?: { [Name in keyof More]: () => Promise<Envelope<More[Name]>> },
): RecordState<{ wallet: WalletAccount } & More> {
  return useRecord(async () => {
    const list = await listWalletAuth()
    if (!isOk(list)) return { msg: list.msg }
    const wallet = list.data?.find(row => row.id === id)
    if (!isWalletOperationSupported(wallet, operation)) return { msg: UNSUPPORTED }
    const requests = Object.entries<() => Promise<Envelope>>(more ?? {})
    const replies = await Promise.all(requests.map(([, ask]) => ask()))
    const refusal = replies.find(reply => !isOk(reply))
    if (refusal) return { msg: refusal.msg }
    const parts = Object.fromEntries(requests.map(([name], index) => [name, replies[index]!.data])) as More
    return { code: list.code, data: { wallet: wallet!, ...parts } }
  })
}

/** Of what such a screen can do without, a refusal brings nothing. A lost connection still holds it up: ask silently. */
export async function ifTold<Data>(request: Promise<Envelope<Data>>): Promise<Envelope<Data | undefined>> {
  const reply = await request
  return isOk(reply) ? reply : { code: 200 }
}

const WALLET_HOME = 'pages/wallet/index'

/** Answers the way from this screen to the wallet's home, which then shows the wallet of the id, or else all. */
export function useWayHome(): (walletId?: string) => void {
  const { entry } = useScreenContext()!
  const { finish, redirect } = useScreen()
  return walletId => {
    const own = screens.indexOf(entry)
    const home = screens.findLastIndex(({ route }, index) => index < own && route === WALLET_HOME)
    if (home < 0) return redirect(WALLET_HOME, { acceptOkId: walletId })
    emitEvent('showWallet', walletId)
    finish(undefined, own - home)
  }
}
