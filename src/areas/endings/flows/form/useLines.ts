import { ref, shallowRef, watch } from 'vue'
import { askSubjects } from '@/areas/fees/flows/subjectSource'
import { onQuitDay } from '@/areas/fees/flows/settlementLines'
import { allRights } from '@/areas/fees/rules/lineRights'
import { useDecision } from '@/components/configured/useDecision'
import { confirm } from '@/components/overlay/dialogs'
import { update } from '@/core/copy'
import { formatDate } from '@/core/date'
import type { IdName } from '@/core/endpoint'
import { toast, withLoading } from '@/core/feedback'
import { okReply } from '@/core/request'
import type { FeeList, QuitLine } from '../../api'
import { AllowedWay } from '../../codes'
import { allowedWays } from '../../rules/decisions'
import { fromStanding, withCleaning } from '../../rules/settlement'
import type { KeptQuit } from '../quitValues'
import { useMeterCarryOver } from '../useMeterCarryOver'
import { useSettlement, type SettlementSide } from '../useSettlement'
import type { QuitState } from './state'
import type { useHandover } from './useHandover'

/** What is still owed, as the back end works it out for the leaving day, and as it is changed by hand. */
export function useLines(
  { variant, entry, form, record, deptId, latest, application, has }: QuitState,
  handover: ReturnType<typeof useHandover>,
) {
  const allowed = variant.holder === 'checkIn' ? ref(Object.values(AllowedWay)) : useDecision(allowedWays, deptId)
  const feeList = shallowRef<FeeList>()
  const rights = () => ({ allowed: allowed.value, markBadDebtFlag: feeList.value?.markBadDebtFlag })
  const [own, owner] = [useSettlement(rights), useSettlement(rights)]
  /** The last question for the lines failed, so those on the screen may belong to another day. */
  const isStale = ref(false)
  const linesDay = ref<string>()

  const cleaningSubject = shallowRef<IdName & { groupId: string }>()
  function applyCleaning() {
    const { beginTime, endTime } = record.data ?? {}
    own.lines = withCleaning(own.lines, {
      amount: form.isNeedCleanFee ? form.cleanFee : 0,
      subject: cleaningSubject.value,
      ...{ quiteDate: form.quiteDate, beginDate: formatDate(beginTime), endDate: formatDate(endTime) },
    })
  }
  watch([() => form.isNeedCleanFee, () => form.cleanFee, cleaningSubject], applyCleaning)
  async function findCleaningSubject() {
    cleaningSubject.value = (await okReply(askSubjects({})))?.data
      ?.flatMap(group => group.metaList.map(entry => ({ ...entry, groupId: group.id })))
      .find(({ tag }) => tag === 'HOUSE_CLEANING_FEE')
  }
  if (has('cleaning')) void findCleaningSubject()
  watch(
    () => form.isNeedCleanFee,
    async isNeeded => {
      if (!isNeeded || cleaningSubject.value || own.lines.some(line => line.autoGenFee)) return
      await findCleaningSubject()
      if (cleaningSubject.value) return
      form.isNeedCleanFee = 0
      toast('未找到保洁费科目，请手动添加费用')
    },
  )

  const carryOver = useMeterCarryOver(entry.movesTo)
  const takeLines = (lines: QuitLine[]) => (own.lines = carryOver.applyTo(lines))
  watch(
    () => carryOver.chosen,
    () => takeLines(own.lines),
    { flush: 'sync' },
  )

  const workedOut = (lines: readonly QuitLine[]) => lines.map(line => ({ ...line, systemFul: true }))

  /** `recalculateFlag`: the user gives up what was added by hand. */
  async function workOut(recalculateFlag?: 1) {
    const { feeList: askLines } = variant
    if (!askLines) return
    // A check-out that stands doesn't tell for sure which of its lines those are.
    const keepsAdded = !recalculateFlag && !(entry.isEdit && variant.holder === 'checkIn')
    const { terminateType, quiteDate } = form
    const added = ({ lines }: SettlementSide) =>
      lines.filter(line => keepsAdded && line.systemFul === false).map(line => onQuitDay(line, quiteDate))
    const quitApplyId = application.value?.id ?? entry.roomQuitId
    const query = { id: entry.id, terminateType, quiteDate, recalculateFlag, quitApplyId }
    isStale.value = true
    const ask = async () =>
      (await handover.prepare()) ? okReply(askLines({ ...query, propertyDelivery: handover.toSend() })) : undefined
    await latest.run('lines', withLoading(ask()), reply => {
      if (!reply?.data) return
      isStale.value = false
      linesDay.value = quiteDate
      feeList.value = reply.data
      own.lines = [...workedOut(reply.data.detailList), ...added(own)]
      owner.lines = [...workedOut(reply.data.ownerDetailList), ...added(owner)]
      applyCleaning()
      takeLines(own.lines)
    })
  }

  /** The lines of the quit that stands; the form's row for the cleaning fee says the same. */
  function takeSettled(lines: QuitLine[]) {
    own.lines = fromStanding(lines)
    const cleaning = own.lines.find(line => line.autoGenFee)
    if (has('cleaning')) update(form, { isNeedCleanFee: cleaning ? 1 : 0, cleanFee: cleaning?.amount ?? undefined })
  }

  /** `isAfterDay`: the leaving day has just been changed. */
  async function recalculate(isAfterDay = false) {
    const isAgreed = await confirm({
      icon: 'warning',
      title: isAfterDay ? '实际离房日期已调整，是否重新计算退租费用' : '重新计算退租费用',
      tips: [
        '选择“重新计算”后，当前退租费用将全部重新计算，手工添加或修改的费用不会保留\n',
        { red: '智能水电账单及设备不做处理。' },
      ],
      confirmText: '重新计算',
      cancelText: '不重新计算',
    })
    if (isAgreed) await workOut(1)
  }

  const sideAsLeft = ({ lines, handling, payment, badDebtReason }: SettlementSide) => ({
    lines: isStale.value ? undefined : lines,
    entered: { handling, payment, badDebtReason },
  })

  return {
    ...{ own, owner, feeList, isStale, linesDay, carryOver, workOut, recalculate, takeLines, takeSettled },
    operate: variant.lineRights ? useDecision(variant.lineRights, deptId) : ref(allRights),
    asLeft: () => ({
      ...{ own: sideAsLeft(own), owner: sideAsLeft(owner) },
      balanceKinds: carryOver.kinds.length ? carryOver.chosen : undefined,
    }),
    takeUp({ own: ownAsLeft, owner: ownerAsLeft, balanceKinds }: KeptQuit) {
      if (ownAsLeft.lines) takeLines(ownAsLeft.lines)
      if (ownerAsLeft.lines) owner.lines = ownerAsLeft.lines
      if (balanceKinds) carryOver.chosen = balanceKinds
      update(own, ownAsLeft.entered)
      update(owner, ownerAsLeft.entered)
    },
  }
}

export type QuitLines = ReturnType<typeof useLines>
