import { computed, reactive, shallowRef } from 'vue'
import type { ContractFee, RentStage } from '@/areas/billPlan/api'
import type { GoneThrough } from '@/areas/billPlan/rules/goneThrough'
import { addDays, earlier, endOfLength, later, lengthOf } from '@/areas/billPlan/rules/dates'
import { changeRent, fitStages, rentBeside, rentsAfter } from '@/areas/billPlan/rules/stages'
import type { QuitLine } from '@/areas/endings/api'
import { noSideChoices, useSettlement, type SideChoices } from '@/areas/endings/flows/useSettlement'
import { gistOf } from '@/areas/endings/rules/lineChanges'
import {
  getContractLeaseLastHouse,
  getRentDetail,
  type Reduction,
  type ReductionDraft,
  type ReductionWithTerms,
  type RemainingHouses,
} from '@/areas/tenantContracts/api/changes'
import { splitRentPeriods } from '@/areas/tenantContracts/api/drafting'
import { getTenantContractView, type ContractView } from '@/areas/tenantContracts/api/record'
import { useChoices, type Choices } from '@/components/form/useChoices'
import { useDraft } from '@/components/form/useDraft'
import { useLatest } from '@/components/form/useLatest'
import { useRecord } from '@/components/frame/useRecord'
import { copyOf } from '@/core/copy'
import { formatDate, getNowDay, startOfUtcDay } from '@/core/date'
import { withLoading } from '@/core/feedback'
import type { Fen } from '@/core/money'
import { okReply } from '@/core/request'

export type ReductionForm = ReturnType<typeof useReduction>

interface Chosen {
  reason: string
  own: SideChoices
  /** As they were laid out for `stagesPrice`, with what was changed in them since. */
  stages: RentStage[]
  stagesPrice: Fen | undefined
  otherExpenses: ContractFee[]
  plan: GoneThrough | undefined
}

interface Proposed {
  day: string
  price: Fen | undefined
}

const timeOf = (day: string) => startOfUtcDay(day)!

/** The stages one after another from another day on. The last one takes what is left of the term, so that no bill is cut in two. */
function reachingTo(stages: readonly RentStage[], { beginTime, endTime }: Pick<RentStage, 'beginTime' | 'endTime'>) {
  const laid: RentStage[] = []
  for (const stage of stages) {
    const begin = laid.length ? addDays(laid.at(-1)!.endTime, 1) : beginTime
    const end = stage === stages.at(-1) ? endTime : earlier(endTime, endOfLength(begin, stage))
    if (begin <= endTime) laid.push({ ...stage, beginTime: begin, endTime: end, ...lengthOf(begin, end) })
  }
  return laid
}

const gistOfStages = (stages: readonly RentStage[]) =>
  stages.map(({ beginTime, price, periodMonth }) => [beginTime, price, periodMonth].join()).join()

