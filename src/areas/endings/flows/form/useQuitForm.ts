import { update } from '@/core/copy'
import { formatDay } from '@/core/date'
import { toast } from '@/core/feedback'
import { QuitType } from '../../codes'
import type { QuitEntry } from '../quitValues'
import type { QuitVariant } from '../variants'
import { toRequest } from './request'
import { createState } from './state'
import { useHandover } from './useHandover'
import { useLeavingDay } from './useLeavingDay'
import { useLines } from './useLines'
import { useOpening } from './useOpening'

/** The form of every quit and check-out. */
export function useQuitForm(variant: QuitVariant, entry: QuitEntry) {
  const state = createState(variant, entry)
  const { form, latest } = state
  const leaving = useLeavingDay(state)
  const handover = useHandover(state)
  const lines = useLines(state, handover)
  useOpening(state, { leaving, handover, lines })

  return {
    ...state,
    ...lines,
    window: leaving.window,
    handover: handover.handover,
    lacksHandover: handover.isMissing,
    settled: latest.settled,
    toRequest: () => toRequest(state, lines, handover.toSend({ isSaved: true })),
    async chooseType(type: number) {
      if (type === form.terminateType) return
      if (type === QuitType.normal && leaving.refusesNormal()) return toast('当前日期不可进行正常退租，仅支持违约退租')
      const { quiteDate } = form
      // An occupant's lines are the same for both types, and what was changed in them stays.
      if (variant.holder === 'checkIn') return void (form.terminateType = type)
      leaving.setType(type)
      await lines.workOut()
      if (form.quiteDate !== quiteDate) toast(`${variant.words.day}已改为${formatDay(form.quiteDate)}`)
    },
    async chooseDay(day: string) {
      if (day === form.quiteDate) return
      update(form, { quiteDate: day, predictTime: day })
      if (variant.feeList) await lines.recalculate(true)
    },
    async changeHandover() {
      if ((await handover.change()) && variant.holder !== 'ownerContract') await lines.workOut()
    },
  }
}
