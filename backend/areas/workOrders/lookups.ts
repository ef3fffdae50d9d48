/*
 * Answers the questions of the order forms from settings, dictionaries and stored records: whether
 * acceptance or approval applies, what can be repaired, whether a visit slot is full, and whom to
 * pick. Answers that hang on settings start from the signed-in employee's department.
 */
import { CustomerType } from '@/areas/people/codes'
import {
  enableApproval,
  isAcceptanceInUse,
  listTenantMembers,
  repairTypeTree,
  upperLimitCheck,
  viewSupplier,
} from '@/areas/workOrders/api/orders'
import { acceptanceRule } from '@/areas/workOrders/rules/decisions'
import { parseDate } from '@/core/date'
import { requireRight } from '../../checks'
import { answer } from '../../context'
import { decided } from '../../core/companySettings'
import { entriesBelow } from '../../core/dictionaries'
import { flag, page } from '../../queries'
import { phoneFor } from '../people/phones'
import { deliveriesNeedApproval } from './actions'
import { colleagueOf } from './entry'
import { isSlotFull, suppliers } from './state'

// What the forms of work orders ask while they are filled in.

const articles: Record<string, string> = {
  水路: '水龙头 水管 下水道 地漏',
  电路: '灯具 插座 开关 电闸',
  门锁: '智能门锁 机械锁 门把手',
  家电: '空调 冰箱 洗衣机 热水器 油烟机',
  家具: '床 衣柜 桌椅 沙发',
  厨卫: '马桶 花洒 燃气灶 洗手台',
  墙面地面: '墙面 地板 瓷砖',
  网络: '路由器 网线',
}

/**
 * Article ids are built from the type's id and the place in the list, so the second article of
 * type `x` is `x-2`; reordering the words changes the ids. A type without an entry gets an empty
 * list.
 */
export const orderLookupHandlers = [
  answer(isAcceptanceInUse, (_query, { store, me }) =>
    flag(decided(store, acceptanceRule('repair'), me.employee.deptId).isOn),
  ),
  answer(enableApproval, (_query, { store, me }) => deliveriesNeedApproval(store, me.employee)),

  answer(repairTypeTree, ({ pid }) =>
    entriesBelow(pid).map(({ id, name }) => ({
      id,
      name,
      articleList: (articles[name]?.split(' ') ?? []).map((article, index) => ({
        id: `${id}-${index + 1}`,
        name: article,
      })),
    })),
  ),

  ...(['repair', 'clean', 'universal'] as const).map(kind =>
    answer(upperLimitCheck[kind], ({ workOrderId, houseId, visitDate, visitBeginTime }, { store, me }) => {
      const { tenantId, deptId } = me.employee
      // A missing date leaves this undefined, and `isSlotFull` then answers false.
      const dueDay = parseDate(visitDate)?.getTime()
      // Passing the order's own id keeps an order being edited from counting against itself. The
      // house's department, if there is one, takes precedence over the employee's.
      return isSlotFull(store, { id: workOrderId, tenantId, deptId, kind, roomId: houseId, dueDay, visitBeginTime })
    }),
  ),

  answer(
    viewSupplier,
    ({ empId }, { store, me }) => suppliers[colleagueOf(store, me.employee, empId, '员工不存在').empId],
  ),

  answer(listTenantMembers, (query, context) => {
    const { store, me } = context
    requireRight(context, 'mk_workorder_distribution')
    // Name and phone are searched as one text, so a part of either finds the person.
    const found = store.customers
      .all()
      .filter(({ tenantId, type }) => tenantId === me.enterprise.tenantId && type === CustomerType.person)
      .filter(({ name, phone }) => `${name} ${phone}`.includes(query.fuzzyKeyword))
    return page(
      found.map(({ id, name, phone, gender }) => ({ id, name, gender, phone: phoneFor(me, 'distribution', phone) })),
      query,
    )
  }),
]
