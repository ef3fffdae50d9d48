import { FeeDirection } from '@/areas/bills/codes'
import type { GoodsLine, HandoverLists, MeterLine } from '@/areas/handover/api'
import { MeterName, ValueType } from '@/areas/handover/codes'
import { needsCompensation } from '@/areas/handover/rules/lines'
import { goodsLists, meterLists } from '@/areas/handover/rules/record'
import { toFen, type Fen } from '@/core/money'
import { fail } from '../../context'
import { feeSubjectGroups } from '../../core/dictionaries'
import type { Store } from '../../store'

export interface Charge {
  /** The goods or the meter. */
  name: string
  quantity?: number
  subjectId: string
  subjectName: string
  direction: FeeDirection
  money: Fen
}

/** The fee of each kind of meter, and what a unit costs where the line names no price. */
const tariffs: Record<string, [subject: string, unitPrice: Fen]> = {
  [MeterName.electric]: ['电费', 80],
  [MeterName.water]: ['水费', 450],
  [MeterName.reclaimedWater]: ['水费', 150],
  [MeterName.hotWater]: ['热水费', 2800],
  [MeterName.gas]: ['燃气费', 310],
}

function charge(subjectName: string, name: string, amount: Fen, quantity?: number): Charge[] {
  const subjectId = feeSubjectGroups.flatMap(group => group.metaList).find(one => one.name === subjectName)!.id
  const direction = amount > 0 ? FeeDirection.receive : FeeDirection.pay
  return amount ? [{ name, quantity, subjectId, subjectName, direction, money: Math.abs(amount) }] : []
}

function damagesOf(line: GoodsLine): Charge[] {
  if (!line.isDamage || line.isAlreadyGenDamages) return []
  return charge(needsCompensation(line) ? '赔偿金' : '维修费', line.name, line.renterDamages ?? 0, line.value)
}

/** The same meter at the moving in: the one with its number, or else the one in its place among those of its kind. */
function counterpartOf(line: MeterLine, lines: readonly MeterLine[], earlier: readonly MeterLine[] = []) {
  const ofKind = (list: readonly MeterLine[]) => list.filter(({ name }) => name === line.name)
  const same = line.meterId ? earlier.find(({ meterId }) => meterId === line.meterId) : undefined
  if (same) return same
  const isPaired = ({ meterId }: MeterLine) =>
    !!meterId && [lines, earlier].every(list => list.some(other => other.meterId === meterId))
  const unpaired = (list: readonly MeterLine[]) => ofKind(list).filter(other => !isPaired(other))
  return unpaired(earlier)[unpaired(lines).indexOf(line)]
}

/** A counter rises with use; a balance falls, and what the tenant leaves on it beyond what they found is paid back. */
function usageOf(before: MeterLine | undefined, { name, value, valueType, unitPrice }: MeterLine): Charge[] {
  const tariff = tariffs[name]
  if (!tariff || before?.value === undefined || value === undefined || before.valueType !== valueType) return []
  const risen = Number((value - before.value).toFixed(2))
  if (valueType === ValueType.amount) return charge(tariff[0], name, -toFen(risen))
  if (valueType === ValueType.reading && risen < 0) fail(`${name}的底数不能小于入住时的${before.value}`)
  const used = valueType === ValueType.reading ? risen : -risen
  return charge(tariff[0], name, Math.round(used * (unitPrice ?? before.unitPrice ?? tariff[1])), Math.abs(used))
}

/** What a moving out costs: the damages, and what the meters show since the moving in. */
export const chargesOf = (movedIn: HandoverLists | undefined, movedOut: HandoverLists): Charge[] => [
  ...goodsLists.flatMap(list => movedOut[list].flatMap(damagesOf)),
  ...meterLists.flatMap(list =>
    movedOut[list].flatMap(line => usageOf(counterpartOf(line, movedOut[list], movedIn?.[list]), line)),
  ),
]

/** What the meters of the house have counted is settled by their own readings and balances, at their own prices. */
export function withoutMeters(store: Store, movedOut: HandoverLists): HandoverLists {
  const lists = meterLists.map(list => [
    list,
    movedOut[list].map(line => (store.meters.get(line.meterId) ? { ...line, value: undefined } : line)),
  ])
  return { ...movedOut, ...Object.fromEntries(lists) }
}
