import { computed, ref } from 'vue'
import { getInviteAuthCode } from '@/areas/accounts/api/enterprise'
import { companySite } from '@/core/edition'
import { useScreen } from '@/core/navigation'
import { isOk } from '@/core/request'

/** The link by which somebody joins the company, with a new code whenever the screen shows; empty until there is one. */
export function useInvitation() {
  const code = ref('')
  useScreen().onShow(async () => {
    const reply = await getInviteAuthCode()
    if (isOk(reply)) code.value = reply.data ?? ''
  })
  return computed(() => code.value && `${companySite()}/#/pages/user/invitation?authCode=${code.value}`)
}
