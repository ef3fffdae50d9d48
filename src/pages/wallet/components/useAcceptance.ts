import { settleDrafts } from '@/components/form/useDraft'
import { toast } from '@/core/feedback'
import { useScreen, useScreenContext } from '@/core/navigation'
import type { PaymentEnd } from '@/areas/wallet/flows/payment'
import { useWayHome } from '@/areas/wallet/flows/useWallet'

/** Where a payment leads once it has ended: to the result, or from the provider's page straight to the wallet. */
export function useAcceptance(said: string, result: { title: string; accountId: string; withdrawType?: number }) {
  const { active, redirect } = useScreen()
  const screen = useScreenContext()?.entry.id
  const goHome = useWayHome()
  return (how: PaymentEnd) => {
    toast(how === 'running' ? '交易处理中，请在交易流水中查看结果' : said)
    if (how !== 'paid') return goHome(result.accountId)
    // The form stays open below the result. Offered again after the phone has ended the app, it would be paid twice.
    // A payment in doubt may turn out paid when another code is asked for, which is no save.
    if (active.value) settleDrafts(screen)
    redirect('pages/wallet/acceptOk', {}, result)
  }
}
