import { lazy } from '@/components/common/lazy'
import { openPopup } from '@/components/overlay/dialogs'
import { loadCode } from '@/core/loadCode'
import { buildSettings } from '@/core/settings'
import { openUrl } from '@/platform/app'
import type * as Agreements from '../components/agreements'

const AgreementPopup = lazy(() => import('../components/AgreementPopup.vue'))

/** Shows one of the texts that a user agrees to. A company can have a privacy policy of its own, on its web site. */
export async function readAgreement(which: keyof typeof Agreements): Promise<void> {
  const { privacyPolicyUrl } = buildSettings
  if (which === 'privacyAgreement' && privacyPolicyUrl) return void openUrl(privacyPolicyUrl)
  const texts = await loadCode(() => import('../components/agreements'))
  if (texts) await openPopup(AgreementPopup, { agreement: texts[which]() })
}
