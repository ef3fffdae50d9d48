import { computed } from 'vue'
import { useScreen } from '@/core/navigation'
import type { Envelope } from '@/core/request'
import { getWalletAmountStat, type WalletAmounts } from '@/areas/wallet/api/statements'
import { getTransactionVerifyMode, type Verification } from '@/areas/wallet/api/transactions'
import { VerifyMode } from '@/areas/wallet/codes'
import { reportUnsettled } from '@/areas/wallet/flows/unsettled'
import { useWallet } from '@/areas/wallet/flows/useWallet'
import type { Payer } from '@/areas/wallet/rules/payment'

type Requests<Parts> = { [Name in keyof Parts]: () => Promise<Envelope<Parts[Name]>> }

/** For the forms that lead to a payment: the wallet with its balance, and first of all how an earlier payment has ended. */
export function usePayingWallet<More extends object>(
  id: string,
  operation: 'withdraw' | 'transfer',
  more: Requests<More>,
) {
  type Parts = More & { amounts: WalletAmounts; verification: Verification }
  const record = useWallet<Parts>(id, operation, {
    ...more,
    amounts: () => getWalletAmountStat({ id }),
    verification: () => getTransactionVerifyMode({ id }),
  } as Requests<Parts>)
  useScreen().onShow(() => void reportUnsettled())
  // Who has no way of their own may be told nothing at all.
  const usual = { transactionVerifyMode: VerifyMode.sms }
  const payer = computed<Payer>(() => ({ ...record.data!.wallet, ...usual, ...record.data!.verification }))
  return { record, payer }
}
