/*
 * Holds the fixed facts by which the kinds of work order differ, and derives names from them. The
 * table is keyed by the kind's word, and the helpers below read it or the word itself. kindNamed
 * goes the other way, from a code in another record to the kind: both 7 and '7' give universal,
 * while a word that is no kind becomes NaN, matches nothing and gives undefined. A complaint has
 * no `job`, so it is found by its word alone, and code that reads `job` must allow for undefined.
 * `as const` keeps the literal types, and `satisfies` demands an entry for each OrderKind.
 */
import { AuditScene } from '@/areas/approvals/codes'
import { dictionary } from '@/core/dictionaries'
import { orderKinds, type OrderKind } from '../codes'

/**
 * All that tells the five kinds of work order apart. One list, one detail and one form of each step read it, and so
 * does the local back end.
 */
export const kinds = {
  repair: {
    name: '维修',
    title: '维修工单',
    /** In "…地址" and "…信息". */
    request: '报修',
    requester: '报修人',
    area: 'repair',
    listRoute: 'pages/plugin/repairIndex',
    detailRoute: 'pages/plugin/repairDetail',
    phoneMark: 'mk_workorder_repair_ckbxrdh',
    followUps: 'workorderRepair',
    messageType: 61,
    filesField: 'faultPicList',
    description: '故障描述',
    /** Lists reload when an order of the kind was dispatched or completed. */
    broadcasts: true,
    types: { field: 'repairTypeId', setting: 'repairType', name: '维修物件类型', pid: dictionary.repairObject },
    sources: { name: '来源', pid: dictionary.repairSource, inspectionTag: 'RP_CHAN_INSPECTION' },
    job: {
      finisher: '维修人',
      fees: '维修费用',
      content: '维修内容',
      noContent: '请填写维修内容！',
      completionChecks: ['settlement', 'content', 'fees', 'files'],
      scene: AuditScene.repair,
      acceptanceScene: AuditScene.repairAcceptance,
      urgeType: 1,
      urgeMessageType: 622,
    },
  },
  clean: {
    name: '保洁',
    title: '保洁工单',
    request: '保洁',
    requester: '申请人',
    area: 'cleaning',
    listRoute: 'pages/plugin/cleaningIndex',
    detailRoute: 'pages/plugin/cleaningDetail',
    phoneMark: 'mk_workorder_clean_cksqrdh',
    followUps: 'workorderClean',
    messageType: 62,
    filesField: 'cleanPicList',
    description: '需求描述',
    broadcasts: true,
    types: { field: 'cleanTypeId', setting: 'cleanType', name: '保洁类型', pid: dictionary.cleaningKind },
    sources: { name: '来源', pid: dictionary.cleaningSource, inspectionTag: 'CL_CHAN_INSPECTION' },
    job: {
      finisher: '保洁人',
      fees: '保洁费用',
      content: '保洁内容',
      noContent: '请填写保洁内容',
      completionChecks: ['content', 'settlement', 'fees', 'files'],
      scene: AuditScene.clean,
      acceptanceScene: AuditScene.cleanAcceptance,
      urgeType: 2,
      urgeMessageType: 623,
    },
  },
  complaint: {
    name: '投诉',
    title: '投诉工单',
    request: '投诉',
    requester: '投诉人',
    area: 'complaint',
    listRoute: 'pages/workorder/complaint/index',
    detailRoute: 'pages/workorder/complaint/detail',
    phoneMark: undefined,
    followUps: 'workorderComplaint',
    messageType: 63,
    filesField: 'faultPicList',
    description: '详细描述',
    broadcasts: false,
    types: { field: 'complaintTypeId', setting: 'complaintTypeId', name: '投诉类型', pid: dictionary.complaintKind },
    sources: { name: '来源', pid: dictionary.complaintSource, inspectionTag: undefined },
    job: undefined,
  },
  distribution: {
    name: '配货',
    title: '配货工单',
    request: '配货',
    requester: '申请人',
    area: 'distribution',
    listRoute: 'pages/workorder/distribution/index',
    detailRoute: 'pages/workorder/distribution/detail',
    phoneMark: 'mk_workorder_distribution_cksqrdh',
    followUps: 'workorderDistribution',
    messageType: 64,
    filesField: 'fileDTOList',
    description: undefined,
    broadcasts: false,
    types: undefined,
    sources: undefined,
    job: {
      finisher: '配货人',
      fees: '配货费用',
      content: '配货说明',
      noContent: '请填写未完成原因',
      completionChecks: ['content', 'fees', 'settlement', 'files'],
      scene: AuditScene.distribution,
      acceptanceScene: AuditScene.distributionAcceptance,
      urgeType: 3,
      urgeMessageType: 624,
    },
  },
  universal: {
    name: '工单',
    title: '其他工单',
    request: '申请',
    requester: '申请人',
    area: 'universal',
    listRoute: 'pages/workorder/universal/index',
    detailRoute: 'pages/workorder/universal/detail',
    phoneMark: 'mk_workorder_universal_cksqrdh',
    followUps: 'workorderUniversal',
    messageType: 615,
    filesField: 'faultPicList',
    description: '需求描述',
    broadcasts: true,
    types: { field: 'universalTypeId', setting: 'universalType', name: '工单类型', pid: dictionary.generalOrderKind },
    sources: { name: '来源渠道', pid: dictionary.generalOrderSource, inspectionTag: 'US_CHAN_INSPECTION' },
    job: {
      finisher: '完成人',
      fees: '工单费用',
      content: '工单内容',
      noContent: '请填写工单内容！',
      completionChecks: ['content', 'fees', 'files', 'settlement'],
      scene: AuditScene.universal,
      acceptanceScene: AuditScene.universalAcceptance,
      urgeType: 7,
      urgeMessageType: 625,
    },
  },
} as const satisfies Record<OrderKind, object>

