import { getInviteAuthCode } from '@/areas/accounts/api/enterprise'
import { useRecord } from '@/components/frame/useRecord'
import { companySite } from '@/core/edition'

/** The link by which somebody joins the company. Each asking brings a new one, which is good for three days. */
export const useInvitation = () =>
  useRecord(async () => {
    const { data: code, ...reply } = await getInviteAuthCode()
    return { ...reply, data: code && `${companySite()}/#/pages/user/invitation?authCode=${code}` }
  })
