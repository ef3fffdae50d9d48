import { usePagedList } from '@/components/list/usePagedList'
import { configGet } from '@/core/api/configuration'
import { getSimpleEmpList, listEmpByDeptIds } from '@/core/api/staff'
import { mergeFields } from '@/core/fieldConfig'
import { session } from '@/core/session'
import type { StaffQuery } from '../screens'

/**
 * The departments that the company has limited the choice to; none for no limit. A lost connection rejects: without an
 * answer the list would offer people whom the company has left out.
 */
async function limitingDepartments({ resMark, dispatch, deptId, ...query }: StaffQuery): Promise<string[]> {
  const moduleMark = dispatch ? `workorder.${resMark?.replace('mk_workorder_', '')}.assignDept` : query.moduleMark
  if (!moduleMark) return []
  const features = dispatch ? 'dept' : 'default'
  const { data } = await configGet({ moduleMark, deptId: deptId ?? session.employee.value?.deptId ?? '', features })
  return mergeFields({ deptList: [] as { value: string }[] }, data?.fieldsObj).deptList.map(({ value }) => value)
}

/** The employees that a picker offers, page by page. */
export function useEmployees(query: StaffQuery, keyword: () => string) {
  let departments: readonly string[] | undefined
  return usePagedList({
    async fetch(page) {
      const asked = { fuzzyKeyword: keyword().trim(), resMark: query.resMark ?? ('' as const), ...page }
      departments ??= await limitingDepartments(query)
      return departments.length ? listEmpByDeptIds({ ...asked, idList: [...departments] }) : getSimpleEmpList(asked)
    },
    restartOn: () => keyword().trim(),
  })
}