/** The houses that a contract gives back, their settlement, and the terms for those that remain. */
export function useReduction(id: string, houseIdList: string[]) {
  const chosen = reactive<Chosen & Partial<Proposed>>({
    reason: '',
    own: noSideChoices(),
    stages: [],
    stagesPrice: undefined,
    otherExpenses: [],
    plan: undefined,
  })
  useDraft(`reduction/${id}/${houseIdList.join()}`, chosen)
  const latest = useLatest<'lines' | 'stages'>()
  const leaving = { id, houseIdList }
  const askLines = (day: string) => getRentDetail({ ...leaving, quiteDate: timeOf(day) })

  /** The newest answer, with the day that it is about. */
  const worked = shallowRef<{ day: string; lines: QuitLine[] }>({ day: '', lines: [] })

  const fetch = async () => {
    const [view, rest] = await Promise.all([getTenantContractView({ id }), getContractLeaseLastHouse(leaving)])
    if (!view.data) return { code: view.code, msg: view.msg }
    if (!rest.data) return { msg: rest.msg || '合同内的房源至少保留一间！' }
    // Left open overnight, it keeps the day after which its stages and bills begin.
    const day = chosen.day ?? (worked.value.day || getNowDay())
    const lines = await askLines(day)
    if (!lines.data) return { msg: lines.msg }
    return { ...view, data: { ...view.data, remaining: rest.data, day, lines: lines.data.detailList } }
  }
  const record = useRecord<ContractView & { remaining: RemainingHouses; day: string; lines: QuitLine[] }>(
    fetch,
    ({ day, lines }) => (worked.value = { day, lines }),
  )
  const contract = computed(() => record.data!.renterContractViewDTO)

  const { form }: Choices<Chosen, Proposed> = useChoices(
    chosen,
    {
      day: () => worked.value.day,
      price: () => record.data?.remaining.price,
    },
    { byLetters: ['price'] },
  )
  const own = useSettlement(chosen.own, {
    rights: () => ({ allowed: [] }),
    worked: () => worked.value.lines,
  })

  /** The day changes only together with its lines, so that the two never disagree. */
  async function chooseDay(day: string) {
    if (day === form.day) return
    await latest.run('lines', okReply(askLines(day)), reply => {
      if (!reply?.data) return
      form.day = day
      worked.value = { day, lines: reply.data.detailList }
    })
  }

  /** Asks once more: somebody may have collected a bill meanwhile. Undefined when nobody knows. */
  async function areNewest(): Promise<boolean | undefined> {
    const { day, lines } = worked.value
    const newest = (await withLoading(okReply(askLines(day))))?.data?.detailList
    if (!newest) return undefined
    worked.value = { day, lines: newest }
    return gistOf(newest) === gistOf(lines) && !own.open.length
  }

  /** Houses that are given back before the contract begins never count. */
  const term = computed(() => ({
    beginTime: later(addDays(form.day, 1), formatDate(contract.value.beginTime)),
    endTime: formatDate(contract.value.endTime),
  }))
  const accepted = shallowRef<RentStage[]>(copyOf(chosen.stages))

  /** Lays the stages out anew; where that is refused, those that were accepted last come back. */
  function split(stages: readonly RentStage[] = form.stages): Promise<void> {
    const sent = JSON.stringify(form.stages)
    const price = form.price ?? 0
    const stagedList = stages.map(stage => ({ ...stage, price: stage.price ?? price }))
    const { deposit, payPattern, periodMonth, zeroRentPeriod } = contract.value
    const terms = { ...term.value, price, deposit, payPattern, periodMonth, zeroRentPeriod }
    const request = splitRentPeriods({ ...terms, stagedList })
    return latest.run('stages', okReply(request), reply => {
      // What was edited meanwhile must not be overwritten.
      if (JSON.stringify(form.stages) !== sent) return split()
      if (reply?.data) accepted.value = reply.data
      form.stages = copyOf(accepted.value)
      form.stagesPrice ??= price
    })
  }

  /** The contract's own stages from that day on, at what the remaining houses pay of them. */
  function agreedStages(beginTime: string): RentStage[] {
    const { price: whole, periodMonth, customizeInfoList } = contract.value
    const { price: rest } = record.data!.remaining
    if (!whole || !rest || !customizeInfoList.length) return []
    const terms = { ...term.value, beginTime, price: rest, periodMonth }
    const shares = customizeInfoList.map(stage => ({
      ...{ ...stage, exemptMoney: undefined },
      price: Math.round((stage.price * rest) / whole),
    }))
    return changeRent(fitStages(shares, terms), rest, form.price, terms).map(stage => ({
      ...stage,
      ...lengthOf(stage.beginTime, stage.endTime),
    }))
  }

  /** False when the remaining time has no stages. Once they were edited, those of another day keep their lengths. */
  async function prepareTerms(): Promise<boolean> {
    const { beginTime } = term.value
    const fits = () => form.stages[0]?.beginTime === beginTime
    const isAgreed =
      !form.stages.length || gistOfStages(form.stages) === gistOfStages(agreedStages(form.stages[0]!.beginTime))
    if (!fits()) await split(isAgreed ? agreedStages(beginTime) : reachingTo(form.stages, term.value))
    return fits()
  }

  /** The rent counts when it has been typed: a digit on the way to it would change the stages too. */
  function finishTyping() {
    const { price, stagesPrice } = form
    if (!form.stages.length || price === undefined || price === stagesPrice) return
    for (const stages of [form.stages, accepted.value]) {
      const rents = rentsAfter(stages, stagesPrice, price)
      stages.forEach((stage, index) => (stage.price = rents[index]!))
    }
    form.stagesPrice = price
  }

  const settlement = (): Reduction => ({
    ...leaving,
    reduceLeaseDate: timeOf(form.day),
    reduceLeaseReason: form.reason,
    billDetails: own.lines,
  })

  function drafted(): ReductionDraft {
    const { deposit, depositMonth, periodMonth, payPattern, payPatternValue, zeroRentPeriod } = contract.value
    const { signType, contractType, modelType, endTime } = contract.value
    return {
      ...settlement(),
      ...{ deposit, depositMonth, periodMonth, payPattern, payPatternValue, zeroRentPeriod },
      ...{ signType, contractType, modelType, endTime },
      beginTime: timeOf(term.value.beginTime),
      price: rentBeside(form.stages, form.price)!,
      customizeInfoList: form.stages.map(stage => ({
        ...stage,
        beginTime: timeOf(stage.beginTime),
        endTime: timeOf(stage.endTime),
      })),
      otherExpenses: form.otherExpenses,
    }
  }

  function withTerms(): ReductionWithTerms {
    const { beginTime: reduceBeginTime, endTime: reduceEndTime, customizeInfoList: stagedList, ...rest } = drafted()
    return { ...rest, reduceBeginTime, reduceEndTime, stagedList }
  }

  return {
    ...{ form, own, record, contract, term },
    ...{ chooseDay, areNewest, split, prepareTerms, finishTyping, settlement, drafted, withTerms },
    async settled() {
      finishTyping()
      await latest.settled()
    },
  }
}
