// The records of a meter: each tab says what it asks for, and how a row reads.
import { Brand } from '@/areas/devices/rules/brands'
import { nameOfRoom } from '@/areas/houses/rules/identity'
import type { MeterDetail, MultiRatePrice } from '@/areas/meters/api/detail'
import { ofMeter } from '@/areas/meters/api/kinds'
import { listMeterRecharges, type Recharge } from '@/areas/meters/api/recharges'
import * as api from '@/areas/meters/api/records'
import {
  kindWords,
  MeterChange,
  MeterOrder,
  MeterRole,
  OrderState,
  paymentModeNames,
  type MeterKind,
  type PaymentMode,
} from '@/areas/meters/codes'
import { meterCan } from '@/areas/meters/rules/abilities'
import { isOnPlatform, isPrepaid, type MeterOperation } from '@/areas/meters/rules/operations'
import { isMultiRate, ratePeriods } from '@/areas/meters/rules/rates'
import { isStanding } from '@/areas/meters/rules/recharge'
import type { StateLook } from '@/core/codes'
import { formatDay, formatMoment, timeTodate } from '@/core/date'
import type { Page, PageQuery } from '@/core/endpoint'
import { formatYuan, toFen } from '@/core/money'
import type { Envelope } from '@/core/request'
import { parseJsonSafe } from '@/core/text'

/**
 * One row as the tabs hand it out, whatever record it came from. The recharge or the reading stays
 * attached whole, next to the text made from it.
 */
export interface RecordRow {
  id: string
  title: string
  tag?: StateLook
  lines: [label: string, value?: string | number][]
  recharge?: Recharge
  reading?: api.ReadRecord
  thirdResponse?: string
  /** What was used while the room stood empty. */
  vacancyTip?: string
}

/** What narrows the days of usage, and the deductions. */
export interface Bounds {
  least?: number
  most?: number
  dayTimeBegin?: string
  dayTimeEnd?: string
}

export interface RecordTab {
  name: string
  empty: string
  /** Explains the figures. */
  tip?: string
  /**
   * Says which bounds fetch reads: 'usage' stands for least and most, 'days' for dayTimeBegin and
   * dayTimeEnd. A tab without it ignores the bounds.
   */
  narrowedBy?: 'usage' | 'days'
  /** The operations that it tells of. */
  tells?: readonly MeterOperation[]
  fetch: (page: PageQuery, bounds: Bounds) => Promise<Envelope<Page<RecordRow>>>
}

/**
 * Turns a page of records into a page of rows and leaves the rest of the reply as it was. A reply
 * without data keeps its code and message and gets no rows. It also takes a reply that is already
 * there, since await passes a plain value through; the daily usage needs that.
 */
async function rowsOf<Row extends { id: string }>(
  asked: Promise<Envelope<Page<Row>>> | Envelope<Page<Row>>,
  toRow: (row: Row) => Omit<RecordRow, 'id'>,
): Promise<Envelope<Page<RecordRow>>> {
  const { data, ...reply } = await asked
  return { ...reply, data: data && { ...data, records: data.records.map(row => ({ id: row.id, ...toRow(row) })) } }
}

/**
 * A missing amount reads '-', while 0 is shown as an amount.
 */
const money = (yuan?: number) => (yuan === undefined ? '-' : formatYuan(toFen(yuan)))
/**
 * Gives a list of one line or none, to be spread among the lines, so that an empty text leaves no
 * bare label behind.
 */
const ifAny = (label: string, text?: string): RecordRow['lines'] => (text ? [[label, text]] : [])

const orderNames: Partial<Record<MeterOrder | MeterChange, string>> = {
  [MeterOrder.powerOn]: '供电',
  [MeterOrder.powerOff]: '断电',
  [MeterOrder.clear]: '清零',
  [MeterOrder.paymentMode]: '调整付费模式',
}
const orderStates: Record<number, StateLook> = {
  [OrderState.done]: { text: '成功', tone: 'let' },
  [OrderState.failed]: { text: '失败', tone: 'overdue' },
  [OrderState.running]: { text: '执行中', tone: 'due' },
}

/**
 * The defaults stand in for missing values, so that 'undefined' doesn't end up in the text.
 */
