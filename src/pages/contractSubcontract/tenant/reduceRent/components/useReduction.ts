import { computed, reactive, ref, shallowRef } from 'vue'
import type { ContractFee, RentStage } from '@/areas/billPlan/api'
import { addDays, earlier, later } from '@/areas/billPlan/rules/dates'
import type { QuitLine } from '@/areas/endings/api'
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
import { useLatest } from '@/components/form/useLatest'
import { useRecord } from '@/components/frame/useRecord'
import { confirm } from '@/components/overlay/dialogs'
import { copyOf, update } from '@/core/copy'
import { formatDate, getNowDay, parseDate } from '@/core/date'
import type { Fen } from '@/core/money'
import { okReply } from '@/core/request'

export type ReductionForm = ReturnType<typeof useReduction>

const timeOf = (day: string) => parseDate(day)!.getTime()

/** The houses that a contract gives back, their settlement, and the terms for those that remain. */
export function useReduction(id: string, houseIdList: string[]) {
  const form = reactive({
    day: '',
    reason: '',
    lines: [] as QuitLine[],
    price: undefined as Fen | undefined,
    stages: [] as RentStage[],
    otherExpenses: [] as ContractFee[],
  })
  const latest = useLatest<'lines' | 'stages'>()
  const leaving = { id, houseIdList }
  const askLines = (day: string) => getRentDetail({ ...leaving, quiteDate: timeOf(day) })

  /** The lines as the back end has worked them out, to tell whether they were edited. */
  const proposed = ref('[]')
  function takeLines(day: string, lines: QuitLine[]) {
    update(form, { day, lines })
    proposed.value = JSON.stringify(lines)
  }

  const fetch = async () => {
    const [view, rest] = await Promise.all([getTenantContractView({ id }), getContractLeaseLastHouse(leaving)])
    if (!view.data) return { code: view.code, msg: view.msg }
    if (!rest.data) return { msg: rest.msg || '合同内的房源至少保留一间！' }
    const { beginTime, endTime } = view.data.renterContractViewDTO
    const day = form.day || earlier(later(getNowDay(), formatDate(beginTime)), formatDate(endTime))
    const lines = await askLines(day)
    if (!lines.data) return { msg: lines.msg }
    return { ...view, data: { ...view.data, remaining: rest.data, day, lines: lines.data.detailList } }
  }
  const record = useRecord<ContractView & { remaining: RemainingHouses; day: string; lines: QuitLine[] }>(
    fetch,
    ({ day, lines, remaining }) => {
      takeLines(day, lines)
      form.price = remaining.price
    },
  )
  const contract = computed(() => record.data!.renterContractViewDTO)

  /** The day changes only together with its lines, so that the two never disagree. */
  async function chooseDay(day: string) {
    if (day === form.day) return
    const question = { title: '是否重新计算费用？', tips: '重新计算后，修改过的费用将被覆盖' }
    const isEdited = JSON.stringify(form.lines) !== proposed.value
    if (isEdited && !(await confirm({ ...question, confirmText: '重新计算', cancelText: '保留费用' })))
      return void (form.day = day)
    await latest.run('lines', okReply(askLines(day)), reply => reply?.data && takeLines(day, reply.data.detailList))
  }

  const term = computed(() => ({ beginTime: addDays(form.day, 1), endTime: formatDate(contract.value.endTime) }))
  const accepted = shallowRef<RentStage[]>([])

  /** Lays the stages out anew; where that is refused, those that were accepted last come back. */
  function split(): Promise<void> {
    const sent = JSON.stringify(form.stages)
    const price = form.price ?? 0
    const stagedList = form.stages.map(stage => ({ ...stage, price: stage.price ?? price }))
    const { deposit, payPattern, periodMonth, zeroRentPeriod } = contract.value
    const terms = { ...term.value, price, deposit, payPattern, periodMonth, zeroRentPeriod }
    const request = splitRentPeriods({ ...terms, stagedList })
    return latest.run('stages', okReply(request), reply => {
      // What was edited meanwhile must not be overwritten.
      if (JSON.stringify(form.stages) !== sent) return split()
      if (reply?.data) accepted.value = reply.data
      form.stages = copyOf(accepted.value)
    })
  }

  /** False when the remaining time has no stages. Those that were edited stay, as long as the day does. */
  async function prepareTerms(): Promise<boolean> {
    const fits = () => form.stages[0]?.beginTime === term.value.beginTime
    if (!fits()) await split()
    return fits()
  }

  function changeRent(price: Fen | undefined) {
    if (price === form.price) return
    form.price = price
    for (const stage of [...form.stages, ...accepted.value]) stage.price = price ?? 0
  }

  const settlement = (): Reduction => ({
    ...leaving,
    reduceLeaseDate: timeOf(form.day),
    reduceLeaseReason: form.reason,
    billDetails: form.lines,
  })

  function drafted(): ReductionDraft {
    const { deposit, depositMonth, periodMonth, payPattern, payPatternValue, zeroRentPeriod } = contract.value
    const { signType, contractType, modelType, endTime } = contract.value
    return {
      ...settlement(),
      ...{ deposit, depositMonth, periodMonth, payPattern, payPatternValue, zeroRentPeriod },
      ...{ signType, contractType, modelType, endTime },
      beginTime: timeOf(term.value.beginTime),
      price: form.price!,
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

  const { settled } = latest
  return {
    form,
    record,
    contract,
    term,
    settled,
    chooseDay,
    split,
    prepareTerms,
    changeRent,
    settlement,
    drafted,
    withTerms,
  }
}
