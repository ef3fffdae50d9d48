import { AuditScene } from '@/areas/approvals/codes'
import { markWorkflowResubmitted } from '@/areas/approvals/flows/resubmission'
import { submitting } from '@/areas/approvals/flows/submitting'
import type { ConfirmedPlan } from '@/areas/billPlan/api'
import { formerLines } from '@/areas/billPlan/flows/formerLines'
import type { BillPreviewInput } from '@/areas/billPlan/screens'
import { billOwner } from '@/areas/bills/api/bills'
import { describeChoice } from '@/areas/houses/rules/buildingChoice'
import { InvitationType } from '@/areas/signing/codes'
import { draftFillIn, showDocument } from '@/areas/signing/flows/documents'
import { invitationSign } from '@/areas/signing/flows/invitationSign'
import { ContractMedium } from '@/areas/tenantContracts/codes'
import { showsInvitation } from '@/areas/tenantContracts/rules/decisions'
import { askDecision } from '@/components/configured/useDecision'
import { notice } from '@/components/overlay/dialogs'
import { pick } from '@/core/copy'
import { formatPeriod } from '@/core/date'
import { emitEvent } from '@/core/events'
import { toast, withLoading } from '@/core/feedback'
import { open } from '@/core/navigation'
import { okReply } from '@/core/request'
import { hasMark, session } from '@/core/session'
import {
  previewOwnerBills,
  previewUnsavedOwnerContract,
  resetOwnerContract,
  submitOwnerContract,
  type OwnerPayload,
  type OwnerSave,
  type SavedOwnerContract,
} from '../../api/drafting'
import { OwnerMode } from '../../codes'
import { fixedRentFields, plannedFields } from '../../rules/planned'
import { ownerRentText } from '../../rules/record'

function lackOf({ isVerified, isCertified }: SavedOwnerContract): string {
  if (isVerified === 0) return '签署电子合同所需的认证尚未完成，请认证后重新提交'
  return isCertified === 0 ? '签约人未通过实名认证，请核对其姓名、手机号和证件号后重新提交' : ''
}

async function announce(
  saved: SavedOwnerContract | undefined,
  { isReset, contractMedium, templateId }: OwnerPayload,
): Promise<void> {
  emitEvent('refreshOwnerContractList')
  if (isReset) await markWorkflowResubmitted()
  toast(saved?.auditFlag ? '已提交审批，审批通过后生效' : isReset ? '重置合同成功!' : '保存业主合同成功!')
  if (contractMedium !== ContractMedium.electronic || !saved?.signUrl) return
  // It is saved, whatever becomes of this question. The contract itself offers the invitation, too.
  if (await askDecision(showsInvitation(2), session.employee.value?.deptId).catch(() => false))
    // A link to sign with says by itself that the document is out.
    await invitationSign({
      type: InvitationType.ownerContract,
      invitationData: { isSendEcontract: 1, templateId, ...saved },
    })
}

/** The gateway keeps this number with every contract that shares the income. */
const PAYDAY_OF_SHARED = 15

/** The payload as it is saved: without bills there is nothing to say of their days either. */
function toSave(payload: OwnerPayload, confirmed: ConfirmedPlan | undefined): OwnerSave {
  if (payload.contractMode !== OwnerMode.sharedRent) return { ...payload, ...confirmed }
  const unsaid = [...fixedRentFields, ...(confirmed ? [] : (['deposit', 'periodMonth', 'payPatternValue'] as const))]
  const nothing = Object.fromEntries(unsaid.map(field => [field, undefined]))
  // Confirmed bills go on from the contract that is made anew, and not from the one before it.
  const basis = confirmed && { ...confirmed, contractPid: payload.contractId ?? payload.contractPid }
  return { ...payload, payPatternValue: PAYDAY_OF_SHARED, ...nothing, ...basis }
}

/**
 * Saves the contract, after showing its bills where it has any. Answers its id, which the gateway may keep to itself;
 * undefined when nothing was saved. `keepsDocument`: what was signed stays.
 */
export async function saveOwnerContract(
  payload: OwnerPayload,
  { showsBills, keepsDocument, left }: Pick<BillPreviewInput, 'left'> & { showsBills: boolean; keepsDocument: boolean },
): Promise<string | undefined> {
  const makesDocument = payload.contractMedium === ContractMedium.electronic && !keepsDocument
  const fillIn = draftFillIn(payload.templateId ?? '', (draft: OwnerSave) =>
    previewUnsavedOwnerContract({ ...draft, isHtml: 1 }),
  )
  const request = payload.isReset ? resetOwnerContract : submitOwnerContract
  const submit = submitting(request, payload.contractId, AuditScene.ownerContract)
  let id: string | undefined

  async function save(confirmed?: ConfirmedPlan): Promise<boolean> {
    const draft = toSave(payload, confirmed)
    const contents = makesDocument ? await fillIn.once(draft) : {}
    const reply = contents && (await submit({ ...draft, ...contents }))
    if (!reply) return false
    const lack = reply.data && lackOf(reply.data)
    if (lack) {
      await notice({ title: '认证未完成', tips: lack })
      return false
    }
    id = reply.data?.id ?? ''
    if (id) fillIn.keepFor(id)
    await announce(reply.data, payload)
    return true
  }

  async function preview(confirmed: ConfirmedPlan) {
    const draft = toSave(payload, confirmed)
    const contents = await fillIn.again(draft)
    const link = contents && (await withLoading(okReply(previewUnsavedOwnerContract({ ...draft, ...contents }))))?.data
    if (link) await showDocument(link)
  }

  if (!showsBills) return (await save()) ? id : undefined
  const query = {
    ...pick(payload, plannedFields),
    contractId: payload.contractId ?? payload.contractPid,
    phone: payload.contractSignerForm.phone,
  }
  const [plan, former] = await withLoading(
    Promise.all([
      okReply(previewOwnerBills(query)),
      formerLines(billOwner.ownerContract, payload.isReset ? payload.contractId : undefined),
    ]),
  )
  if (!plan) return undefined
  await open(
    'pages/ownerContract/billPreview',
    {},
    {
      groups: plan.data ?? [],
      facts: [
        ['房源', payload.buildingFloorRoomList.map(describeChoice).join('；') || payload.fullAddress],
        ['业主', payload.contractSignerForm.name],
        ['托管期', formatPeriod(payload.beginTime, payload.endTime)],
        ['租金', ownerRentText(payload)],
      ],
      deptId: payload.deptId,
      editable: true,
      settles: hasMark('mk_finance_bill_fk'),
      former,
      replan: () => previewOwnerBills(query),
      prepare: makesDocument ? confirmed => fillIn.once(toSave(payload, confirmed)) : undefined,
      save,
      // The document of a shared income is only drawn up by the save.
      showDocument: makesDocument && payload.contractMode === OwnerMode.fixedRent ? preview : undefined,
      left,
    },
  )
  return id
}
