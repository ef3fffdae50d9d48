import { HOME_NATION } from '@/components/configured/columns'
import { verifyIdCardNo } from '@/core/api/lookups'
import { toast } from '@/core/feedback'
import { isOk } from '@/core/request'
import { CertificateKind, type Sex } from '../codes'

export const WRONG_ID_CARD = '请输入正确身份证号'

interface NativePlace {
  nation?: string
  province?: string
  city?: string
}

/**
 * Has an identity number verified and answers what it tells of its holder, as changes to `present`. Undefined when it
 * isn't valid or can't be verified, which the user is told, unless the question is `silent`. `onWrong`: it isn't valid.
 */
export async function verifyIdCard(
  number: string,
  present: NativePlace = {},
  { silent = false, onWrong }: { silent?: boolean; onWrong?: () => void } = {},
): Promise<(NativePlace & { gender: Sex; birthday?: string }) | undefined> {
  // A connection that fails says nothing of the number, and has been told by then.
  const reply = await verifyIdCardNo({ str: number.replace(/\s/g, '') }).catch(() => undefined)
  const found = reply && isOk(reply) ? reply.data : undefined
  if (found?.isTrue !== 1) {
    if (reply && !silent) toast(WRONG_ID_CARD)
    if (found) onWrong?.()
    return undefined
  }
  const { gender, birthday, nation, province, city } = found
  const known = { gender, ...(birthday && { birthday }) }
  if (!nation) return known
  if (nation !== HOME_NATION) return { ...known, nation, province: '', city: '' }
  if (!province) return { ...known, nation }
  return { ...known, nation, province, city: city || (province === present.province ? present.city : '') }
}

/**
 * Before a save that needs a certificate. Only identity cards can be verified, and not by a number that came masked and
 * still stands as it is `onRecord`.
 */
export const isVerified = async (
  { certificateType, certificateNo }: { certificateType: number; certificateNo: string },
  onRecord?: string,
): Promise<boolean> =>
  Number(certificateType) !== CertificateKind.identityCard ||
  (certificateNo.includes('*') && certificateNo === onRecord) ||
  !!(await verifyIdCard(certificateNo))
