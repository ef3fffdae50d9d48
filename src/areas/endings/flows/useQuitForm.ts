/*
 * Holds the state of a quit form, fills it once the record has arrived, and turns it into the
 * request. `start` lays its sources over one another from the weakest to the strongest: settings,
 * application or stored quit, values handed over by the entry, and last what was entered here
 * before. The fees are asked for after that, because the question carries the type, day and
 * handover that result. Later changes of these go through `workOut` again, and when the scope ends
 * the form is put into `left` for the next visit.
 */
import { computed, onScopeDispose, reactive, ref, shallowRef, watch } from 'vue'
import { askSubjects } from '@/areas/fees/flows/subjectSource'
import { allRights } from '@/areas/fees/rules/lineRights'
import { toPayInfo } from '@/areas/fees/rules/payment'
import type { PropertyDelivery } from '@/areas/handover/api'
import { HandoverScene } from '@/areas/handover/codes'
import { editHandover, loadHandover } from '@/areas/handover/flows/editing'
import { idsOf, toDeliveryForm } from '@/areas/handover/rules/record'
import { AccountKind } from '@/areas/people/codes'
import { SigningKind } from '@/areas/tenantContracts/codes'
import { useDecision } from '@/components/configured/useDecision'
import { useFieldConfig } from '@/components/configured/useFieldConfig'
import { useDictionary } from '@/components/form/useDictionary'
import { useDraft } from '@/components/form/useDraft'
import { useLatest } from '@/components/form/useLatest'
import { useLeaveQuestion } from '@/components/form/useLeaveQuestion'
import { useRecord } from '@/components/frame/useRecord'
import { confirm } from '@/components/overlay/dialogs'
import { formatDate, formatDay, getNowDay } from '@/core/date'
import type { IdName } from '@/core/endpoint'
import { toast, withLoading } from '@/core/feedback'
import { isRequired } from '@/core/fieldConfig'
import { toYuan } from '@/core/money'
import { okReply } from '@/core/request'
import type { FeeList, QuitRequest, StoredQuit } from '../api'
import { AllowedWay, APPLICATION_MARK, HandledBy, Handling, QuitType } from '../codes'
import { isInWindow, quitDateWindow } from '../rules/days'
import { allowedWays } from '../rules/decisions'
import { linesAsLeft } from '../rules/lineChanges'
import { withCleaning } from '../rules/settlement'
import { filledPayee, type QuitView } from '../rules/views'
import { findApplication, findRefusedRoom, findSettledLines, type Applied } from './lookups'
import { useSettlement, type SettlementSide } from './useSettlement'
import type { QuitVariant } from './variants'
import { useMeterCarryOver } from './useMeterCarryOver'
import { buildSettings } from '@/core/settings'
import { addDays } from '@/areas/billPlan/rules/dates'
import { update } from '@/core/copy'
import { useScreen } from '@/core/navigation'
import { emptyQuit, valuesOf, type KeptEntry, type KeptQuit, type QuitEntry, type QuitFields } from './quitValues'

/**
 * A check-in has no module of its own, and the empty name also keeps its department out of the
 * field configuration.
 */
const modules = { tenantContract: 'contract.cancelByMaintainer', ownerContract: 'contract.ownerQuit', checkIn: '' }

