import { computed, reactive } from 'vue'
import type { ContractFee } from '@/areas/billPlan/api'
import { PayPattern } from '@/areas/billPlan/codes'
import type { Payday } from '@/areas/billPlan/rules/payday'
import { changeRent, fitStages, freeTimeOf, rentBeside, splitByYear, type Stage } from '@/areas/billPlan/rules/stages'
import { isRecurring } from '@/areas/fees/codes'
import { useChoices, type Choices } from '@/components/form/useChoices'
import { useDraft } from '@/components/form/useDraft'
import { useRecord } from '@/components/frame/useRecord'
import { askDecision } from '@/components/configured/useDecision'
import { toast } from '@/core/feedback'
import type { Fen } from '@/core/money'
import { contractChanges, type BillResetTerms, type ContractChange } from '../api/changes'
import { feesToReset, resetProblem, startOf } from '../rules/billReset'
import { monthsHaveThirtyDays } from '../rules/decisions'
import { loadContractOf, type sideOf } from './record'

interface Days {
  beginTime: string
  endTime: string
}

/** The stages as somebody has laid them out last, with the terms that they were made for. */
interface Layout extends Days {
  stages: Stage[]
  price: Fen | undefined
}

interface ResetForm extends Days {
  price: Fen | undefined
  contractDeposit: Fen | undefined
  payPattern: Payday['payPattern'] | undefined
  payPatternValue: Payday['payPatternValue'] | undefined
  layout: Layout
  otherExpenses: ContractFee[]
}

/** The terms from which the open bills of a contract are made anew. `change` is saved with them. */
export function useBillReset(side: ReturnType<typeof sideOf>, contractId: string, change?: ContractChange) {
  const isTenant = side === 'tenant'
  const api = contractChanges[side]
  const record = useRecord(async () => {
    const [reply, { data: contract, msg }] = await Promise.all([
      api.viewBillReset({ id: contractId }),
      loadContractOf(side, contractId),
    ])
    // Without the contract's fees, a reset would drop their bills.
    if (!reply.data || !contract) return { code: reply.code, msg: reply.data ? msg : reply.msg }
    const thirtyDays = !isTenant && (await askDecision(monthsHaveThirtyDays, reply.data.deptId))
    const start = startOf(reply.data, change, thirtyDays)
    if (start.beginTime > start.endTime) return { code: '', msg: '合同期内的租金账单均已收付或锁定，没有可重置的账单' }
    return { ...reply, data: { ...reply.data, start, contract, thirtyDays } }
  })

  const chosen = reactive<Partial<ResetForm>>({})
  useDraft(`${change ? 'contractChange' : 'billReset'}/${side}/${contractId}`, chosen)
  const start = () => record.data?.start
  const { form }: Choices<object, ResetForm> = useChoices<object, ResetForm>(
    chosen,
    {
      beginTime: () => start()?.beginTime ?? '',
      endTime: () => start()?.endTime ?? '',
      price: () => start()?.price,
      contractDeposit: () => record.data?.contractDeposit,
      payPattern: () => record.data?.payPattern,
      // A month ahead may come without its number.
      payPatternValue: () => (record.data?.payPattern === PayPattern.monthBefore ? 1 : record.data?.payPatternValue),
      layout() {
        const { beginTime = '', endTime = '', price, stagedList = [] } = start() ?? {}
        return { beginTime, endTime, price, stages: stagedList }
      },
      otherExpenses: () => record.data?.contract.otherExpenses.filter(isRecurring) ?? [],
    },
    {
      together: [['payPattern', 'payPatternValue']],
      byLetters: ['price', 'contractDeposit'],
      // It may have been collected since it was typed.
      isFixed: field => field === 'contractDeposit' && record.data?.depositEditable !== 1,
    },
  )

  const terms = computed(() => {
    const { periodMonth = 1, thirtyDays } = record.data ?? {}
    return { beginTime: form.beginTime, endTime: form.endTime, price: form.price ?? 0, periodMonth, thirtyDays }
  })
  const stages = computed(() => {
    const { layout, price, beginTime, endTime } = form
    const priced = changeRent(layout.stages, layout.price, price, terms.value)
    const isSameTerm = beginTime === layout.beginTime && endTime === layout.endTime
    return isSameTerm || !endTime ? priced : fitStages(priced, terms.value)
  })
  function layOut(next: Stage[]) {
    const { beginTime, endTime, price } = form
    form.layout = { beginTime, endTime, price, stages: next }
  }

  return {
    ...{ record, form, terms, stages, layOut },
    checkTerm() {
      if (!form.endTime || form.beginTime <= form.endTime) return
      toast('开始日期不能大于结束日期')
      form.endTime = ''
    },
    split() {
      const years = splitByYear(terms.value, freeTimeOf(stages.value))
      if (years.length) layOut(years)
      else toast('合同周期不足一年')
    },
    /** Why no bills can be worked out yet; empty when they can. */
    problem: () =>
      resetProblem(
        { ...form, stagedList: stages.value },
        { rent: isTenant, deposit: isTenant && record.data!.depositEditable === 1 },
      ),
    toRequest(): BillResetTerms {
      const { beginTime, endTime, price, contractDeposit, payPattern, payPatternValue, otherExpenses } = form
      const { price: before, stagedList } = start()!
      return {
        ...{ contractId, deptId: record.data!.deptId, beginTime, endTime, payPattern, payPatternValue },
        ...(change && { isChangeAndReset: true, changeRecordAddForm: change }),
        // A rent of days that stay as they are isn't among these stages.
        price: rentBeside(stagedList, before) === before ? rentBeside(stages.value, price)! : price!,
        contractDeposit: isTenant ? (contractDeposit ?? 0) : undefined,
        stagedList: stages.value,
        otherExpenses: feesToReset(otherExpenses),
      }
    },
  }
}