/** The kind that another record names by its word, or by the number that urges have for it. */
export const kindNamed = (code: string | number | null | undefined): OrderKind | undefined =>
  orderKinds.find(kind => kind === code || (!!code && kinds[kind].job?.urgeType === Number(code)))

/**
 * The last segment of a step's route. The segment before it is the kind's `area`, which can differ
 * from the kind's word: routeOf('clean', 'add') gives 'pages/workorder/cleaning/add'. The
 * `aliases` in screens.ts turn that into the route 'pages/workorder/add' with the query `kind:
 * 'clean'`, so a changed `area` or step name has to be changed there as well. The type parameter
 * and `as const` keep the result a literal type, so that a route can be checked against the known
 * ones when compiled.
 */
type Step = 'add' | 'assignment' | 'completeClean' | 'acceptance' | 'evaluationIng' | 'associated'

/** The route on which this kind takes a step. */
export const routeOf = <S extends Step>(kind: OrderKind, step: S) =>
  `pages/workorder/${kinds[kind].area}/${step}` as const

/** The right to the kind's list, and to be given its orders. */
export const moduleMarkOf = (kind: OrderKind) => `mk_workorder_${kind}` as const
/**
 * Built from the kind's word, as in moduleMarkOf, and not from its `area`: clean gives
 * 'workorder.clean', though its routes say 'cleaning'. The separator is a dot here and an
 * underscore there, so the two can't stand in for each other. Without `as const` the result is
 * typed as a plain string, while moduleMarkOf keeps its literal values.
 */
export const configMarkOf = (kind: OrderKind) => `workorder.${kind}`

/** Somebody comes at a booked time. */
export const hasVisit = (kind: OrderKind): kind is 'repair' | 'clean' | 'universal' =>
  kind !== 'complaint' && kind !== 'distribution'

/** What the files of each step are uploaded as. */
export const uploads = {
  request: { bizType: 6, subBizType: 1 },
  completion: { bizType: 6, subBizType: 2 },
  review: { bizType: 6, subBizType: 4 },
}
