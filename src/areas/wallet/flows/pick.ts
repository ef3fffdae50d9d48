import { lazy } from '@/components/common/lazy'
import { openPopup } from '@/components/overlay/dialogs'
import type { ListedWallet } from '../rules/operations'

const WalletPicker = lazy(() => import('../components/WalletPicker.vue'))

/** One of the wallets; undefined when the user just closed the sheet. */
export async function pickWallet<Wallet extends ListedWallet>(title: string, wallets: readonly Wallet[]) {
  const [id] = (await openPopup(WalletPicker, { title, wallets })) ?? []
  return wallets.find(wallet => wallet.id === id)
}

/** The ids of some of the wallets; none stands for all. */
export const pickWallets = (title: string, wallets: readonly ListedWallet[], chosen: readonly string[]) =>
  openPopup(WalletPicker, { title, wallets, chosen })
