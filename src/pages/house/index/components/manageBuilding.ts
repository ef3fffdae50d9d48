/*
 * Lets the user choose among edits and removals of a building and its project, then runs the
 * choice. Each way carries the mark it needs, its texts and the function to run; those without
 * their mark are filtered out, and the chooser hands back the function itself. The outcome tells
 * the caller what to bring up to date.
 */
import { houseRemoveBuilding, removeBuildingInfo } from '@/api/building'
import type { BuildingCard } from '@/api/houseBoard'
import { confirm } from '@/components/overlay/dialogs'
import { chooseRecord } from '@/components/pickers/chooseRecord'
import { toast } from '@/core/feedback'
import { back, open } from '@/core/navigation'
import { okReply, type Envelope } from '@/core/request'
import { hasMark } from '@/core/session'

type Managed = Pick<BuildingCard, 'buildigInfoId' | 'buildingInfoName' | 'buildingProjectId' | 'buildigProjectName'>
type Outcome = 'edited' | 'removed' | undefined

/**
 * The toast and a true answer come only with a good reply. Otherwise `submit` answers false, and
 * callers don't treat the record as removed.
 */
const remove = (title: string, name: string, request: () => Promise<Envelope>) =>
  confirm({
    icon: 'warning',
    title,
    tips: [{ red: name }, '\n删除后不可恢复'],
    confirmText: '确认删除',
    danger: true,
    async submit() {
      const reply = await okReply(request())
      if (reply) toast('删除成功')
      return reply !== undefined
    },
  })

/** Offers what can be done with this building and its project, and does it to exactly these. */
export async function manageBuilding(building: Managed): Promise<Outcome> {
  // The card spells some keys `buildig`, so they get other names here, which the calls below use
  // as shorthand.
  const { buildingProjectId, buildigProjectName: project, buildigInfoId: buildingInfoId, buildingInfoName: name } = building
  // Answers 'edited' once `open` has resolved. Its result isn't looked at, so the caller can't
  // take this as proof of a change.
  const edit = async (...screen: Parameters<typeof open>): Promise<Outcome> => {
    await open(...screen)
    return 'edited'
  }
  const ways: [mark: string, title: string, about: string, way: () => Promise<Outcome>][] = [
    ['mk_house_centralized_bjxm', '编辑项目', project, () => edit('pages/houseExd/addhouse/single-building', { buildingProjectId })],
    ['mk_house_centralized_bjxm', '配置房间', `${project} ${name}`, () =>
      edit('pages/houseExd/addhouse/single-rooms', { pathUrl: 'singleIndex', id: buildingProjectId, buildingInfoId })],
    ['mk_house_centralized_bjxm', '配置公区', project, () => edit('pages/house/index/configPublicArea', { buildingProjectId })],
    ['mk_house_centralized_scxm', '删除楼栋', `${project} ${name}`, async () =>
      (await remove('确定要删除该楼栋吗？', `${project} ${name}`, () => removeBuildingInfo(buildingInfoId))) ? 'removed' : undefined],
    ['mk_house_centralized_scxm', '删除项目', project, async () => {
      // With the project gone this goes back a screen and reports no outcome, unlike the removal
      // of a building, which answers 'removed'.
      if (await remove('确定要删除该项目吗？', project, () => houseRemoveBuilding(buildingProjectId))) back()
      return undefined
    }],
  ]
  const choices = ways.filter(([mark]) => hasMark(mark)).map(([, title, about, value]) => ({ value, title, lines: [about] }))
  const way = await chooseRecord({ title: '项目管理', choices })
  // Without a choice nothing runs, and the outcome is undefined.
  return way?.()
}
