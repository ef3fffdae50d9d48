import { computed, ref, shallowRef } from 'vue'
import { askSubjects } from '@/areas/fees/flows/subjectSource'
import { allRights } from '@/areas/fees/rules/lineRights'
import { useDecision } from '@/components/configured/useDecision'
import { askUntilCome } from '@/components/form/askUntilCome'
import { confirm } from '@/components/overlay/dialogs'
import { pick, update } from '@/core/copy'
import { formatDate } from '@/core/date'
import type { DictGroup } from '@/core/api/dictionaries'
import { withLoading } from '@/core/feedback'
import { okReply } from '@/core/request'
import type { FeeList, FeeListQuery, QuitLine } from '../../api'
import { AllowedWay } from '../../codes'
import { changesIn, gistOf, linesBeneath, newSince, workedOut } from '../../rules/lineChanges'
import { cleaningLine, type LineSubject } from '../../rules/settlement'
import { useSettlement } from '../useSettlement'
import type { QuitState } from './state'
import type { QuitHandover } from './useHandover'
import type { QuitFieldsState } from './useQuitFields'

/** `changed`: what the day is called that has changed. */
export const agreesToRecalculate = (changed?: string) =>
  confirm({
    icon: 'warning',
    title: changed ? `${changed}已调整，是否重新计算退租费用` : '重新计算退租费用',
    tips: [
      '选择“重新计算”后，当前退租费用将全部重新计算，手工添加或修改的费用不会保留\n',
      { red: '智能水电账单及设备不做处理。' },
    ],
    confirmText: '重新计算',
    cancelText: '不重新计算',
  })

/** Under which names an answer has the lines of each side. */
const linesIn = { own: 'detailList', owner: 'ownerDetailList' } as const

