/*
 * Holds the state behind three tabs: the view on the screen, a set of filters for each and a paged
 * list that is fed from them. The choices for project, room marks and status live in refs of their
 * own; watchers translate them into criteria and a caption and write these into the filters. A
 * list's query is read from its filters, so a choice reaches the list by that one path. Lists wait
 * until their view is in the set of seen views.
 */
import { reactive, ref, shallowRef, watch } from 'vue'
import type { ChosenProject } from '@/areas/houses/rules/projectChoice'
import { inspectionDiagram, listInspections, listTasks } from '@/areas/inspections/api'
import { RecordStatus } from '@/areas/inspections/codes'
import { statusCriteria, type StatusChoice } from '@/areas/inspections/rules/tasks'
import { all, custom, days, thisMonth } from '@/components/filter/quickOptions'
import { inspectorTab } from '@/components/filter/tabs'
import type { CustomFilter, FilterDefinition } from '@/components/filter/types'
import { useFilters, type Filters } from '@/components/filter/useFilters'
import { usePagedList } from '@/components/list/usePagedList'
import { hasMark } from '@/core/session'

/**
 * The order matters: the first entry whose mark the user has becomes the view at the start.
 */
const views = [
  { id: 'tasks', name: '合/整租巡房', mark: 'mk_inspection_task' },
  { id: 'board', name: '独栋巡检', mark: 'mk_inspection_index' },
  { id: 'records', name: '独栋巡检记录', mark: 'mk_inspection_record' },
] as const
/**
 * A new id in the list above makes the compiler ask for its definition and its filters, as both
 * are records over this type.
 */
type View = (typeof views)[number]['id']

const projectTab: CustomFilter = { type: 'isCustom', key: 'project', title: '全部项目' }
/**
 * The offsets include today: -2 to 0 makes three days, -6 to 0 seven.
 */
const periods = [all, days('近3天', -2, 0), days('近7天', -6, 0), thisMonth('本月内'), custom]

const definitions: Record<View, FilterDefinition> = {
  tasks: {
    search: { placeholder: '房源地址/巡房人' },
    titleArr: [
      { type: 'isCustom', key: 'status', title: '状态' },
      {
        key: 'order',
        title: '综合排序',
        list: [
          { label: '综合排序' },
          { label: '房源地址(从小到大)', value: 'asc' },
          { label: '房源地址(从大到小)', value: 'desc' },
        ],
      },
    ],
    moreTitleArr: [{ ...inspectorTab, onlyEmpFlag: true, placeholderTips: '请选择巡房人' }],
  },
  board: {
    search: { placeholder: '项目名称/房间号' },
    titleArr: [projectTab, { type: 'isCustom', key: 'marks', title: '房间标记' }],
  },
  records: {
    search: { placeholder: '房源地址/检查人姓名/电话' },
    titleArr: [projectTab],
    moreTitleArr: [
      {
        key: 'status',
        title: '状态',
        list: [all, { label: '正常', value: RecordStatus.valid }, { label: '无效', value: RecordStatus.invalid }],
      },
      { key: ['inspectionBegin', 'inspectionEnd'], title: '检查日期', list: periods },
      { key: ['createBeginDate', 'createEndDate'], title: '检查单录入时间', list: periods },
    ],
  },
}

/** The three lists of the inspections' first screen. Each keeps its filters and rows, and loads when it is first seen. */
export function useViews() {
  const tabs = views.filter(({ mark }) => hasMark(mark))
  // A user with none of the marks has no tabs, and the view is then the records.
  const view = ref<View>(tabs[0]?.id ?? 'records')
  const seen = reactive(new Set<View>())
  // Immediate, because the view at the start never changes into itself and would otherwise not
  // count as seen. Nothing is removed from the set, so a list stays ready when the user goes to
  // another tab.
  watch(view, shown => seen.add(shown), { immediate: true })

  const filters: Record<View, Filters> = {
    tasks: useFilters(definitions.tasks),
    board: useFilters(definitions.board),
    records: useFilters(definitions.records),
  }
  // Getters rather than values, so that the list reads the current query and readiness each time
  // instead of those from the setup.
  const restartOn = (name: View) => ({
    get query() {
      return filters[name].query
    },
    get isReady() {
      return seen.has(name)
    },
  })

  const tasks = usePagedList({
    // The filter knows only the direction, so the field is added here: 'asc' goes out with sort
    // 'fullAddress', the default order with an empty sort. The page comes last and wins over a
    // filter of the same name.
    fetch: page => listTasks({ ...filters.tasks.query, sort: filters.tasks.query.order ? 'fullAddress' : '', ...page }),
    restartOn: restartOn('tasks'),
  })
  const board = usePagedList({
    fetch: page => inspectionDiagram({ ...filters.board.query, ...page }),
    restartOn: restartOn('board'),
    idField: 'buildingProjectId',
    // The count alone tells whether there is more, however few projects a page brings.
    goesOn: ({ total }) => total >= 100,
  })
  const records = usePagedList({
    fetch: page => listInspections({ ...filters.records.query, ...page }),
    restartOn: restartOn('records'),
  })

  const project = shallowRef<readonly ChosenProject[]>([])
  // Only the first project and its first building count. An empty choice writes empty strings,
  // which takes the former ids out of both filters.
  watch(project, ([chosen]) => {
    const criteria = {
      buildingProjectId: chosen?.buildingProjectId ?? '',
      buildingInfoId: chosen?.buildingInfoId[0] ?? '',
    }
    for (const shared of [filters.board, filters.records]) shared.write('project', criteria, chosen?.name ?? '')
  })

  const marks = shallowRef<readonly string[]>([])
  watch(marks, ids => filters.board.write('marks', { inspectionTypeIdList: [...ids] }, ids.length ? '已选择' : ''))

  const status = shallowRef<StatusChoice>({ index: 0, ticked: [] })
  // Runs on a change only; the choice at the start writes nothing.
  watch(status, choice => {
    const { statusList, caption } = statusCriteria(choice)
    filters.tasks.write('status', { statusList }, caption)
  })

  /** After something was done on the board: its project may look different, and there may be a new record. */
  function refreshProject(id: string) {
    void board.refreshRow(id)
    // Records that haven't been seen need no reload, since their first load comes later anyway.
    if (seen.has('records')) void records.reload()
  }

  return { tabs, view, filters, tasks, board, records, project, marks, status, refreshProject }
}
