/*
 * Offers edits and removals for a project and, where one is given, a building in it; it also
 * settles which project is meant. `manageProject` collects the ways, drops those whose mark the
 * user lacks, and runs the function that the chooser hands back. Its outcome tells the caller
 * whether something was edited or a building removed. `chooseProject` can come first, to give it
 * the project.
 */
import { houseRemoveBuilding, listAllBuildingProject, removeBuildingInfo } from '@/areas/houses/api/projects'
import type { IdName } from '@/core/endpoint'
import { confirm } from '@/components/overlay/dialogs'
import { chooseRecord } from '@/components/pickers/chooseRecord'
import { toast, withLoading } from '@/core/feedback'
import type { Mark } from '@/core/marks'
import { finishScreen, open, topScreen } from '@/core/navigation'
import { okReply, type Envelope } from '@/core/request'
import { hasMark } from '@/core/session'

type Outcome = 'edited' | 'removed' | undefined

const EDIT = 'mk_house_centralized_bjxm'
const REMOVE = 'mk_house_centralized_scxm'
export const mayManage = () => hasMark([EDIT, REMOVE])

const remove = (title: string, name: string, request: () => Promise<Envelope>) =>
  confirm({
    icon: 'warning',
    title,
    tips: [{ red: name }, '\n删除后不可恢复'],
    danger: '确认删除',
    async submit() {
      // Without a good reply `submit` answers false and no toast appears, so the steps after a
      // removal don't run.
      const reply = await okReply(request())
      if (reply) toast('删除成功')
      return reply !== undefined
    },
  })

/**
 * The form is already opening when its promise arrives here. Callers therefore wrap the call in a
 * function, or every form would open while the ways are being listed.
 */
async function edit(form: Promise<unknown>): Promise<Outcome> {
  await form
  return 'edited'
}

/** Offers what can be done with a project, and with one of its buildings, and does it to exactly these. */
export async function manageProject(project: IdName, building?: IdName): Promise<Outcome> {
  const { id: buildingProjectId, name } = project
  // Names what a way touches: project A with building B reads "A B", and without a building just
  // "A".
  const place = building ? `${name} ${building.name}` : name
  const ways: [mark: Mark, title: string, about: string, way: () => Promise<Outcome>][] = [
    [EDIT, '编辑项目', name, () => edit(open('pages/houseExd/addhouse/single-building', { buildingProjectId }))],
    [
      EDIT,
      '配置房间',
      place,
      () =>
        building
          ? edit(
              open('pages/houseExd/addhouse/single-rooms', {
                pathUrl: 'singleIndex',
                id: buildingProjectId,
                buildingInfoId: building.id,
              }),
            )
          : edit(open('pages/houseSubcontract/single/manageProjects', { buildingProjectId })),
    ],
    [EDIT, '配置公区', name, () => edit(open('pages/house/index/configPublicArea', { buildingProjectId }))],
    [
      REMOVE,
      '删除项目',
      name,
      async () => {
        // Taken before the first await, because another screen may be on top by the time the user
        // has confirmed and the reply is in. Read later, it could close the wrong one.
        const board = topScreen.value!
        if (await remove('确定要删除该项目吗？', name, () => houseRemoveBuilding({ id: buildingProjectId })))
          finishScreen(board)
        return undefined
      },
    ],
  ]
  if (building) {
    // Index 3 is the place of the project's removal, so the building's lands just before it. A way
    // added or dropped ahead of it in the list above needs another index here.
    ways.splice(3, 0, [
      REMOVE,
      '删除楼栋',
      place,
      async () =>
        (await remove('确定要删除该楼栋吗？', place, () => removeBuildingInfo({ id: building.id })))
          ? 'removed'
          : undefined,
    ])
  }
  // Marks are checked after the building's way has gone in, so that it is filtered like the rest.
  const choices = ways
    .filter(([mark]) => hasMark(mark))
    .map(([, title, about, value]) => ({ value, title, lines: [about] }))
  const way = await chooseRecord({ title: '项目管理', choices })
  return way?.()
}

/** One of the projects on the board, or of all when none is chosen. */
export async function chooseProject(chosen: readonly IdName[]): Promise<IdName | undefined> {
  // A single chosen project needs no question. Several are offered among themselves, and only with
  // none chosen are all projects loaded.
  if (chosen.length === 1) return chosen[0]
  const projects = chosen.length ? chosen : (await withLoading(okReply(listAllBuildingProject({ name: '' }))))?.data
  // A failed request leaves `projects` undefined and shows no message here; only a reply with an
  // empty list says that there are none.
  if (projects?.length === 0) toast('暂无项目')
  if (!projects?.length) return undefined
  const project = await chooseRecord({
    title: '选择项目',
    choices: projects.map(value => ({ value, title: value.name })),
  })
  // A chooser left without a choice counts as undefined, the same as having no projects.
  return project ?? undefined
}