/** What is still owed, as the back end works it out for the leaving day, and as people change it. */
export function useLines(
  { variant, entry, chosen, record, deptId, latest, settled, carryOver, has }: QuitState,
  { form, stored, application }: QuitFieldsState,
  handover: QuitHandover,
) {
  const allowed = variant.allowedWays ? useDecision(variant.allowedWays, deptId) : ref(Object.values(AllowedWay))
  /** The newest answer, with its question. */
  const worked = shallowRef<{ query: FeeListQuery; answer: FeeList }>()
  /** The last question for the lines has, so those on the screen may belong to another day. */
  const hasFailed = ref(false)

  /** A quit that stands keeps its lines until something changes from which they follow. */
  const keepsSettled = computed(
    () =>
      form.terminateType === stored.value?.terminateType &&
      (chosen.linesDay ?? form.quiteDate) === stored.value.quiteDate &&
      !chosen.isRecalculated &&
      !chosen.handover,
  )
  function newestOf(side: keyof typeof linesIn): QuitLine[] {
    const newest = workedOut(worked.value?.answer[linesIn[side]] ?? [])
    const before = settled.value?.[side]
    if (entry.again !== 'standing' || before?.net === undefined || chosen.isRecalculated) return newest
    return linesBeneath(before, keepsSettled.value ? undefined : newest)
  }

  const first = shallowRef<FeeList>()
  function sentBefore(side: keyof typeof linesIn) {
    const sent = settled.value?.[side]
    return sent && { ...sent, changes: changesIn(sent, first.value?.[linesIn[side]]) }
  }

  const subjects = shallowRef<readonly DictGroup[]>([])
  const haveSubjectsCome = askUntilCome(
    options => (has('cleaning') ? askSubjects({}, options) : undefined),
    reply => (subjects.value = reply?.data ?? []),
  )
  /** A fee that was entered before keeps its subject. */
  const cleaningSubject = computed((): LineSubject | undefined => {
    const before = settled.value?.own.cleaning
    const [listed] = subjects.value.flatMap(({ id, metaList }) =>
      metaList
        .filter(({ tag }) => tag === 'HOUSE_CLEANING_FEE')
        .map(one => ({ feeSubjectId: one.id, feeSubjectName: one.name, feeSubjectIdList: [id, one.id] })),
    )
    return listed ?? (before && pick(before, ['feeSubjectId', 'feeSubjectName', 'feeSubjectIdList']))
  })

  function withFees(lines: QuitLine[]): QuitLine[] {
    const { beginTime, endTime } = record.data ?? {}
    const amount = form.isNeedCleanFee ? form.cleanFee : 0
    const term = { quiteDate: form.quiteDate, beginDate: formatDate(beginTime), endDate: formatDate(endTime) }
    const cleaning = cleaningLine({ amount, subject: cleaningSubject.value, ...term })
    return [...lines, ...cleaning]
  }

  const rights = () => ({ allowed: allowed.value, markBadDebtFlag: worked.value?.answer.markBadDebtFlag })
  const own = useSettlement(chosen.own, {
    ...{ rights, finish: withFees },
    before: () => sentBefore('own'),
    worked: () => carryOver.applyTo(newestOf('own'), form.balanceKinds),
  })
  const owner = useSettlement(chosen.owner, {
    rights,
    before: () => sentBefore('owner'),
    worked: () => newestOf('owner'),
  })

  async function workOut() {
    const { feeList: askLines } = variant
    if (!askLines) return
    const query: FeeListQuery = {
      ...{ id: entry.id, terminateType: form.terminateType, quiteDate: chosen.linesDay ?? form.quiteDate },
      // What was given up would come back with the next lines.
      recalculateFlag: chosen.isRecalculated ? 1 : undefined,
      quitApplyId: application.value?.id ?? entry.roomQuitId,
    }
    async function ask() {
      if (!(await handover.prepare())) return undefined
      const whole = { ...query, propertyDelivery: handover.toSend() }
      const answer = (await okReply(askLines!(whole)))?.data
      return answer && { query: whole, answer }
    }
    hasFailed.value = false
    await latest.run('lines', withLoading(ask()), found => {
      hasFailed.value = !found
      if (!found) return
      worked.value = found
      first.value ??= found.answer
    })
  }

  return {
    ...{ own, owner, worked, hasFailed, workOut, cleaningSubject, haveSubjectsCome },
    /** Gives up what was added and changed by hand. */
    workOutAnew() {
      update(chosen, { linesDay: undefined, isRecalculated: true })
      chosen.own.changes = chosen.owner.changes = []
      return workOut()
    },
    operate: variant.lineRights ? useDecision(variant.lineRights, deptId) : ref(allRights),
    /** Its share was worked out of the tenant's lines as they were before somebody changed them. */
    isOwnerBehind: computed(() => own.isChanged && !owner.isChanged),
    /** The former settlement brought money in, so it asked for no account to pay to. */
    paidNobody: computed(() => !variant.hasPayeeRow && (settled.value?.own.net ?? -1) >= 0),
    /** The refused quit was to be settled later, or nobody tells how it was to be settled. */
    lacksFormer: computed(() => entry.again === 'refused' && settled.value?.own.net === undefined && has('handling')),
    /** What has come since the quit was refused. Whether somebody had struck it out then isn't told everywhere. */
    arisen: computed(() => {
      const before = settled.value?.own
      if (entry.again !== 'refused' || before?.net === undefined || before.worked) return []
      const untouched = own.rows.flatMap(({ on, line }) => (on === line ? [on] : []))
      return newSince(before.lines, untouched)
    }),
    /** Asks once more: somebody may have collected a bill meanwhile. Undefined when nobody knows. */
    async areNewest(): Promise<boolean | undefined> {
      const shown = worked.value
      if (!shown || (entry.again === 'standing' && keepsSettled.value)) return true
      const answer = (await withLoading(okReply(variant.feeList!(shown.query))))?.data
      if (!answer) return undefined
      worked.value = { ...shown, answer }
      const gist = ({ detailList, ownerDetailList }: FeeList) => gistOf(detailList) + '/' + gistOf(ownerDetailList)
      return gist(answer) === gist(shown.answer) && !own.open.length && !owner.open.length
    },
  }
}

export type QuitLines = ReturnType<typeof useLines>