const changeText = ({ originValue = '', newValue = '' }: api.LogEntry, unit: string) =>
  `由「${originValue}${unit}」修改为「${newValue}${unit}」`

/**
 * Prices by period come as a JSON object in the text of the new value, a single price as a plain
 * number.
 */
const isByPeriod = ({ newValue }: api.LogEntry) => newValue?.startsWith('{')

/**
 * One line for each period whose price was set to something else. With flat 1 and peak 2 before,
 * and sharp empty, flat 1 and peak 3 after, only the peak line remains: sharp is empty and flat is
 * the same.
 */
function periodLines({ originValue, newValue }: api.LogEntry): RecordRow['lines'] {
  const [from, to] = [originValue, newValue].map(value => parseJsonSafe<MultiRatePrice>(value, {}))
  return ratePeriods
    .filter(([key]) => (to?.[key] ?? '') !== '' && to?.[key] !== from?.[key])
    .map(([key, label]) => [label, `由「${from?.[key] || ''}元/度」修改为「${to?.[key]}元/度」`])
}

/**
 * A code without a name is shown as it came, and a missing one as 未知.
 */
const modeName = (value?: string) => paymentModeNames[Number(value) as PaymentMode] ?? (value || '未知')

const logLines = (entry: api.LogEntry): RecordRow['lines'] => [
  ['操作时间', formatMoment(entry.createTime)],
  ['操作人', entry.createName],
  ...ifAny('备注', entry.comment),
]

/**
 * The tabs that tell of changes to the meter. Which of them exist depends on its kind, brand and
 * way to pay, and for orders on the operations offered.
 */
export function logTabs(kind: MeterKind, meter: MeterDetail, offered: readonly MeterOperation[]): RecordTab[] {
  // Makes a tab for one type of changed value. An entry with prices by period gets a fixed title
  // and a line per changed period ahead of the usual lines; any other puts old and new value into
  // its title.
  const changes = (name: string, type: MeterChange, unit = '元', empty = `暂无${name}记录`): RecordTab => ({
    name,
    empty,
    fetch: page =>
      rowsOf(api.listChanges[kind]({ ...ofMeter(kind, meter.id), ...page, type }), entry =>
        isByPeriod(entry)
          ? { title: '修改分时电价', lines: [...periodLines(entry), ...logLines(entry)] }
          : { title: changeText(entry, unit), lines: logLines(entry) },
      ),
  })
  // Makes a tab for one or more types of orders sent to the meter. The name of the tab also serves
  // as the title of an entry whose type has no name of its own.
  const orders = (name: string, ...operationTypeList: MeterOrder[]): RecordTab => ({
    name,
    empty: `没有${name}记录哟～`,
    // With several types in one tab, as for 供/断电, the entry's own type decides its title. An entry
    // without a state is looked up as -1, which keeps the index a number.
    fetch: page =>
      rowsOf(api.listOrders({ meterId: meter.id, operationTypeList, ...page }), entry => ({
        title:
          operationTypeList.includes(MeterOrder.paymentMode) && entry.newValue
            ? `由「${modeName(entry.originValue)}」修改为「${modeName(entry.newValue)}」`
            : ((entry.type && orderNames[entry.type]) ?? name),
        ...{ tag: orderStates[entry.state ?? -1], lines: logLines(entry), thirdResponse: entry.thirdResponse },
      })),
  })
  const of = (...brands: number[]) => brands.includes(meter.brand)
  const price = changes('修改单价', MeterChange.unitPrice, `元/${kindWords[kind].unit}`)
  const overdraft = changes('修改透支额度', MeterChange.overdraft)
  const balance = changes('修改余额', MeterChange.balance, '元', '没有修改余额记录哟～')
  // Adds the operations to a copy, so the tab passed in stays without them.
  const told = (tab: RecordTab, ...tells: MeterOperation[]): RecordTab => ({ ...tab, tells })
  // Painuo and hitachi meters have no price log here, and tuoqiang meters have one only when they
  // are on the platform. The overdraft of electric meters hangs on the same condition.
  const hasPrices = !of(Brand.painuo, Brand.hitachi) && (!of(Brand.tuoqiang) || isOnPlatform(meter))
  // Each condition leaves either its tab or false in the list, and the order here is the order of
  // the tabs.
  const tabs =
    kind === 'water'
      ? [
          price,
          isPrepaid(meter) && !of(Brand.tuoqiang, Brand.lumio) && overdraft,
          meterCan(kind, meter, 'balanceLog') && balance,
        ]
      : [
          hasPrices && told(price, 'price'),
          hasPrices && isPrepaid(meter) && !of(Brand.zhifang) && !isMultiRate(meter) && told(overdraft, 'overdraft'),
          offered.includes('paymentMode') && told(orders('调整付费模式', MeterOrder.paymentMode), 'paymentMode'),
          (offered.includes('powerOn') || offered.includes('powerOff')) &&
            told(orders('供/断电', MeterOrder.powerOn, MeterOrder.powerOff), 'powerOn', 'powerOff'),
          offered.includes('clear') && told(orders('清零', MeterOrder.clear), 'clear'),
          isPrepaid(meter) && isOnPlatform(meter) && balance,
        ]
  return tabs.filter(tab => tab !== false)
}

