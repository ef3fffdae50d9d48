import { computed } from 'vue'
import { isSamePerson } from '@/areas/people/rules/identity'
import { payeeFilledFrom, payeeLayouts, payeePatch, readPayee, type QuitPayee } from '@/areas/people/rules/payee'
import { SigningKind } from '@/areas/tenantContracts/codes'
import { proposeFrom, useChoices, type Choices } from '@/components/form/useChoices'
import { normalizeCertificateNo } from '@/core/certificate'
import { formatDate } from '@/core/date'
import { toFen } from '@/core/money'
import type { QuitHandling } from '../../api'
import { HandledBy } from '../../codes'
import { payeeIn } from '../../rules/checkOut'
import { isCleaning } from '../../rules/settlement'
import { namesPayee } from '../../rules/views'
import type { QuitActs, QuitProposals } from '../quitValues'
import type { QuitState } from './state'
import { useLeavingDay } from './useLeavingDay'

const layout = payeeLayouts.quit
export const payeeFields = Object.values(layout.keys) as (keyof QuitPayee)[]
const noAccount = { paymentIdNo: '', paymentNo: '', bank: '', subBank: '' }
const identityOf = ({ paymentName, paymentPhone }: QuitPayee) => ({ name: paymentName, phone: paymentPhone })
export const handledFields = ['handleMethodFlag', 'entrustUserName', 'entrustPhone', 'depositReceiptFlag'] as const

/** The fields of the form, with what is proposed for each: by the record, the company's settings and the other fields. */
export function useQuitFields(state: QuitState) {
  const { variant, entry, record, chosen, config, reasons, templates, settled, has } = state
  const { again } = entry
  const settings = () => config.fieldsObj
  /** The quit that was entered before. */
  const stored = computed(() => {
    if (!again && !variant.hasLeft) return undefined
    return (again && entry.start) ?? record.data?.stored
  })
  /** A refused quit doesn't say whether it carried one out, but its day does. */
  const answersAgain = () =>
    again === 'refused' && formatDate(state.application.value?.quitTime) === stored.value?.quiteDate
  const application = computed(() =>
    entry.roomQuitId || chosen.takesApplication || answersAgain() ? state.application.value : undefined,
  )

  const days = useLeavingDay(state, { stored, application, type: () => form.terminateType, day: () => form.quiteDate })

  function proposedReason(): string | undefined {
    const { usualReason } = variant
    const named = (wanted: string) => reasons.entries.find(({ name }) => name === wanted)?.id
    const usual = entry.type ? '其他' : usualReason
    return stored.value?.quiteReason || (usual && (named(usual) ?? named('其他')))
  }

  /** Who is to be paid. Somebody else who is typed over them gets neither their certificate's number nor their account. */
  const payee = computed((): QuitPayee => {
    const { ownPayee, payee: usual } = record.data ?? {}
    const ofRecord = (!entry.initFul && ownPayee) || usual || {}
    const ofApplication =
      application.value && payeeFilledFrom(readPayee(ofRecord, layout), readPayee(application.value, layout))
    // Also of a quit that is settled later: the account that was given at leaving is newer than the signer's.
    const isNamed = stored.value && namesPayee(stored.value)
    const found = payeeIn(
      isNamed ? stored.value! : { ...ofRecord, ...(ofApplication && payeePatch(ofApplication, layout)) },
    )
    const { paymentIdType, paymentType } = settings()
    const kind = Number(found.paymentIdType || paymentIdType?.default || 1)
    return {
      ...found,
      paymentIdType: kind,
      paymentIdNo: found.paymentIdNo && normalizeCertificateNo(found.paymentIdNo, kind),
      paymentType: Number(found.paymentType || paymentType?.default || 1),
      bankAccountType: Number(found.bankAccountType || 1),
    }
  })

  const confirmation = computed(() => {
    const { templateId: setting } = settings()
    const { breakTemplateId } = record.data ?? {}
    const usual = {
      isSendConfirm: (setting ? setting.checked : breakTemplateId) ? 1 : 0,
      templateId: breakTemplateId || setting?.default || undefined,
    }
    // A quit that is settled later was confirmed without the settlement.
    if (!again) return usual
    const { isSendConfirm, templateId } = stored.value ?? {}
    const silent =
      again === 'standing' && variant.tellsConfirmation ? { isSendConfirm: 0, templateId: undefined } : usual
    return { isSendConfirm: isSendConfirm ?? silent.isSendConfirm, templateId: templateId ?? silent.templateId }
  })

  function proposedTemplate(): string | undefined {
    const { templateId } = confirmation.value
    const offered = templates.value
    if (!offered || again === 'standing') return templateId
    // The company's usual one may have been taken out of the list since.
    const isGone =
      !again && templateId === settings().templateId?.default && !offered.some(({ id }) => id === templateId)
    return (isGone ? undefined : templateId) ?? (has('invitation') ? undefined : offered[0]?.id)
  }

  const cleaning = computed(() => {
    const line = settled.value?.lines.find(isCleaning)
    const { isNeedCleanFee = 0, cleanFee } = stored.value?.actualQuitBill ?? {}
    if (settled.value?.lines.length) return { isNeedCleanFee: line ? 1 : 0, cleanFee: line?.amount ?? undefined }
    return { isNeedCleanFee, cleanFee: toFen(cleanFee) || undefined }
  })

  function proposedNotifiers() {
    const { noticeOfLeaseTerminationConfig: notice } = settings()
    return (notice?.checked && record.data?.signType === SigningKind.fresh && notice.empIds) || []
  }

  const handledBy = computed((): QuitHandling => {
    if (stored.value?.handleMethodFlag) return stored.value
    if (!has('entrusting')) return {}
    const remark = record.data?.remark
    return remark?.handleMethodFlag ? remark : { handleMethodFlag: HandledBy.tenant, depositReceiptFlag: 1 }
  })

  const choices: Choices<QuitActs, QuitProposals> = useChoices(
    chosen,
    {
      terminateType: days.proposedType,
      quiteDate: days.proposedDay,
      predictTime: days.proposedPayDay,
      quiteReason: proposedReason,
      quiteComment: () => stored.value?.quiteComment ?? record.data?.remark?.quiteComment ?? '',
      files: () => stored.value?.files ?? record.data?.remark?.files ?? [],
      notifiers: proposedNotifiers,
      isSendConfirm: () => confirmation.value.isSendConfirm,
      templateId: proposedTemplate,
      isNeedCleanFee: () => cleaning.value.isNeedCleanFee,
      cleanFee: () => cleaning.value.cleanFee,
      balanceKinds: () => state.carryOver.usual,
      ...proposeFrom(payeeFields, () => payee.value),
      ...proposeFrom(Object.keys(noAccount) as (keyof typeof noAccount)[], (): QuitPayee =>
        isSamePerson(identityOf(payee.value), identityOf(form)) ? payee.value : noAccount,
      ),
      ...proposeFrom(handledFields, () => handledBy.value),
    },
    {
      typed: ['cleanFee'],
      // The new house's department may leave no choice of what moves along.
      isFixed: field => field === 'balanceKinds' && !state.carryOver.isEditable,
    },
  )
  const { form, isChosen } = choices

  const { window, refusesNormal, chooseDay } = days
  return { form, isChosen, stored, application, window, refusesNormal, chooseDay }
}

export type QuitFieldsState = ReturnType<typeof useQuitFields>
