import { notice } from '@/components/overlay/dialogs'
import { checkSensitiveWords } from '@/core/api/lookups'
import { update } from '@/core/copy'
import { isSharedGateway } from '@/core/edition'
import { toast } from '@/core/feedback'
import { okReply } from '@/core/request'
import { autoCreateDesc, autoCreateTitle } from '../api/houses'
import { HouseType } from '../codes'
import type { LettingFields } from '../rules/fields'
import type { Layout, Listing } from '../rules/records'

// The title and the description under which a house is offered.

export type ListingText = 'title' | 'promotionDesc'
export type Listed = Listing & { isShortRent: number }

/** What the texts are written from; the layout is that of a house let whole. */
export type ListingBasis = { communityId: string } & Partial<Layout>

export const listingTexts = {
  title: { name: '房源标题', flag: 'titleFul' },
  promotionDesc: { name: '房源描述', flag: 'descriptionFul' },
} as const
export const bothTexts: readonly ListingText[] = ['title', 'promotionDesc']

async function askText(which: ListingText, listing: Listed, { communityId, room, livingRoom, toilet }: ListingBasis) {
  if (which === 'title') {
    const houseType = room ? HouseType.whole : HouseType.shared
    return (await okReply(autoCreateTitle({ houseType, communityId, room, livingRoom, toilet })))?.data
  }
  const texts = (await okReply(autoCreateDesc({ communityId })))?.data
  return (listing.isShortRent && texts?.shortPromotionDesc) || texts?.promotionDesc
}

/** The newest question for each text of a listing, until it is answered: an older one's answer tells of a former place or layout. */
const asked = new WeakMap<Listed, Partial<Record<ListingText, symbol>>>()

/** Answers whether the text has changed. What the user types meanwhile stays. */
export async function generateText(which: ListingText, listing: Listed, basis: ListingBasis): Promise<boolean> {
  if (!basis.communityId) {
    toast('请先选择小区地址')
    return false
  }
  const before = listing[which]
  const question = Symbol(which)
  asked.set(listing, { ...asked.get(listing), [which]: question })
  const text = await askText(which, listing, basis)
  if (asked.get(listing)?.[which] !== question) return false
  asked.set(listing, { ...asked.get(listing), [which]: undefined })
  if (!text || listing[which] !== before) return false
  update(listing, { [which]: text, [listingTexts[which].flag]: true })
  return text !== before
}

/** Writes the empty texts that the company wants written. */
export async function fillTexts(listing: Listed, basis: ListingBasis, fields: LettingFields = {}): Promise<void> {
  const wanted = bothTexts.filter(which => basis.communityId && Number(fields[which]?.autoGen) === 1 && !listing[which])
  await Promise.all(wanted.map(which => generateText(which, listing, basis)))
}

/**
 * Writes anew what was generated and not touched since, or is being generated, and tells the user where that made a
 * difference. `naming`: only texts that name this community.
 */
export async function renewTexts(
  listings: readonly Listed[],
  basis: ListingBasis,
  { texts = bothTexts, naming = '' } = {},
): Promise<void> {
  const renewed = new Set<ListingText>()
  const work = listings.flatMap(listing =>
    texts
      .filter(which => !listing[which] || listing[listingTexts[which].flag])
      .filter(which => asked.get(listing)?.[which] || (listing[which] && listing[which].includes(naming)))
      .map(async which => (await generateText(which, listing, basis)) && renewed.add(which)),
  )
  await Promise.all(work)
  const names = bothTexts.filter(which => renewed.has(which)).map(which => listingTexts[which].name)
  // Not awaited: its own button waits for whatever a save does.
  if (names.length) void notice({ title: '温馨提示', tips: `自动生成的${names.join('、')}已按新的小区和户型更新` })
}

/** A generated description tells whether short lets are offered, so it follows the switch; a saved one is known by its wording. */
export async function followShortRent(listing: Listed, { communityId }: ListingBasis): Promise<void> {
  const before = listing.promotionDesc
  if (!before || !communityId) return
  const { promotionDesc, shortPromotionDesc } = (await okReply(autoCreateDesc({ communityId })))?.data ?? {}
  const text = listing.isShortRent ? shortPromotionDesc : promotionDesc
  const isGenerated = listing.descriptionFul || [promotionDesc, shortPromotionDesc].includes(before)
  // Meanwhile another text may have been typed, or written for another community.
  if (text && isGenerated && listing.promotionDesc === before) listing.promotionDesc = text
}

/** Tells the user of words that must not be published. A text passes when nobody can be asked. */
export async function isPublishable(which: ListingText, text: string): Promise<boolean> {
  const found = text && isSharedGateway() ? (await okReply(checkSensitiveWords({ str: text })))?.data : undefined
  if (found?.isFound !== 1) return true
  toast(`当前${listingTexts[which].name}「${found.sensitiveWordList.join('，')}」存在非法，请修改后保存`)
  return false
}

export const arePublishable = async ({ title, promotionDesc }: Listing): Promise<boolean> =>
  (await isPublishable('title', title)) && isPublishable('promotionDesc', promotionDesc)