function vacancyTip({ vacantDate, day, totalUsage, vacantTotalUsage }: api.DayUsage): string | undefined {
  // The sum stands on every day that follows, also where nothing was used.
  if (!totalUsage || !vacantTotalUsage) return undefined
  // Without the day on which the room fell empty, the tip starts straight with the dash before the
  // day itself.
  const since = vacantDate ? timeTodate('Y.m.d H:i:s', vacantDate) : ''
  return `${since}-${formatDay(day)} 00:00:00，产生异常用电${totalUsage}度，累计空房用电量${vacantTotalUsage}度`
}

/**
 * Usage of the meters linked to this one, by their role: sub-meters or outdoor units. It asks with
 * the id of the electric meter itself rather than with ofMeter.
 */
function associatedUsage({ id }: MeterDetail, meterType: MeterRole, name: string, usageType: string): RecordTab {
  return {
    name,
    empty: '暂无用电记录',
    narrowedBy: 'usage',
    // The share is made a string so that 0 still gives a line: '0' counts as text for ifAny, the
    // number 0 would not. For sub-meters the empty string drops the line.
    fetch: (page, { least, most }) =>
      rowsOf(
        api.listAssociatedUsage({
          electricMeterId: id,
          meterType,
          ...page,
          powerDayUsageBegin: least,
          powerDayUsageEnd: most,
        }),
        day => ({
          title: formatDay(day.day) || '-',
          lines: [
            [usageType, day.totalUsage || 0],
            ...ifAny('分摊用电量(度)', meterType === MeterRole.outdoorUnit ? String(day.consumption || 0) : ''),
          ],
        }),
      ),
  }
}

