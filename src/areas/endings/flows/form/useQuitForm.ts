/*
 * Joins state, fields, handover and lines into the one object a quit form works with, and adds the
 * acts that touch several of them. When the record first comes, start either redirects to the page
 * for a refused room or waits for the settings, asks about the tenant's application and works out
 * the lines. Later changes of type, day or handover go through the methods returned here, since
 * those also see to the lines.
 */
import { computed, watch } from 'vue'
import { listEContractTemplates } from '@/areas/signing/api'
import { askUntilCome } from '@/components/form/askUntilCome'
import type { WorkedOut } from '@/components/form/settlesNewest'
import { confirm } from '@/components/overlay/dialogs'
import { formatDay } from '@/core/date'
import { toast } from '@/core/feedback'
import { useScreen } from '@/core/navigation'
import type { QuitRequest } from '../../api'
import { QuitType } from '../../codes'
import type { Applied } from '../lookups'
import type { QuitEntry } from '../quitValues'
import type { SettlementSide } from '../useSettlement'
import type { QuitVariant } from '../variant'
import { toRequest } from './request'
import { createState } from './state'
import { useHandover } from './useHandover'
import { agreesToRecalculate, useLines } from './useLines'
import { useQuitFields } from './useQuitFields'

const agreesToTake = ({ quitTime }: Applied) =>
  confirm({
    title: '租客已提交退租申请',
    tips: `申请的离房日期为${formatDay(quitTime)}，是否带入申请中的日期和退款账号？`,
    confirmText: '带入',
    cancelText: '不带入',
  })

/** A quit that a later step of a move saves; its form stays open until then. */
export interface LeavingQuit extends WorkedOut, Record<'own' | 'owner', Pick<SettlementSide, 'open' | 'decide'>> {
  toRequest(): QuitRequest
}

/** The form of every quit and check-out. */
export function useQuitForm(variant: QuitVariant, entry: QuitEntry) {
  const state = createState(variant, entry)
  const { chosen, record, config, latest, has } = state
  const fields = useQuitFields(state)
  const { form } = fields
  const handover = useHandover(state, fields)
  const lines = useLines(state, fields, handover)
  const { redirect } = useScreen()

  /** Asks for whatever the form follows from, and for the lines last: they follow from all of it. */
  async function start() {
    const room = state.refusedRoom.value
    if (room)
      return void redirect('pages/contractSubcontract/tenant/roomCancelRent', {
        ...{ id: room.id, contractId: entry.id, houseId: room.houseId, resubmit: '1', contratBreakId: room.id },
      })
    await config.loaded()
    const applied = state.application.value
    // An answer that is already there, even false, keeps the dialog from opening again, as ??=
    // then skips its right side. Nothing is asked when the form was opened for this application or
    // a quit entered before is known.
    if (applied && !entry.roomQuitId && !fields.stored.value) chosen.takesApplication ??= await agreesToTake(applied)
    await lines.workOut()
  }
  watch(
    () => record.data,
    view => view && latest.run('start', start(), () => {}),
    // At once: a save waits for what is under way.
    { once: true, flush: 'sync' },
  )

  const templateQuery = () => {
    const { deptId } = record.data ?? {}
    // Undefined while no confirmation is wanted or the record hasn't come, and then no templates
    // are requested. Its JSON is what is watched below, since each call builds a new object.
    return form.isSendConfirm && deptId && variant.templates ? { deptId, ...variant.templates } : undefined
  }
  // Without them the leaver would be asked to confirm, but not to sign the agreement.
  askUntilCome(
    options => {
      const query = templateQuery()
      return query && listEContractTemplates(query, options)
    },
    reply => (state.templates.value = reply?.data ?? state.templates.value),
    { on: [() => JSON.stringify(templateQuery())] },
  )

  // The order matters: later spreads replace equal names, so application is the narrowed one from
  // fields, and settled is that of latest, not the settlement in state.
  return {
    ...state,
    ...fields,
    ...lines,
    handover: handover.handover,
    hasHandover: computed(handover.isWanted),
    hasForgottenHandover: handover.isForgotten,
    lacksHandover: handover.isMissing,
    settled: latest.settled,
    toRequest: () => toRequest(state, fields, lines, handover.toSend({ isSaved: true })),
    async chooseType(type: QuitType) {
      if (type === form.terminateType) return
      if (type === QuitType.normal && fields.refusesNormal()) return toast('当前日期不可进行正常退租，仅支持违约退租')
      // Kept to tell afterwards whether the new type moved the day.
      const { quiteDate } = form
      form.terminateType = type
      // An occupant's lines are the same for both types.
      if (!has('dayOfType')) return
      chosen.linesDay = undefined
      await lines.workOut()
      if (form.quiteDate !== quiteDate) toast(`${variant.words.day}已改为${formatDay(form.quiteDate)}`)
    },
    async chooseDay(day: string) {
      const linesDay = chosen.linesDay ?? form.quiteDate
      form.quiteDate = day
      // Lines worked out for the 10th stay marked with the 10th when the day becomes the 15th and
      // then the 12th; going back to the 10th clears the mark and asks nothing. Declining to
      // recalculate leaves the mark in place.
      chosen.linesDay = variant.feeList && day !== linesDay ? linesDay : undefined
      if (chosen.linesDay && (await agreesToRecalculate(variant.words.day))) await lines.workOutAnew()
    },
    async recalculate() {
      if (await agreesToRecalculate()) await lines.workOutAnew()
    },
    async changeHandover() {
      if (await handover.change()) await lines.workOut()
    },
    async needCleaning(isNeeded: number) {
      form.isNeedCleanFee = isNeeded
      await lines.haveSubjectsCome()
      // The subjects had to come first: only then does a lacking cleaning subject mean that the
      // choice must go back to 0.
      if (!isNeeded || lines.cleaningSubject.value) return
      form.isNeedCleanFee = 0
      toast('未找到保洁费科目，请手动添加费用')
    },
  }
}
