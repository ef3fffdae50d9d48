/*
 * Works out what a quit form proposes before anyone has touched it, and lays people's own choices
 * over that. The proposals are functions of the record, the settings, the application and the quit
 * entered before, so they follow whatever has loaded so far. The leaving day supplies type and
 * dates, the payee has a form of its own fed by the known payees, and useChoices joins the other
 * proposals with chosen into the form that is returned.
 */
import { computed } from 'vue'
import { usePayee } from '@/areas/people/flows/usePayee'
import { payeeFilledFrom, payeeLayouts, payeePatch, readPayee, type QuitPayee } from '@/areas/people/rules/payee'
import { SigningKind } from '@/areas/tenantContracts/codes'
import { proposeFrom, useChoices, type Choices } from '@/components/form/useChoices'
import { normalizeCertificateNo } from '@/core/certificate'
import { formatDate } from '@/core/date'
import { onOffer } from '@/core/fieldConfig'
import type { QuitHandling } from '../../api'
import { HandledBy } from '../../codes'
import { payeeIn } from '../../rules/checkOut'
import { namesPayee } from '../../rules/views'
import type { QuitActs, QuitProposals } from '../quitValues'
import type { QuitState } from './state'
import { useLeavingDay } from './useLeavingDay'

const layout = payeeLayouts.quit
export const payeeFields = Object.values(layout.keys) as (keyof QuitPayee)[]
export const handledFields = ['handleMethodFlag', 'entrustUserName', 'entrustPhone', 'depositReceiptFlag'] as const

/** The fields of the form, with what is proposed for each: by the record, the company's settings and the other fields. */
export function useQuitFields(state: QuitState) {
  const { variant, entry, record, chosen, config, reasons, templates, settled, has } = state
  const { again } = entry
  const settings = () => config.fieldsObj
  /** The quit that was entered before. */
  const stored = computed(() => (again || variant.hasLeft ? (entry.start ?? record.data?.stored) : undefined))
  /** A refused quit doesn't say whether it carried one out, but its day does. */
  const answersAgain = () =>
    again === 'refused' && formatDate(state.application.value?.quitTime) === stored.value?.quiteDate
  // Narrower than state.application: it stays undefined unless the form was opened for the
  // application, somebody agreed to take it, or the refused quit has its day. The payee proposal
  // reads this one, so declining leaves the account alone.
  const application = computed(() =>
    entry.roomQuitId || chosen.takesApplication || answersAgain() ? state.application.value : undefined,
  )

  // Type and day go in as getters because form is only declared further down; calling one before
  // useChoices has returned would throw.
  const days = useLeavingDay(state, { stored, application, type: () => form.terminateType, day: () => form.quiteDate })

  function proposedReason(): string | undefined {
    const usual = entry.type ? '其他' : variant.usualReason
    return stored.value?.quiteReason || reasons.entries.find(({ name }) => name === usual)?.id
  }

  function inOrder(found: QuitPayee): QuitPayee {
    const { paymentIdType, paymentType } = settings()
    // The kind comes first because the certificate number is normalized by it. An empty or 0 kind
    // falls to the configured default and then to 1, and a text '2' becomes 2.
    const kind = Number(found.paymentIdType || paymentIdType?.default || 1)
    return {
      ...found,
      paymentIdType: kind,
      paymentIdNo: found.paymentIdNo && normalizeCertificateNo(found.paymentIdNo, kind),
      paymentType: Number(found.paymentType || paymentType?.default || 1),
      bankAccountType: Number(found.bankAccountType || 1),
    }
  }
  /** Who is to be paid, and whom the contract names besides: each of them may be typed back over another. */
  const knownPayees = computed((): QuitPayee[] => {
    const { ownPayee, payee: usual } = record.data ?? {}
    // For a new quit, marked by initFul, ownPayee is passed over for the usual payee.
    const ofRecord = (!entry.initFul && ownPayee) || usual || {}
    const ofApplication =
      application.value && payeeFilledFrom(readPayee(ofRecord, layout), readPayee(application.value, layout))
    // Also of a quit that is settled later: the account that was given at leaving is newer than the signer's.
    const found = payeeIn(
      stored.value && namesPayee(stored.value)
        ? stored.value
        : { ...ofRecord, ...(ofApplication && payeePatch(ofApplication, layout)) },
    )
    return [found, ofRecord, usual ?? {}].map(inOrder)
  })
  const payee = computed(() => usePayee(chosen.payee, layout, () => knownPayees.value).form)

  /** How its confirmation was asked for. A quit that is settled later was confirmed without the settlement. */
  const confirmed = () => (again && stored.value) || {}
  const isTold = again === 'standing' && variant.tellsConfirmation
  function proposedConfirmation(): number {
    const { templateId: setting } = settings()
    // A setting decides even when it is unchecked: checked 0 with a breakTemplateId on the record
    // gives 0. The record's template counts only where there is no setting.
    const usual = isTold ? 0 : setting ? setting.checked : record.data?.breakTemplateId
    return confirmed().isSendConfirm ?? (usual ? 1 : 0)
  }
  function proposedTemplate(): string | undefined {
    const { templateId } = confirmed()
    // A standing quit that tells its confirmation but names no template keeps none, rather than
    // being given the usual one.
    if (templateId !== undefined || isTold) return templateId
    const offered = templates.value ?? []
    const usual = record.data?.breakTemplateId || onOffer(settings().templateId, offered)?.default
    return usual || (has('invitation') ? undefined : offered[0]?.id)
  }

  const cleaning = () => settled.value?.own.cleaning

  function proposedNotifiers() {
    const { noticeOfLeaseTerminationConfig: notice } = settings()
    return (notice?.checked && record.data?.signType === SigningKind.fresh && notice.empIds) || []
  }

  const handledBy = computed((): QuitHandling => {
    if (!has('entrusting')) return {}
    const remark = record.data?.remark
    // The remark is taken whole or not at all: without a handleMethodFlag its other fields are
    // dropped too.
    return remark?.handleMethodFlag ? remark : { handleMethodFlag: HandledBy.tenant, depositReceiptFlag: 1 }
  })

  const choices: Choices<QuitActs, QuitProposals> = useChoices(
    chosen,
    {
      terminateType: days.proposedType,
      quiteDate: days.proposedDay,
      predictTime: days.proposedPayDay,
      quiteReason: proposedReason,
      // Only null or undefined falls through here, so a comment that was saved empty stays empty
      // instead of bringing back the remark's.
      quiteComment: () => stored.value?.quiteComment ?? record.data?.remark?.quiteComment ?? '',
      files: () => stored.value?.files ?? record.data?.remark?.files ?? [],
      notifiers: proposedNotifiers,
      isSendConfirm: proposedConfirmation,
      templateId: proposedTemplate,
      // A cleaning entry without an amount still gives 1 here, while cleanFee below stays
      // undefined.
      isNeedCleanFee: () => Number(!!cleaning()),
      cleanFee: () => cleaning()?.amount ?? undefined,
      balanceKinds: () => state.carryOver.usual,
      ...proposeFrom(handledFields, () => handledBy.value),
    },
    {
      byLetters: ['cleanFee'],
      isFixed: field =>
        (field === 'quiteDate' && days.isDayFixed()) ||
        // The new house's department may leave no choice of what moves along.
        (field === 'balanceKinds' && !state.carryOver.isEditable),
    },
  )
  const { form, isChosen } = choices

  const { window, refusesNormal, isDayFixed } = days
  return { form, payee, knownPayees, isChosen, stored, application, window, refusesNormal, isDayFixed }
}

export type QuitFieldsState = ReturnType<typeof useQuitFields>
