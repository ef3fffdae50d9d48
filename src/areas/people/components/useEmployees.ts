import { loadFieldConfig } from '@/components/configured/useFieldConfig'
import { usePagedList } from '@/components/list/usePagedList'
import { getSimpleEmpList, listEmpByDeptIds } from '@/core/api/staff'
import { session } from '@/core/session'
import type { StaffQuery } from '../screens'

/** The departments that the company has limited the choice to; none for no limit. */
async function limitingDepartments({ resMark, dispatch, deptId, ...query }: StaffQuery): Promise<string[]> {
  const moduleMark = dispatch ? `workorder.${resMark?.replace('mk_workorder_', '')}.assignDept` : query.moduleMark
  if (!moduleMark) return []
  const features = dispatch ? 'dept' : 'default'
  const own = { deptList: [] as { value: string }[] }
  const { fieldsObj } = await loadFieldConfig(moduleMark, deptId || (session.employee.value?.deptId ?? ''), own, {
    features,
  })
  return fieldsObj.deptList.map(({ value }) => value)
}

/** The employees that a picker offers, page by page. */
export function useEmployees(query: StaffQuery, keyword: () => string) {
  let departments: string[] | undefined
  return usePagedList({
    async fetch(page) {
      const asked = { fuzzyKeyword: keyword().trim(), resMark: query.resMark ?? ('' as const), ...page }
      const idList = (departments ??= await limitingDepartments(query))
      return idList.length ? listEmpByDeptIds({ ...asked, idList }) : getSimpleEmpList(asked)
    },
    restartOn: () => keyword().trim(),
  })
}
