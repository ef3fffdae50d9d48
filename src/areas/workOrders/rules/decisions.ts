import { decision, ifOn, type DecisionRule } from '@/core/decision'
import type { JobKind, OrderKind } from '../codes'

const afterRent = <Value>(mark: string, read: DecisionRule<Value>['read']) =>
  decision('AFTER_RENT', 'AFTER_RENT_PROCESS', mark, read)

/** An order must name a house; a typed address won't do. */
export const mustRelate = (kind: OrderKind) =>
  afterRent(`${kind.toUpperCase()}_MUST_RELATED`, decided => Boolean(decided?.onOff))

export type FeeStage = 'complete' | 'acceptance'

/** Whether finished work waits for acceptance, and at which step suppliers are settled with: the last one, if at all. */
export const acceptanceRule = (kind: JobKind) =>
  afterRent(`${kind.toUpperCase()}_ACCEPTANCE`, decided => {
    const lastStage: FeeStage = ifOn(decided) ? 'acceptance' : 'complete'
    return { isOn: ifOn(decided), settlesAt: Number(decided?.value) === 1 ? lastStage : undefined }
  })

/** Deliveries are made from the warehouse. */
export const onlyFromWarehouse = afterRent('APPLY_GOODS_ONLY_WAREHOUSE', ifOn)
