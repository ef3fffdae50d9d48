import { onScopeDispose, watch } from 'vue'
import { payeeFilledFrom, payeeLayouts, payeePatch, readPayee, type QuitPayee } from '@/areas/people/rules/payee'
import { SigningKind } from '@/areas/tenantContracts/codes'
import { useDraft } from '@/components/form/useDraft'
import { useLeaveQuestion } from '@/components/form/useLeaveQuestion'
import { confirm } from '@/components/overlay/dialogs'
import { update } from '@/core/copy'
import { formatDate, formatDay, type DateValue } from '@/core/date'
import { toast } from '@/core/feedback'
import { useScreen } from '@/core/navigation'
import { buildSettings } from '@/core/settings'
import type { StoredQuit } from '../../api'
import { HandledBy, QuitType } from '../../codes'
import { linesAfterRefusal, linesAsLeft } from '../../rules/lineChanges'
import { payeeIn } from '../../rules/checkOut'
import { namesPayee, type QuitView } from '../../rules/views'
import { findApplication, findRefusedSettlement, findLeavingRoom, findSettledLines, type Applied } from '../lookups'
import { valuesOf, type KeptEntry } from '../quitValues'
import type { QuitState } from './state'
import type { useHandover } from './useHandover'
import type { useLeavingDay } from './useLeavingDay'
import type { QuitLines } from './useLines'

interface Parts {
  leaving: ReturnType<typeof useLeavingDay>
  handover: ReturnType<typeof useHandover>
  lines: QuitLines
}

/** What was entered here before, in a move or until the session ended. It is kept again when the form is left. */
function useKept({ variant, entry, form, application }: QuitState, { handover, lines }: Parts) {
  const left: KeptEntry = entry.kept ?? {}
  let isStarted = false
  onScopeDispose(() => {
    if (isStarted) {
      left.quit = { form, application: application.value, ...lines.asLeft(), handover: handover.asLeft() }
    }
  })
  const { id, type, isEdit, resubmit, isSublet, roomQuitId, nextBegin } = entry
  const leftInMove = left.quit
  // The forms of one contract's end differ in what they settle.
  useDraft(`quit/${[variant.title, id, type, isEdit, resubmit, isSublet, roomQuitId, nextBegin].join('/')}`, left)
  const isRestored = left.quit !== leftInMove
  useLeaveQuestion(() => isRestored)
  return { left, markStarted: () => (isStarted = true) }
}

const agreesToTake = ({ quitTime }: Applied) =>
  confirm({
    title: '租客已提交退租申请',
    tips: `申请的离房日期为${formatDay(quitTime)}，是否带入申请中的日期和退款账号？`,
    confirmText: '带入',
    cancelText: '不带入',
  })

