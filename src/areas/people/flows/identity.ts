import { HOME_NATION } from '@/components/configured/columns'
import { verifyIdCardNo } from '@/core/api/lookups'
import { okReply } from '@/core/request'

interface NativePlace {
  nation?: string
  province?: string
  city?: string
}

export const ID_CARD_TIP = '请输入正确身份证号'

/**
 * Has an identity number verified and answers what it tells of its holder, as changes to
 * `present`. Undefined when it isn't valid or can't be verified; the form then says `ID_CARD_TIP`.
 */
export async function verifyIdCard(
  number: string,
  present: NativePlace = {},
): Promise<(NativePlace & { gender: number; birthday?: string }) | undefined> {
  const found = (await okReply(verifyIdCardNo({ str: number.replace(/\s/g, '') })))?.data
  if (found?.isTrue !== 1) return undefined
  const { gender, birthday, nation, province, city } = found
  const known = { gender, ...(birthday && { birthday }) }
  if (!nation) return known
  if (nation !== HOME_NATION) return { ...known, nation, province: '', city: '' }
  if (!province) return { ...known, nation }
  return { ...known, nation, province, city: city || (province === present.province ? present.city : '') }
}
