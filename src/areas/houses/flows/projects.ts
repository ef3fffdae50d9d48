/*
 * Confirms and deletes a project, and gathers the whole project list page by page into one reply.
 */
import { confirm } from '@/components/overlay/dialogs'
import type { IdName } from '@/core/endpoint'
import { toast } from '@/core/feedback'
import { okReply, type CallOptions, type Envelope } from '@/core/request'
import { houseRemoveBuilding, listBuildingProjectForMulti, type Project } from '../api/projects'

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
  // A reply without `data` counts as 0 pages, so the walk ends here instead of asking on; with 3
  // pages it ends at page 3.
  if (current >= (data?.pages ?? 0)) return { ...reply, data: records }
  const rest = await listProjects(options, current + 1)
  // The other fields come from the last page asked, while `data` joins the records in page order.
  return { ...rest, data: [...records, ...(rest.data ?? [])] }
}