export function useQuitForm(variant: QuitVariant, entry: QuitEntry) {
  const { holder } = variant
  const { id } = entry
  const { redirect } = useScreen()
  // Being listed in the variant is enough for each part but `entrusting`, which the build settings
  // must allow as well.
  const has = (part: QuitVariant['has'][number]) =>
    variant.has.includes(part) && (part !== 'entrusting' || buildSettings.breakRentMoreFlag)
  const form = reactive(emptyQuit(entry))
  const record = useRecord(() => variant.view({ id }))
  const deptId = () => record.data?.deptId
  const config = useFieldConfig(modules[holder], () => (modules[holder] ? deptId() : undefined), {} as QuitFields)
  const reasons = useDictionary(holder === 'checkIn' ? 'checkOutReason' : 'quitReason')
  const allowed = holder === 'checkIn' ? ref(Object.values(AllowedWay)) : useDecision(allowedWays, deptId)
  const operate = variant.lineRights ? useDecision(variant.lineRights, deptId) : ref(allRights)
  // Two separate keys, so that asking for the lines from within `start` doesn't count as a newer
  // start.
  const latest = useLatest<'lines' | 'start'>()
  const feeList = shallowRef<FeeList>()
  /** The last question for the lines failed, so those on the screen may belong to another day. */
  const isStale = ref(false)
  // The day the present lines were worked out for. It differs from the day in the form after
  // somebody changes the day and declines to recalculate.
  const linesDay = ref<string>()
  const rights = () => ({ allowed: allowed.value, markBadDebtFlag: feeList.value?.markBadDebtFlag })
  const [own, owner] = [useSettlement(rights), useSettlement(rights)]
  // May be loaded, restored or edited, so its presence alone doesn't show that the user has dealt
  // with it.
  const handover = shallowRef<PropertyDelivery>()
  /** The user has gone through it and saved it. */
  let isHandedOver = false
  const application = shallowRef<Applied>()
  const cleaningSubject = shallowRef<IdName>()

  // Configured limits on the day are passed over for a stored variant, and the day applied for
  // counts just where the variant has `application`.
  const window = computed(() =>
    quitDateWindow((!variant.isStored && config.fieldsObj.quiteDate) || {}, {
      today: getNowDay(),
      begin: formatDate(record.data?.beginTime),
      applied: has('application') ? formatDate(application.value?.quitTime) : undefined,
    }),
  )
  // This and the helpers below read `record.data` without a check, so they may run only after the
  // record has arrived.
  const endsOnLastDay = () => holder === 'ownerContract' || Boolean(record.data!.breakDateAllowEqual)
  const lastDay = () => formatDate(record.data!.endTime)
  // The predicted end wins over the contract's end if the build uses it and the record has one.
  const normalDay = () => formatDate((buildSettings.isHavePredictEndTime && record.data!.predictEndTime) || lastDay())
  // A stored variant goes by `canLaterDay` instead of the window. With today 2024-03-10 and 5
  // days, the limit is 2024-03-15: a last day of 2024-03-20 is refused, one of 2024-03-15 is not.
  // A `canLaterDay` of 0 or none sets no limit.
  function refusesNormal() {
    if (!endsOnLastDay()) return false
    if (!variant.isStored) return !isInWindow(lastDay(), window.value)
    const { canLaterDay } = record.data!
    return Boolean(canLaterDay) && addDays(getNowDay(), canLaterDay!) < lastDay()
  }
  // Sorting as text puts the later day second, which needs days written year first: 2024-03-01
  // with a begin of 2024-03-05 gives 2024-03-05.
  const notBeforeBegin = (day: string) => [day, formatDate(record.data!.beginTime)].sort()[1]!

  // Sets the type together with the day that belongs to it, but asks for no fees; the caller has
  // to run `workOut` afterwards. A normal quit that can't end on the last day gets today, like a
  // breach, moved up to the begin if that is later.
  function setType(type: number) {
    const day =
      type === QuitType.normal && (endsOnLastDay() || variant.isStored) ? normalDay() : notBeforeBegin(getNowDay())
    update(form, { terminateType: type, quiteDate: day, predictTime: day })
  }

  function applyCleaning() {
    const { beginTime: beginDate = 0, endTime: endDate } = record.data ?? {}
    // A fee that isn't wanted is passed on as 0, whatever amount is still in the form.
    const amount = form.isNeedCleanFee ? form.cleanFee : 0
    own.lines = withCleaning(own.lines, {
      amount,
      subject: cleaningSubject.value,
      quiteDate: form.quiteDate,
      beginDate,
      endDate,
    })
  }
  // The subject is watched too, because it comes from a request of its own and may arrive after
  // the lines.
  watch([() => form.isNeedCleanFee, () => form.cleanFee, cleaningSubject], applyCleaning)

  const carryOver = useMeterCarryOver(entry.movesTo)
  const applyCarryOver = () => (own.lines = carryOver.applyTo(own.lines))
  watch(() => carryOver.chosen, applyCarryOver, { flush: 'sync' })

  // A quit that is edited, resubmitted or stored, and that of an owner contract, asks for the
  // move-out record. Others start from the move-in record with the leaving day, so this must run
  // after the day is set.
  const askHandover = () =>
    loadHandover(holder, {
      ...{ bizId: record.data!.id, houseId: record.data!.houseId },
      ...(holder === 'ownerContract' || entry.isEdit || entry.resubmit || variant.isStored
        ? { scene: HandoverScene.moveOut, isRealTimeDate: 0 }
        : { scene: HandoverScene.moveIn, isRealTimeDate: 1, quiteDate: form.quiteDate }),
    })
  // Undefined until a handover is there, and then both the fee question and the request go without
  // one.
  const deliveryForm = () =>
    handover.value && toDeliveryForm(handover.value, { keepsBrands: holder === 'ownerContract' })

  async function workOut(recalculateFlag?: 1) {
    if (!variant.feeList) return
    // Read before the request, so that `linesDay` names the day that was asked about even if the
    // form has changed by the time the answer comes.
    const { terminateType, quiteDate } = form
    const query = { id, terminateType, quiteDate, recalculateFlag, quitApplyId: application.value?.id }
    // Set before asking and cleared on success, so the lines also count as stale while the answer
    // is on its way.
    isStale.value = true
    const asked = okReply(variant.feeList({ ...query, propertyDelivery: deliveryForm() }))
    await latest.run('lines', withLoading(asked), reply => {
      // An empty reply leaves the former `feeList` and `linesDay` in place and `isStale` true.
      if (!reply?.data) return
      isStale.value = false
      linesDay.value = quiteDate
      feeList.value = reply.data
      own.lines = (reply.data.detailList ?? []).map(line => ({ ...line, systemFul: true }))
      owner.lines = (reply.data.ownerDetailList ?? []).map(line => ({ ...line, systemFul: true }))
      applyCleaning()
      applyCarryOver()
    })
  }

  // With a last day of 2024-06-30, an application for that day makes a normal quit and one for
  // 2024-06-20 a breach. A check-in keeps the type it has.
  function takeApplication(applied: Applied) {
    const day = notBeforeBegin(formatDate(applied.quitTime))
    const byDay = day === lastDay() ? QuitType.normal : QuitType.breach
    const terminateType = holder === 'checkIn' ? form.terminateType : byDay
    // Set before the return below, since `workOut` and `toRequest` send its id even when its day
    // and payee aren't taken over.
    application.value = applied
    // Without its data it is still carried out by this quit.
    if (!has('application')) return
    update(form, filledPayee(applied), { terminateType, quiteDate: day, predictTime: day })
  }

  const takeStored = (stored: StoredQuit) => update(form, valuesOf(stored))

  // The type and files are defaults that `known` may replace. The day comes last, so a known day
  // before the begin can't get past the correction.
  function takeStart(known: Partial<StoredQuit>) {
    const quiteDate = known.quiteDate ? notBeforeBegin(known.quiteDate) : form.quiteDate
    takeStored({ id, terminateType: form.terminateType, files: [], ...known, quiteDate })
  }

  /** What was entered here before, in a move or until the session ended. */
  const left: KeptEntry = entry.kept ?? {}
  // Stale lines are left out, so coming back doesn't show fees of another day; the handling and
  // payment are kept in any case.
  const sideAsLeft = ({ lines, handling, payment, badDebtReason }: SettlementSide) => ({
    lines: isStale.value ? undefined : lines,
    entered: { handling, payment, badDebtReason },
  })
  // Until `start` has run to its end the form is half filled, and keeping it then would overwrite
  // what an earlier visit left.
  let isStarted = false
  onScopeDispose(() => {
    if (!isStarted) return
    left.quit = {
      form,
      own: sideAsLeft(own),
      owner: sideAsLeft(owner),
      handover: isHandedOver ? handover.value : undefined,
      balanceKinds: carryOver.kinds.length ? carryOver.chosen : undefined,
    }
  })
  const { type = '', isEdit = '', resubmit = '', isSublet = '' } = entry
  // Has to be read before `useDraft`, which may put a draft into `left`; the comparison after it
  // tells a restored draft from values that came with the entry.
  const leftInMove = left.quit
  // The key holds what sets one quit apart from another on the same contract: a plain one of
  // contract c gives `quit/tenantContract/c////`, a sublet one ends in `true`.
  useDraft(`quit/${[holder, id, type, isEdit, resubmit, isSublet].join('/')}`, left)
  const isRestored = left.quit !== leftInMove
  useLeaveQuestion(() => isRestored)

  function takeSettings({ payee, signType }: QuitView) {
    const { paymentIdType, paymentType, templateId, noticeOfLeaseTerminationConfig: notice } = config.fieldsObj
    // A default that is missing, empty or 0 becomes 1.
    const usual = { paymentIdType: Number(paymentIdType?.default || 1), paymentType: Number(paymentType?.default || 1) }
    update(form, usual, payee, { isSendConfirm: templateId?.checked ? 1 : 0, templateId: templateId?.default })
    if (has('entrusting')) update(form, { handleMethodFlag: HandledBy.tenant, depositReceiptFlag: 1 })
    // The configured people are notified just for a contract whose `signType` is `fresh`;
    // otherwise `notifiers` stays as it was.
    if (notice?.checked && signType === SigningKind.fresh) form.notifiers = notice.empIds ?? []
  }

  // Runs after `workOut`, whose answer would otherwise replace what was kept. A side left with
  // stale lines has none here and goes on with the newly worked out ones.
  function takeSides({ own: ownAsLeft, owner: ownerAsLeft, balanceKinds }: KeptQuit) {
    if (ownAsLeft.lines) own.lines = carryOver.applyTo(ownAsLeft.lines)
    if (ownerAsLeft.lines) owner.lines = ownerAsLeft.lines
    if (balanceKinds) carryOver.chosen = balanceKinds
    update(own, ownAsLeft.entered)
    update(owner, ownerAsLeft.entered)
  }

  const agreesToTake = ({ quitTime }: Applied) =>
    confirm({
      title: '租客已提交退租申请',
      tips: `申请的离房日期为${formatDay(quitTime)}，是否带入申请中的日期和退款账号？`,
      confirmText: '带入',
      cancelText: '不带入',
    })

  async function start(view: QuitView) {
    const { resubmit } = entry
    // A refused room quit is continued on its own page. `start` ends there with `isStarted` still
    // false, so nothing of this form is kept.
    const refusedRoomId = resubmit && (await findRefusedRoom(view))
    if (refusedRoomId)
      return void redirect('pages/contractSubcontract/tenant/roomCancelRent', { id: refusedRoomId, resubmit })
    const stored = entry.isEdit || resubmit || variant.isStored ? view.stored : undefined
    // A kept form rules the question out. Otherwise a `roomQuitId` asks even beside a stored quit,
    // while without one there must be neither a stored quit nor kept values.
    const asksApplication = !left.quit && (entry.roomQuitId || (!stored && !entry.kept && has('application')))
    // The configuration has to be loaded before `takeSettings` reads its defaults and
    // `refusesNormal` its date window; waiting for the three together saves time.
    const [applied] = await Promise.all([
      asksApplication ? findApplication(view, entry.roomQuitId) : undefined,
      config.loaded(),
      carryOver.load(view),
    ])
    takeSettings(view)
    // Runs even if the type stays the same, because it also sets the day. A normal quit that isn't
    // possible now turns into a breach with its own day.
    setType(form.terminateType === QuitType.normal && refusesNormal() ? QuitType.breach : form.terminateType)
    // An application named by the entry is taken without asking.
    if (applied && (entry.roomQuitId || (await agreesToTake(applied)))) takeApplication(applied)
    if (stored) takeStored(stored)
    else if (buildSettings.isAffordableHousing && view.stored && !entry.isSublet) setType(view.stored.terminateType)
    // A quit that was refused has saved no handover, so its readings come from the request.
    const asked = entry.resubmit ? stored?.handover : entry.start?.handover
    if (entry.start) takeStart(entry.start)
    const kept = left.quit
    if (kept) update(form, kept.form)
    // A handover that is loaded below or comes from the stored quit doesn't count as gone through,
    // so `lacksHandover` may still ask for it.
    isHandedOver = Boolean(kept?.handover ?? entry.start?.handover)
    // Needs the final day for `askHandover`, and must be done before `workOut`, which sends the
    // readings along.
    handover.value = kept?.handover ?? asked ?? (has('handover') && view.hasHandover ? await askHandover() : undefined)
    await workOut()
    // Compared with the answer `workOut` has just brought; if that failed, with an empty list.
    const lines = entry.start && linesAsLeft(entry.start, feeList.value?.detailList ?? [])
    if (lines) own.lines = carryOver.applyTo(lines.map(line => ({ ...line, isOccur: 0 })))
    // What was changed by hand in the quit that stands isn't lost by opening it.
    const isOfContract = holder === 'tenantContract' && !view.isRoom
    // The stored details come first, and the lookup is made just for a tenant contract that isn't
    // a room. An empty list still counts as found, while false or undefined leaves the worked out
    // lines.
    const settled = entry.isEdit ? (stored?.billDetails ?? (isOfContract && (await findSettledLines(view)))) : undefined
    if (settled) own.lines = settled
    if (entry.isEdit && stored?.ownerBillDetails) owner.lines = stored.ownerBillDetails
    if (kept) takeSides(kept)
    isStarted = true
  }
  // Runs for the first change of the record alone, so that reloading it later doesn't fill the
  // form anew over what the user has entered.
  watch(
    () => record.data,
    view => view && latest.run('start', start(view), () => {}),
    { once: true },
  )
  watch([() => reasons.entries, () => form.quiteReason], () => {
    const named = (wanted?: string) => reasons.entries.find(({ name }) => name === wanted)?.id
    // Fills an empty reason only, so a chosen one stays, but a cleared one gets the default again.
    // An entry with a `type` skips the variant's usual reason. Until the entries arrive nothing is
    // found and the field stays empty.
    form.quiteReason ||= (!entry.type && named(variant.usualReason)) || named('其他')
  })
  // Not awaited by `start`. When the subject arrives, the watcher above applies the fee; if none
  // has this tag, it stays undefined.
  if (has('cleaning'))
    void okReply(askSubjects({})).then(reply => {
      cleaningSubject.value = reply?.data
        ?.flatMap(group => group.metaList)
        .find(({ tag }) => tag === 'HOUSE_CLEANING_FEE')
    })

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
    // Just this call sends the flag. After a refusal the lines stay, and `linesDay` still names
    // their old day.
    if (isAgreed) await workOut(1)
  }

  function toRequest(): QuitRequest {
    // These are taken out because they travel in another shape, such as ids for files, or only
    // under a condition.
    const { files, notifiers, isNeedCleanFee, cleanFee, templateId, ...fields } = form
    // Payment details go along only if the money is handled offline or a line has `isOccur` set.
    const payInfoOf = ({ handling, lines, payment }: SettlementSide) =>
      handling === Handling.offline || lines.some(line => line.isOccur) ? toPayInfo(payment) : undefined
    const renterPayMethodType = has('handling') ? own.handling : undefined
    // The form's amount is converted here and nowhere earlier; `withCleaning` gets it unconverted.
    const cleaning = has('cleaning') ? { isNeedCleanFee, cleanFee: toYuan(cleanFee) } : {}
    const bill = { ...cleaning, predictTime: form.predictTime, renterPayMethodType }
    // Later parts replace the plain fields, so a bank entered before switching away from the bank
    // card is sent blank. With `editLines` two bills go along: the actual one with the lines of
    // the form, the original one with those of the last answer.
    return {
      ...fields,
      ...(form.paymentType !== AccountKind.bankCard && { bank: '', subBank: '' }),
      ...{
        id,
        resubmit: entry.resubmit ? 1 : undefined,
        contratBreakId: entry.contratBreakId,
        isEdit: entry.isEdit ? 1 : undefined,
      },
      cancelArrVal: reasons.entries.find(one => one.id === form.quiteReason)?.name,
      fileIds: idsOf(files),
      templateId: form.isSendConfirm ? templateId : undefined,
      notifyUserIdList: has('notifiers') ? notifiers.map(one => one.id) : undefined,
      propertyDelivery: deliveryForm(),
      extraScene: application.value && { bizId: application.value.id, mark: APPLICATION_MARK },
      ...(variant.editLines && {
        renterPayMethodType,
        billDetails: own.lines,
        renterPayInfo: payInfoOf(own),
        badDebtReason: own.handling === Handling.badDebt ? own.badDebtReason : undefined,
        otherAllocationList: feeList.value?.otherAllocationList,
        actualQuitBill: { ...bill, quitBillInfoList: own.lines },
        originalQuitBill: { ...bill, quitBillInfoList: feeList.value?.detailList ?? [] },
      }),
      ...(owner.lines.length > 0 && {
        ownerBillDetails: owner.lines,
        ownerPayMethodType: owner.handling,
        ownerPayInfo: payInfoOf(owner),
        ownerPayMethodRemark: owner.badDebtReason,
      }),
    }
  }

  return {
    ...{ form, record, config, reasons, operate, own, owner, handover, window, isStale, has, recalculate, toRequest },
    carryOver,
    linesDay,
    // Holds only if the record has a handover, the configuration demands one and the user hasn't
    // saved it. It needs a loaded record.
    lacksHandover: () => record.data!.hasHandover && isRequired(config.fieldsObj.deliveryConfig) && !isHandedOver,
    settled: latest.settled,
    // Choosing the present type again asks for nothing. A check-in changes just its type, while
    // other holders also get the day that goes with it.
    async chooseType(type: number) {
      if (type === form.terminateType) return
      if (type === QuitType.normal && refusesNormal()) return toast('当前日期不可进行正常退租，仅支持违约退租')
      if (holder === 'checkIn') form.terminateType = type
      else setType(type)
      await workOut()
    },
    // The day changes before the question is put, so declining keeps the new day beside the old
    // lines. The type stays as it is.
    async chooseDay(day: string) {
      if (day === form.quiteDate) return
      update(form, { quiteDate: day, predictTime: day })
      if (variant.feeList) await recalculate(true)
    },
    // Closing the editor without a result changes nothing, and a handover that can't be loaded
    // opens no editor. New readings change the fees, so they are worked out again, except for an
    // owner contract.
    async changeHandover() {
      const present = handover.value ?? (await askHandover())
      const edited = present && (await editHandover('quit', present, { config: config.fieldsObj.deliveryConfig }))
      if (!edited) return
      handover.value = edited
      isHandedOver = true
      if (holder !== 'ownerContract') await workOut()
    },
  }
}
