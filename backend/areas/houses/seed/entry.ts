/*
 * Seeds three picture groups and two communities into the store. The groups come from a fixed
 * table: the tenant of a row decides whether it lands in the platform library or the company one.
 * The communities are copies of `hz1`, so that record has to be in the store before `seedEntry`
 * runs.
 */
import { CommunityStatus, HouseType, Library, PLATFORM_TENANT } from '@/areas/houses/codes'
import { entryId } from '../../../core/dictionaries'
import type { Store } from '../../../store'
import { bedroomPictures, flatPictures } from './pictures'
import { MAIN_COMPANY } from './stage'

/**
 * Order matters: the position in this table becomes the id, `pictures1` to `pictures3`. The
 * decoration is given by name and turned into a dictionary id when the group is added.
 */
const groups = [
  [MAIN_COMPANY, '现代简约两居', HouseType.whole, 2, '精装', ['现代', '采光好'], flatPictures(0)],
  [MAIN_COMPANY, '合租主卧样板间', HouseType.shared, 3, '简装', ['主卧'], bedroomPictures(1)],
  [PLATFORM_TENANT, '北欧风一居', HouseType.whole, 1, '精装', ['北欧'], flatPictures(2)],
] as const

/** What the forms can draw on: pictures in both libraries, and two communities that can't be used yet. */
export function seedEntry({ houses }: Store): void {
  for (const [index, [tenantId, alias, houseType, rooms, decoration, labels, pictures]] of groups.entries()) {
    houses.pictureGroups.add({
      id: `pictures${index + 1}`,
      tenantId,
      type: tenantId === PLATFORM_TENANT ? Library.platform : Library.company,
      alias,
      houseType,
      rooms,
      decorationTypeId: entryId('decoration', decoration),
      lableList: [...labels],
      pictures,
    })
  }

  // The `!` only quiets the compiler; nothing here checks at run time that `hz1` was found.
  const place = houses.communities.get('hz1')!
  const audit = { status: CommunityStatus.underAudit, sensitiveWordsFlag: 1 }
  // The status comes after the spread, so it replaces the one under audit while the sensitive
  // words flag carries over.
  const rejected = { ...audit, status: CommunityStatus.rejected, rejectionReason: '名称含有违规内容' }
  houses.communities.add({ ...place, id: 'hzAudited', name: '文苑群租公寓', address: '文苑路18号', audit })
  houses.communities.add({ ...place, id: 'hzRejected', name: '学院路群租楼', address: '学院路52号', audit: rejected })
}
