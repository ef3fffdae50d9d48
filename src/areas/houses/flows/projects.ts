import { confirm } from '@/components/overlay/dialogs'
import type { IdName } from '@/core/endpoint'
import { toast } from '@/core/feedback'
import { okReply, type CallOptions, type Envelope } from '@/core/request'
import type { BoardQuery } from '../api/board'
import {
  houseCentralizedDiagram,
  houseRemoveBuilding,
  listBuildingProjectForMulti,
  type Project,
} from '../api/projects'
import { buildingName } from '../rules/roomNumbers'

/** True once the project is gone. */
export const removeProject = ({ id, name }: IdName): Promise<boolean> =>
  confirm({
    icon: 'warning',
    title: '删除项目',
    tips: `确定删除项目「${name}」吗？`,
    danger: '删除',
    async submit() {
      const reply = await okReply(houseRemoveBuilding({ id }))
      if (reply) toast('删除成功')
      return reply !== undefined
    },
  })

/** All projects with their buildings, from this page on. */
export async function listProjects(options?: CallOptions, current = 1): Promise<Envelope<Project[]>> {
  const { data, ...reply } = await listBuildingProjectForMulti({ current, size: 100 }, options)
  const records = data?.records ?? []
  if (current >= (data?.pages ?? 0)) return { ...reply, data: records }
  const rest = await listProjects(options, current + 1)
  return { ...rest, data: [...records, ...(rest.data ?? [])] }
}

/** The board's buildings. A gateway may tell only in the list of projects what they are called and whose they are. */
export async function listBuildings(query: BoardQuery): ReturnType<typeof houseCentralizedDiagram> {
  const reply = await houseCentralizedDiagram(query)
  if (!reply.data || reply.data.records.every(({ buildingProjectId }) => buildingProjectId)) return reply
  const projects = (await okReply(listProjects()))?.data ?? []
  const places = projects.flatMap(({ id: buildingProjectId, name: buildigProjectName, buildingInfoList = [] }) =>
    buildingInfoList.map(building => ({
      buildigInfoId: building.id,
      buildingInfoName: buildingName(building),
      buildingProjectId,
      buildigProjectName,
    })),
  )
  const records = reply.data.records.map(building => ({
    ...building,
    ...places.find(({ buildigInfoId }) => buildigInfoId === building.buildigInfoId),
  }))
  return { ...reply, data: { ...reply.data, records } }
}