/** The first is the one that the meter opens on. */
export function recordTabs(kind: MeterKind, meter: MeterDetail): RecordTab[] {
  const { what, unit } = kindWords[kind]
  const whose = ofMeter(kind, meter.id)
  const recharges: RecordTab = {
    name: '充值记录',
    empty: '暂无充值记录',
    // The title joins what is known: 100 paid for 125 units reads '100元 · 125度', and without the
    // units just '100元'.
    fetch: page =>
      rowsOf(listMeterRecharges[kind]({ ...whose, ...page }), recharge => ({
        recharge,
        title: [money(recharge.feeAmount), recharge.chargeAmount !== undefined && `${recharge.chargeAmount}${unit}`]
          .filter(Boolean)
          .join(' · '),
        tag: { text: recharge.statusName, tone: isStanding(recharge) ? 'let' : 'off' },
        lines: [
          ['充值时间', formatMoment(recharge.chargeTime)],
          ['操作人', recharge.createName],
          ...ifAny('房间', nameOfRoom(recharge.roomName)),
          ...ifAny('备注', recharge.comment),
          ...ifAny('撤销原因', recharge.cancelReason),
        ],
      })),
  }
  const readings: RecordTab = {
    name: '抄表记录',
    empty: '暂无抄表记录',
    // The check for null keeps a consumption of 0 as a line and drops one that is missing.
    fetch: page =>
      rowsOf(api.listReadRecords[kind]({ ...whose, ...page }), reading => ({
        reading,
        title: `读数 ${reading.readValue ?? '-'}`,
        tag: reading.billId ? { text: '已生成账单', tone: 'let' } : undefined,
        lines: [
          ['抄表时间', formatMoment(reading.readTime)],
          ...ifAny(`用${what}量`, reading.consumption == null ? '' : `${reading.consumption}${unit}`),
          ['费用', money(reading.totalFee)],
        ],
      })),
  }
  const usage: RecordTab = {
    name: '日用量',
    empty: `暂无用${what}记录`,
    narrowedBy: 'usage',
    // The reply holds the page in dataContent and the further columns beside it, so it is awaited
    // and taken apart here before rowsOf gets the page alone.
    async fetch(page, { least, most }) {
      // These brands have a list of their own that includes the sub-meters. The check for the kind
      // keeps a water meter on the water list.
      const hasSubMeters = kind === 'electric' && (meter.brand === Brand.yunding || meter.brand === Brand.hitachi)
      const bounds =
        kind === 'water'
          ? { waterDayUsageBegin: least, waterDayUsageEnd: most }
          : { powerDayUsageBegin: least, powerDayUsageEnd: most }
      const { data, ...reply } = await api.listDayUsage[hasSubMeters ? 'withSubMeters' : kind]({
        ...whose,
        ...page,
        ...bounds,
      })
      // A column without a label can't be drawn as a line and is left out. A reply without data
      // gives no further columns.
      const further = (data?.dynamicColumnList ?? []).filter(({ label }) => label)
      // The total comes first. Each column then reads its prop from the day, so a further column
      // needs no code of its own.
      const columns = [{ prop: 'totalUsage', label: `用${what}量(${unit})` }, ...further]
      return rowsOf({ ...reply, data: data?.dataContent }, day => ({
        title: formatDay(day.day),
        lines: columns.map(({ prop, label }) => [label, day[prop]]),
        vacancyTip: kind === 'electric' ? vacancyTip(day) : undefined,
      }))
    },
  }
  const deductions: RecordTab = {
    name: '扣费记录',
    empty: '暂无扣费记录',
    narrowedBy: 'days',
    // The unit price comes from another field for each kind: unitPrice for water, totalPrice for
    // electricity.
    fetch: (page, { dayTimeBegin, dayTimeEnd }) =>
      rowsOf(api.listDeductions[kind]({ ...whose, ...page, dayTimeBegin, dayTimeEnd }), row => ({
        title: `余额：${money(row.surplusBalance)}`,
        lines: [
          ['扣费时间', formatMoment(row.readTime, { time: 'second' })],
          ['租客姓名', row.renterName],
          [`表读数(${unit})`, row.readValue],
          [`用${what}量(${unit})`, row.consumption],
          [`单价(元/${unit})`, kind === 'water' ? row.unitPrice : row.totalPrice],
          [`消耗${what}费(元)`, row.consumptionBalance],
        ],
      })),
  }
  const alarms: RecordTab = {
    name: '告警',
    empty: '暂无告警记录',
    fetch: page =>
      rowsOf(api.listAlarms({ ...whose, ...page }), alarm => ({
        title: alarm.comment ?? '',
        lines: [['时间', formatMoment(alarm.createTime)]],
      })),
  }
  const ofSubMeters = meter.isAssociate ? [associatedUsage(meter, MeterRole.sub, '子表用量', '子表用电量(度)')] : []
  // A sub-meter bears a share of the outdoor unit too, so it gets this tab even where it isn't
  // marked as associated.
  const ofOutdoorUnits =
    kind === 'electric' && (meter.isAssociate || meter.meterType === MeterRole.sub)
      ? [
          {
            ...associatedUsage(meter, MeterRole.outdoorUnit, '外机分摊', '外机用电量(度)'),
            tip: '空调外机表将会根据所有关联子表的用电量，按比例分摊外机的用电量，此处展示的是当前设备应分摊的外机用电量',
          },
        ]
      : []
  // These two brands return early, so neither recharges, deductions nor alarms appear for them,
  // prepaid or not.
  if (meter.brand === Brand.plain) return [readings]
  if (meter.brand === Brand.hitachi) return [usage, ...ofOutdoorUnits]
  const ofPrepaid = isPrepaid(meter) ? [recharges, deductions] : []
  // Order matters: a prepaid meter opens on its recharges, any other that gets this far on its
  // readings.
  return [...ofPrepaid, readings, usage, ...ofSubMeters, ...ofOutdoorUnits, ...(kind === 'electric' ? [alarms] : [])]
}
