/*
 * Holds the document templates and handles the places in their clauses that staff fill in. Texts
 * are read from a request, counted against the places before a document goes out, and then put
 * into the clauses in order. Previews skip the count and show a blank line where a text is absent.
 */
import type { CustomContents } from '@/areas/signing/api'
import { TemplateType } from '@/areas/signing/codes'
import { parseJsonSafe } from '@/core/text'
import { fail } from '../../context'

export interface Template {
  id: string
  type: TemplateType
  name: string
  /** Only certified ones can be signed electronically. */
  isCertified: boolean
  /** "@@{label}@@" is a place that staff fill in. */
  clauses: string[]
}

const lease = [
  '一、甲方将上述房屋出租给乙方居住使用，乙方按约定的周期足额支付租金。',
  '二、押金在租期届满、费用结清并交还房屋后无息退还。',
  '三、未经甲方书面同意，乙方不得转租或改变房屋用途。',
]
const trust = [
  '一、委托方将上述房屋交由受托方出租和管理，受托方按约定的周期支付租金。',
  '二、托管期内，委托方不得自行出租或收回房屋。',
]
const leaving = ['双方确认合同于上述日期解除，费用以退租结算单为准，结清后互不追究。']

/**
 * Leaving out the last value makes a template certified, so only the exceptions spell out `false`.
 */
const rows: [id: string, type: TemplateType, name: string, clauses: string[], isCertified?: false][] = [
  ['tpl-lease', TemplateType.tenantContract, '房屋租赁合同（标准版）', lease],
  [
    'tpl-lease-custom',
    TemplateType.tenantContract,
    '房屋租赁合同（含补充条款）',
    [...lease, '四、补充约定：@@{补充约定}@@', '五、其他：@@{}@@'],
  ],
  ['tpl-lease-paper', TemplateType.tenantContract, '房屋租赁合同（打印版）', lease, false],
  ['tpl-owner', TemplateType.ownerContract, '房屋委托管理合同', trust],
  [
    'tpl-owner-custom',
    TemplateType.ownerContract,
    '房屋委托管理合同（含补充条款）',
    [...trust, '三、补充约定：@@{补充约定}@@'],
  ],
  [
    'tpl-reservation',
    TemplateType.reservation,
    '房屋预定协议',
    ['预定人支付定金后房源为其保留至预计入住日，签约时定金抵扣应付款项。'],
  ],
  [
    'tpl-convention',
    TemplateType.checkIn,
    '公寓入住公约',
    ['一、入住人爱护房屋及设施，不留宿未登记人员。', '二、22:00至次日7:00保持安静，室内不得为电动车充电。'],
  ],
  ['tpl-check-out', TemplateType.checkOut, '退房协议', ['双方确认入住于上述日期结束，费用以退房结算单为准。']],
  ['tpl-quit', TemplateType.tenantQuit, '退租协议', leaving],
  ['tpl-owner-quit', TemplateType.ownerQuit, '解除委托协议', leaving],
  [
    'tpl-supplement',
    TemplateType.supplement,
    '补充协议',
    ['本协议是原合同的组成部分，与原合同不一致之处以本协议为准。'],
  ],
]

/** Companies keep theirs in the web console; here all of them have these. */
export const templates: Template[] = rows.map(([id, type, name, clauses, isCertified = true]) => ({
  id,
  type,
  name,
  clauses,
  isCertified,
}))

/**
 * With a `type`, a template of another kind counts as not found; without one, the id alone
 * decides.
 */
export const findTemplate = (id: string | undefined, type?: TemplateType): Template =>
  templates.find(template => template.id === id && (!type || template.type === type)) ?? fail('合同模板不存在')

/**
 * The lazy match keeps two places in one clause apart, and it also accepts an empty label as in
 * "@@{}@@".
 */
const PLACE = /@@\{.*?\}@@/g

export const countPlaces = ({ clauses }: Template): number => clauses.join('').match(PLACE)?.length ?? 0

/** Nothing goes out with a place that is still empty. */
export function requireFilled(template: Template, contents: readonly string[]): void {
  // Empty strings don't count: ['自住', ''] gives 1 against the 2 places of `tpl-lease-custom` and
  // fails.
  if (contents.filter(Boolean).length < countPlaces(template)) fail('请先完善合同信息')
}

/** The texts that a request has filled in, however it carries them. */
export const readContents = (query: { customContentList?: string[]; customParamList?: string }): string[] =>
  query.customContentList ?? parseJsonSafe<Partial<CustomContents>>(query.customParamList, {}).customContentList ?? []

export function fillClauses({ clauses }: Template, contents: readonly string[]): string[] {
  // The counter runs on across clauses: in `tpl-lease-custom` the fourth clause takes
  // `contents[0]` and the fifth `contents[1]`. Starting it over for each clause would repeat the
  // first text.
  let place = 0
  // A replacer function puts the text in literally; in a plain replacement string, "$&" would have
  // a special meaning.
  return clauses.map(clause => clause.replace(PLACE, () => contents[place++] || '________'))
}