/** Fills the form once its record is there: the company's settings first, then whatever is known of this quit. */
export function useOpening(state: QuitState, parts: Parts): void {
  const { variant, entry, form, record, config, reasons, application, latest, has } = state
  const { holder } = variant
  const { leaving, handover, lines } = parts
  const { redirect } = useScreen()
  const { left, markStarted } = useKept(state, parts)

  /** The whole of it: one person's account never stays under another's name. */
  function takePayee(payee: QuitPayee) {
    const { paymentIdType, paymentType } = config.fieldsObj
    update(form, payeeIn(payee), {
      paymentIdType: Number(payee.paymentIdType || paymentIdType?.default || 1),
      paymentType: Number(payee.paymentType || paymentType?.default || 1),
      bankAccountType: Number(payee.bankAccountType || 1),
    })
  }

  function takeSettings({ payee, ownPayee, signType, breakTemplateId, remark }: QuitView) {
    const { templateId, noticeOfLeaseTerminationConfig: notice } = config.fieldsObj
    takePayee((!entry.initFul && !entry.isSublet && ownPayee) || payee)
    update(form, remark, {
      isSendConfirm: (templateId ? templateId.checked : breakTemplateId) ? 1 : 0,
      templateId: breakTemplateId || templateId?.default || undefined,
    })
    if (has('entrusting')) update(form, { handleMethodFlag: HandledBy.tenant, depositReceiptFlag: 1 })
    if (notice?.checked && signType === SigningKind.fresh) form.notifiers = notice.empIds ?? []
  }

  function takeWishedDay(quitTime: DateValue) {
    const day = leaving.notBeforeBegin(formatDate(quitTime))
    const byDay = day === leaving.lastDay() ? QuitType.normal : QuitType.breach
    const terminateType = holder === 'checkIn' ? form.terminateType : byDay
    update(form, { terminateType, quiteDate: day, predictTime: day })
  }

  function takeApplication(applied: Applied) {
    application.value = applied
    takeWishedDay(applied.quitTime)
    const layout = payeeLayouts.quit
    update(form, payeePatch(payeeFilledFrom(readPayee(form, layout), readPayee(applied, layout)), layout))
  }

  function takeStored(stored: StoredQuit) {
    update(form, valuesOf(stored))
    // Also of a quit that is settled later: the account that was given at leaving is newer than the signer's.
    if (namesPayee(stored)) takePayee(stored)
    // A quit that is settled later was confirmed without the settlement, so the settings say anew what is asked for.
    if (variant.isStored && !entry.resubmit) return
    // Not every record tells what was asked for; that of a tenant's quit does.
    const usual = entry.isEdit && holder !== 'ownerContract' ? { isSendConfirm: 0, templateId: undefined } : form
    update(form, {
      isSendConfirm: stored.isSendConfirm ?? usual.isSendConfirm,
      templateId: stored.templateId ?? usual.templateId,
    })
  }

  function takeStart(known: Partial<StoredQuit>) {
    const quiteDate = known.quiteDate ? leaving.notBeforeBegin(known.quiteDate) : form.quiteDate
    const { terminateType, quiteComment, files } = form
    takeStored({ id: entry.id, terminateType, quiteComment, files, ...known, quiteDate })
  }

  async function fill(view: QuitView, stored: StoredQuit | undefined) {
    const asksApplication = has('application') && !left.quit && (entry.roomQuitId || !stored)
    const [applied] = await Promise.all([
      asksApplication ? findApplication(view, entry.roomQuitId) : undefined,
      config.loaded(),
      lines.carryOver.load(view),
    ])
    takeSettings(view)
    const { terminateType } = form
    leaving.setType(terminateType === QuitType.normal && leaving.refusesNormal() ? QuitType.breach : terminateType)
    if (applied && (entry.roomQuitId || (await agreesToTake(applied)))) takeApplication(applied)
    // The day came along from the application, which couldn't be loaded.
    else if (entry.quitTime && has('application')) takeWishedDay(entry.quitTime)
    if (stored) takeStored(stored)
    else if (buildSettings.isAffordableHousing && view.stored && !entry.isSublet)
      leaving.setType(view.stored.terminateType)
    const start = entry.start ?? (entry.startsAsStored ? view.stored : undefined)
    if (start) takeStart(start)
    if (left.quit) {
      update(form, left.quit.form)
      application.value = left.quit.application
    }
  }

  function fillHandover(stored: StoredQuit | undefined) {
    // A quit that was refused has saved no handover, so its readings come from the request.
    const asked = entry.resubmit ? stored?.handover : undefined
    handover.takeUp(left.quit?.handover ?? entry.start?.handover ?? asked)
  }

  async function fillLines(view: QuitView, stored: StoredQuit | undefined) {
    await lines.workOut()
    const worked = lines.feeList.value?.detailList ?? []
    const started = entry.start && linesAsLeft(entry.start, worked)
    if (started) lines.takeLines(started.map(line => ({ ...line, isOccur: 0 })))
    // What was changed by hand in the quit that stands isn't lost by opening it.
    const isOfContract = holder === 'tenantContract' && !view.isRoom
    if (entry.isEdit) {
      const { billDetails = [], ownerBillDetails = [] } = stored ?? {}
      const settled = billDetails.length || !isOfContract ? billDetails : await findSettledLines(view)
      // A gateway that tells of none may just not know them here.
      if (settled.length) lines.takeSettled(settled)
      if (ownerBillDetails.length) lines.owner.lines = ownerBillDetails
    } else if (entry.resubmit && lines.feeList.value && !started) {
      const refused = await findRefusedSettlement(view, holder)
      const again = linesAfterRefusal(refused, worked)
      // Where the gateway doesn't tell what was settled, the form still knows the cleaning fee.
      if (refused.billDetails?.length) lines.takeSettled(again.lines)
      const { handlings } = lines.own
      lines.own.handling = handlings.find(({ id }) => id === refused.renterPayMethodType)?.id ?? lines.own.handling
      if (!again.isWhole && !left.quit) toast('费用已重新计算，请核对上次添加或修改的费用')
    }
    if (left.quit) lines.takeUp(left.quit)
  }

  async function start(view: QuitView) {
    const { resubmit } = entry
    const refusedRoomId = resubmit && (await findLeavingRoom(view))?.id
    if (refusedRoomId)
      return void redirect('pages/contractSubcontract/tenant/roomCancelRent', {
        id: refusedRoomId,
        resubmit,
        contratBreakId: refusedRoomId,
      })
    const stored = state.isOfStored ? view.stored : undefined
    await fill(view, stored)
    fillHandover(stored)
    await fillLines(view, stored)
    markStarted()
  }
  watch(
    () => record.data,
    view => view && latest.run('start', start(view), () => {}),
    { once: true },
  )

  watch([() => reasons.entries, () => form.quiteReason], () => {
    const named = (wanted?: string) => reasons.entries.find(({ name }) => name === wanted)?.id
    // Why an owner's contract is broken is asked for.
    if (holder !== 'ownerContract' || entry.type)
      form.quiteReason ||= (!entry.type && named(variant.usualReason)) || named('其他')
  })
}
