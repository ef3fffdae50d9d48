/*
 * Describes the filters of the order lists: the search box, four filters in the title and a longer
 * set that depends on the kind. Small builders make one filter each, and the constants made with
 * them are shared by several kinds. `orderFilters` puts the definition together and leaves out the
 * acceptance filters where they aren't wanted.
 */
import { AuditStatus } from '@/areas/approvals/codes'
import { AppraiseResult, FeeSettlement, OrderSource, StaffScope, type OrderKind } from '@/areas/workOrders/codes'
import { kinds, moduleMarkOf } from '@/areas/workOrders/rules/kinds'
import { all, custom, days } from '@/components/filter/quickOptions'
import { deptEmpTab, goodsTab } from '@/components/filter/tabs'
import type { Filter, FilterDefinition } from '@/components/filter/types'
import { getDictOptions } from '@/core/dictionaryOptions'

/**
 * The labels are the keys of `values` and keep their order after `all`: `{ 有责: 1, 无责: 0 }` gives
 * all, 有责, 无责.
 */
const choice = (title: string, key: string, values: Record<string, number>): Filter => ({
  title,
  key,
  list: [all, ...Object.entries(values).map(([label, value]) => ({ label, value }))],
})
/**
 * One name gives both query keys: `submitTime` becomes `submitTimeStart` and `submitTimeEnd`.
 * Today counts as a day, so the last three begin at -2.
 */
const period = (title: string, name: string): Filter => ({
  title,
  key: [`${name}Start`, `${name}End`],
  list: [all, days('近3天', -2, 0), days('近7天', -6, 0), custom],
})
const person = (title: string, key: string, otherKey: string): Filter => ({
  ...{ type: 'deptEmp', title, key, otherKey },
  onlyEmpFlag: true,
  placeholderTips: `请选择${title}`,
})
const entries = (title: string, key: string, pid: string): Filter => ({
  title,
  key,
  // A function, so that the dictionary is asked for when the list is needed and not when this
  // module loads.
  list: () => getDictOptions(pid, true),
})
const approval = (title: string, key: string) =>
  choice(title, key, {
    待审批: AuditStatus.running,
    审批通过: AuditStatus.passed,
    审批驳回: AuditStatus.rejected,
    已撤销: AuditStatus.withdrawn,
  })

/**
 * This and `accepted` are constants because `orderFilters` drops them by identity. An equal filter
 * built anew within `more` would stay in the list.
 */
const acceptor = person('验收人', 'acceptDeptId', 'acceptUserId')
const accepted = period('验收时间', 'acceptDate')
const submitted = period('申报时间', 'submitTime')
const people = [person('完成人', 'finisherDeptId', 'finisherId'), acceptor]
const approvals = [approval('工单审批进度', 'promotAuditStatus'), approval('验收审批进度', 'auditStatus')]
const visit = (title: string): Filter[] => [
  period(title, 'visitDate'),
  { type: 'dropDown', title: '上门时段', key: ['visitBeginTime', 'visitEndTime'] },
]
const course = [
  ...[submitted, period('完成时间', 'completeDate'), accepted, period('完结时间', 'practicalTime')],
  choice('是否评价', 'isAppraisal', { 已评价: 1, 未评价: 0 }),
  choice('工单费用结算状态', 'settlementStatus', { 已结算: FeeSettlement.settled, 待结算: FeeSettlement.open }),
]

/**
 * Type and channel filters read the kind's dictionaries, which distribution is kept out of here.
 */
type Typed = Exclude<OrderKind, 'distribution'>
const typeOf = (kind: Typed, title: string = kinds[kind].types.name) =>
  entries(title, kinds[kind].types.field, kinds[kind].types.pid)
const channelOf = (kind: Typed, title = '来源渠道') => entries(title, 'channelSourceId', kinds[kind].sources.pid)

/**
 * Typed by `OrderKind`, so a new kind doesn't compile until it has its set. Complaints don't take
 * `course`: their 完成时间 is `practicalTime`, which the others call 完结时间.
 */
const more: Record<OrderKind, Filter[]> = {
  repair: [...people, ...approvals, typeOf('repair'), channelOf('repair'), ...visit('希望上门时间'), ...course],
  clean: [
    ...people,
    ...approvals,
    typeOf('clean', '保洁内容'),
    channelOf('clean'),
    ...visit('希望上门时间'),
    ...course,
  ],
  universal: [
    ...people,
    typeOf('universal'),
    ...approvals,
    channelOf('universal'),
    ...visit('期望上门时间'),
    ...course,
  ],
  distribution: [
    ...people,
    period('期望配货完成时间', 'expectCompleteDate'),
    approval('审批状态', 'auditStatus'),
    ...course,
  ],
  complaint: [
    ...[
      ...people,
      typeOf('complaint'),
      channelOf('complaint', '来源'),
      submitted,
      period('完成时间', 'practicalTime'),
      accepted,
    ],
    choice('评价结果', 'appraiseResult', {
      未评价: AppraiseResult.none,
      已解决: AppraiseResult.solved,
      未解决: AppraiseResult.unsolved,
    }),
    choice('公司是否有责', 'isLiable', { 有责: 1, 无责: 0 }),
  ],
}

const staffScope: Filter = {
  title: '人员类型',
  key: 'searchDeptEmpType',
  list: [
    { label: '负责人', value: StaffScope.maintainer },
    { label: '处理人', value: StaffScope.handler },
    { label: '录入人', value: StaffScope.creator },
  ],
}

function sortOf(kind: OrderKind): Filter {
  const fields = {
    提交时间: 'createTime',
    完成时间: kind === 'complaint' ? 'practicalTime' : 'completeDate',
    验收时间: 'acceptDate',
  }
  // Each value pairs with the keys `sort` and `order`: 提交时间(升序) sends `createTime` and `asc`.
  // Three fields in two directions make six entries after the default, which sends both empty.
  const orders = Object.entries(fields).flatMap(([name, field]) => [
    { label: `${name}(升序)`, value: [field, 'asc'] as const },
    { label: `${name}(降序)`, value: [field, 'desc'] as const },
  ])
  return { title: '排序', key: ['sort', 'order'], list: [{ label: '默认排序', value: ['', ''] }, ...orders] }
}

export function orderFilters(kind: OrderKind, withAcceptance: boolean): FilterDefinition {
  const { requester, title } = kinds[kind]
  // The position becomes the id of the search field, 0 for 综合检索 and 3 for 房源编号. Inserting or
  // moving an entry changes the ids of those after it.
  const fields = [
    '综合检索',
    `${requester}姓名`,
    `${requester}电话`,
    '房源编号',
    '房源地址',
    '项目名称',
    '门牌号',
    '房号地址',
  ]
  // The spread tabs come first in their objects, so the keys written after them replace their own.
  return {
    search: { placeholder: `搜索${title}`, keywordsList: fields.map((name, id) => ({ id, name })) },
    resMark: [moduleMarkOf(kind)],
    titleArr: [
      { ...deptEmpTab, key: 'searchDeptId', otherKey: 'searchEmpId' },
      staffScope,
      kind === 'distribution'
        ? { ...goodsTab, key: 'goodsSubIdList' }
        : choice('工单来源', 'sourceType', { 租客: OrderSource.tenant, 公司: OrderSource.company }),
      sortOf(kind),
    ],
    moreTitleArr: more[kind].filter(filter => withAcceptance || (filter !== acceptor && filter !== accepted)),
  }
}
