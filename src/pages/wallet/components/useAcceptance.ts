import { toast } from '@/core/feedback'
import { useScreen } from '@/core/navigation'
import type { PaymentEnd } from '@/areas/wallet/flows/payment'
import { useWayHome } from '@/areas/wallet/flows/useWallet'

/** Where a payment leads once it has ended: to the result, or from the provider's page straight to the wallet. */
export function useAcceptance(said: string, result: { title: string; accountId: string; withdrawType?: number }) {
  const { redirect } = useScreen()
  const goHome = useWayHome()
  return (how: PaymentEnd) => {
    toast(how === 'running' ? '交易处理中，请在交易流水中查看结果' : said)
    if (how === 'paid') redirect('pages/wallet/acceptOk', result)
    else goHome(result.accountId)
  }
}
