import { computed, ref, shallowRef, watch } from 'vue'
import { getDeptTree, getEmployeeList, type Department, type EmployeeEntry } from '@/core/api/staff'
import type { Mark } from '@/core/marks'
import { isOk, okReply } from '@/core/request'
import type { PickedPerson } from './types'

export interface DeptTreeOptions {
  resMark?: readonly Mark[]
  /** The choice that the tree opens on. */
  picked?: PickedPerson
  /** No employees are asked for. */
  onlyDept?: boolean
  /** Where nothing was chosen, the department that it opens on is. */
  takesShown?: boolean
  /** Departments only lead to their employees. */
  onlyEmployee?: boolean
}

/** The way from the top department down to the one with this id, both included. */
function pathTo(department: Department, id: string): Department[] | undefined {
  if (department.id === id) return [department]
  for (const child of department.children ?? []) {
    const path = pathTo(child, id)
    if (path) return [department, ...path]
  }
}

/** For records that only tell its id. */
export async function nameOfDepartment(id: string | undefined): Promise<string | undefined> {
  const top = id ? (await okReply(getDeptTree({ resMarkList: [] })))?.data : undefined
  return top && pathTo(top, id!)?.at(-1)!.name
}

/** For a form that was begun from a record that only tells its department's id. */
export function useDepartmentName(
  department: () => { id?: string; name?: string },
  take: (name: string) => void,
): void {
  const nameless = () => (department().name ? undefined : department().id)
  watch(
    nameless,
    async id => {
      const name = await nameOfDepartment(id)
      if (name && id === nameless()) take(name)
    },
    { immediate: true },
  )
}

/** Walks the departments level by level and lists the employees of the one that is chosen. */
export function useDeptTree({ resMark = [], picked, onlyDept, takesShown, onlyEmployee }: DeptTreeOptions) {
  /** From the top down to the department whose employees are listed. */
  const path = shallowRef<readonly Department[]>([])
  const employees = shallowRef<readonly EmployeeEntry[]>([])
  const loading = ref(true)
  const lacksEmployees = ref(false)
  const selection = shallowRef(picked)
  let newest = 0

  const department = computed(() => path.value.at(-1))
  /** How many of them are shown as opened: a department without others below it is marked in its parent's list. */
  const depth = computed(() => path.value.findLastIndex(one => one.children?.length) + 1 || 1)
  const current = computed(() => path.value[depth.value - 1])

  async function load() {
    loading.value = true
    const reply = await getDeptTree({ resMarkList: [...resMark] }).catch(() => undefined)
    loading.value = false
    if (!isOk(reply) || !reply?.data) return
    const chosenId = picked?.type === 'employee' ? picked.deptId : picked?.id
    path.value = pathTo(reply.data, chosenId ?? reply.data.id) ?? [reply.data]
    if (takesShown && !selection.value?.id) chooseDepartment()
    await listEmployees()
  }

  async function listEmployees() {
    employees.value = []
    lacksEmployees.value = false
    const deptId = department.value?.id
    if (onlyDept || !deptId) return
    const request = ++newest
    const reply = await getEmployeeList({ deptId, resMarkList: [...resMark] }).catch(() => undefined)
    if (request !== newest) return
    employees.value = (isOk(reply) && reply?.data) || []
    lacksEmployees.value = !isOk(reply)
  }

  function chooseDepartment() {
    const chosen = department.value
    selection.value = chosen && { id: chosen.id, name: chosen.name, type: 'dept' }
  }

  function go(way: readonly Department[]) {
    path.value = way
    // Nobody of the new list is chosen yet.
    if (onlyEmployee) selection.value = undefined
    else chooseDepartment()
    void listEmployees()
  }

  void load()

  return {
    loading,
    load,
    /** Missing where the departments didn't come. */
    current,
    department,
    employees,
    /** They didn't come. */
    lacksEmployees,
    listEmployees,
    selection,
    /** Chooses the level above, or the whole company. */
    up: () => go(path.value.slice(0, Math.max(1, depth.value - 1))),
    open: (child: Department) => go([...path.value.slice(0, depth.value), child]),
    /** Without an employee: everybody in the department. */
    pick(employee?: EmployeeEntry) {
      if (!employee) return chooseDepartment()
      selection.value = {
        id: employee.id,
        name: employee.name,
        phone: employee.phone,
        type: 'employee',
        deptId: department.value?.id,
      }
    },
  }
}
