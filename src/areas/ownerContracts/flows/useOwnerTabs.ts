import { computed } from 'vue'
import { rulingDepartment } from '@/areas/people/flows/ownStaff'
import { useFieldConfig } from '@/components/configured/useFieldConfig'
import type { RecordState } from '@/components/frame/useRecord'
import { hasMark } from '@/core/session'
import { HouseScope } from '../codes'
import { OWNER_MODULE, usualOwnerFields } from '../rules/fields'
import type { OwnerContract } from './record'

/** What the detail and the approval of a contract both need: its department's settings, and the tabs behind the first. */
export function useOwnerTabs(record: RecordState<OwnerContract>, showsOwner: () => boolean) {
  const config = useFieldConfig(
    OWNER_MODULE,
    () => record.data && rulingDepartment(record.data.deptId),
    usualOwnerFields,
  )
  const tabs = computed(() =>
    [
      { key: 'bill', name: '账单信息', isShown: hasMark(['mk_fin_bill', 'mk_fin_bill_detail', 'mk_fin_bill_flow']) },
      { key: 'property', name: '物业交割', isShown: record.data?.houseScopeType === HouseScope.oneHouse },
      { key: 'owner', name: '业主信息', isShown: showsOwner() },
    ].filter(({ isShown }) => isShown),
  )
  return { config, tabs }
}
