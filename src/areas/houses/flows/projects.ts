import { confirm } from '@/components/overlay/dialogs'
import type { IdName } from '@/core/endpoint'
import { toast } from '@/core/feedback'
import { okReply } from '@/core/request'
import { houseRemoveBuilding } from '../api/projects'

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
