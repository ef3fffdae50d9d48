/*
 * Describes the configurable settings that govern recharges and bills of meters. Each one names a
 * module, a point and a code, and gives a function that turns the configured record into plain
 * flags. The record may be absent and its value may be JSON of several shapes, so the functions
 * read it through the shared helpers `valueOf` and `fieldsOf`.
 */
import { decision, jsonOr } from '@/core/decision'
import type { MeterKind } from '../codes'

const MODULE = 'SMART_DEVICE'
const pointOf = (kind: MeterKind) => (kind === 'water' ? 'WATER_METER' : 'ELECTRIC_METER')
const valueOf = jsonOr<Record<string, unknown> | number | null>({})
/**
 * `Object` turns null into an empty object and wraps a number, so reading a field gives undefined
 * instead of throwing.
 */
const fieldsOf = (decided: Parameters<typeof valueOf>[0]): Record<string, unknown> => Object(valueOf(decided))

/** Whether a recharge makes a bill, and what of that the staff may change. */
export const billWithRecharge = (kind: MeterKind) =>
  decision(MODULE, pointOf(kind), `${pointOf(kind)}_RECHARGE_SELECT_GEN_BILL`, decided => {
    const fields = fieldsOf(decided)
    const [subject, yes, no] =
      kind === 'water'
        ? ['waterYesBillValue', 'waterYesValue', 'waterNoValue']
        : ['yesBillValue', 'yesValue', 'noValue']
    const isOn = decided?.onOff === 1
    // For an electric meter that is on, `{"yesValue":1}` gives a locked choice with a free
    // subject, while a bare 1 leaves the choice free and locks the subject.
    return {
      isOn,
      isLocked: fields[isOn ? yes : no] === 1,
      locksSubject: !!fields[subject] || (kind === 'electric' && isOn && valueOf(decided) === 1),
    }
  })

export const DeviceType = { water: 1, electric: 2 } as const

/** Whether somebody has to pay before the meter is recharged. */
export const payBeforeRecharge = (kind: MeterKind) =>
  decision(MODULE, 'WATER_ELECTRIC_METER', 'SMART_DEVICES_RECHARGE_COST_SYNC', decided => {
    const { list, offlinePay } = decided?.onOff === 1 ? fieldsOf(decided) : {}
    // Both answers are independent: with the list [1] and `offlinePay` set, an electric meter gets
    // `isOn` false but `offlinePay` true.
    return { isOn: Array.isArray(list) && list.includes(DeviceType[kind]), offlinePay: !!offlinePay }
  })

/**
 * `ofAccount` changes the point alone; the code follows the kind in both cases.
 */
export const mergeIntoRecentBill = (kind: MeterKind, ofAccount = false) =>
  decision(
    MODULE,
    ofAccount ? pointOf(kind) : 'ELECTRIC_METER',
    `${pointOf(kind)}_AUTO_GEN_BILL`,
    decided => decided?.onOff === 1 && fieldsOf(decided).isIntoRecentBill === 1,
  )

/**
 * Here a 0 locks the choice, whereas in `billWithRecharge` a 1 does. A missing field leaves it
 * open.
 */
export const mergeBatchBills = (kind: MeterKind) =>
  decision(
    MODULE,
    'BIZ_METER',
    kind === 'water' ? 'SMART_DEVICE_DEBT_FINANCE_MERGE' : 'SMART_DEVICE_ELECTRIC_DEBT_FINANCE_MERGE',
    decided => ({
      isOn: !!decided?.onOff,
      isLocked: fieldsOf(decided)[decided?.onOff ? 'yesValue' : 'noValue'] === 0,
    }),
  )

/** Whether the tenants share a public area's usage day by day. */
export const tenantsSharePublicArea = decision(
  MODULE,
  'ELECTRIC_METER',
  'ELECTRIC_METER_PUB_AREA_FEE_UNDERTAKER',
  decided => {
    // The undertaker is compared as text, so a number 2 would not count.
    const { undertaker, allocationRule } = fieldsOf(decided)
    return undertaker === '2' && allocationRule === 'dayApportion'
  },
)
