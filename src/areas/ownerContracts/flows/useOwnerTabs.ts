import { computed } from 'vue'
import { rulingDepartment } from '@/areas/people/flows/ownStaff'
import { useFieldConfig } from '@/components/configured/useFieldConfig'
import type { RecordState } from '@/components/frame/useRecord'
import type { Mark } from '@/core/marks'
import { hasMark } from '@/core/session'
import { HouseScope } from '../codes'
import { OWNER_MODULE, usualOwnerFields } from '../rules/fields'
import type { OwnerContract } from './record'

/**
 * What the detail and the approval of a contract both need: its department's settings, and the tabs behind the first.
 * Whoever decides on it sees all of them, whatever their rights.
 */
export function useOwnerTabs(record: RecordState<OwnerContract>, { isApproval = false } = {}) {
  const maySee = (marks: Mark | readonly Mark[]) => isApproval || hasMark(marks)
  const config = useFieldConfig(
    OWNER_MODULE,
    () => record.data && rulingDepartment(record.data.deptId),
    usualOwnerFields,
  )
  const tabs = computed(() =>
    [
      { key: 'bill', name: '账单信息', isShown: maySee(['mk_fin_bill', 'mk_fin_bill_detail', 'mk_fin_bill_flow']) },
      { key: 'property', name: '物业交割', isShown: record.data?.houseScopeType === HouseScope.oneHouse },
      { key: 'owner', name: '业主信息', isShown: maySee('mk_contract_owner_ckgrxx') },
    ].filter(({ isShown }) => isShown),
  )
  return { config, tabs }
}
