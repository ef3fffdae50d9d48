import { AuditScene } from '@/areas/approvals/codes'
import { markWorkflowResubmitted } from '@/areas/approvals/flows/resubmission'
import { submitting } from '@/areas/approvals/flows/submitting'
import type { ConfirmedPlan } from '@/areas/billPlan/api'
import { formerLines } from '@/areas/billPlan/flows/formerLines'
import { billsOf, withoutCoupons } from '@/areas/billPlan/rules/plan'
import type { BillPreviewInput } from '@/areas/billPlan/screens'
import { billOwner } from '@/areas/bills/api/bills'
import { CustomerType } from '@/areas/people/codes'
import { InvitationType } from '@/areas/signing/codes'
import { showDocument, draftFillIn } from '@/areas/signing/flows/documents'
import { invitationSign } from '@/areas/signing/flows/invitationSign'
import { askDecision } from '@/components/configured/useDecision'
import { formatPeriod } from '@/core/date'
import { emitEvent } from '@/core/events'
import { toast, withLoading } from '@/core/feedback'
import { formatRent } from '@/core/money'
import { open } from '@/core/navigation'
import { okReply } from '@/core/request'
import { hasMark, session } from '@/core/session'
import {
  addTenantContract,
  previewContractBills,
  previewDraftContract,
  resetContract,
  type ContractPayload,
  type SavedContract,
} from '../../api/drafting'
import type { Signer } from '../../api/record'
import { ContractMedium, ResetType } from '../../codes'
import { housesText, type ContractForm } from '../../rules/convert'
import { planRights, showsInvitation, showsPaymentCode } from '../../rules/decisions'
import { couponHolderOf, draftQuery } from '../../rules/planQueries'
import { rentTermsText } from '@/areas/billPlan/rules/payment'
import { storedContents } from '../documents'

/** One rent, or what the stages of the term range over. */
function rentRange({ price, customizeInfoList }: ContractForm): string {
  const rents = customizeInfoList.length ? customizeInfoList.map(stage => stage.price) : [price]
  const [least, most] = [Math.min, Math.max].map(end => formatRent(end(...rents.map(Number))))
  return least === most ? most! : `${least}至${most}`
}

/** What stands above a contract's bills. */
export const contractFacts = (form: ContractForm) =>
  [
    ['房源', housesText(form) || '企业框架合同'],
    [form.signer.customerType === CustomerType.enterprise ? '承租企业' : '承租人', form.signer.name],
    ['租期', formatPeriod(form.beginTime, form.endTime)],
    ...(form.price ? [['租金', `${rentRange(form)} · ${rentTermsText(form)}`] as const] : []),
  ] as const

/** Who signs and pays, as the contract was sent: not every gateway's answer tells it. */
function invitedOf({ customerType, name: whole, phone: own, managerName, managerPhone }: Signer) {
  const isEnterprise = customerType === CustomerType.enterprise
  const [orgName, name, phone] = isEnterprise ? [whole, managerName, managerPhone] : [undefined, whole, own]
  return { orgName, name, phone, signerOrgName: orgName, signerName: name, signerPhone: phone }
}

/** Says that the contract is saved, and shows the codes to sign and to pay with, as far as the company wants them shown. */
export async function announceSaved(
  saved: SavedContract,
  signer: Signer,
  plan?: ConfirmedPlan,
  text = saved.auditFlag ? '已提交审批，审批通过后生效' : '保存成功',
): Promise<void> {
  emitEvent('refreshContractList')
  toast(text)
  if (saved.auditFlag || !(saved.id || saved.signUrl)) return
  // It is for the one who saves: their own department decides.
  const deptId = session.employee.value?.deptId
  // It is saved, whatever becomes of these questions. The contract itself offers both, too.
  const [showsCode, isOpenInvitationSign] = await Promise.all([
    askDecision(showsPaymentCode, deptId).catch(() => false),
    askDecision(showsInvitation(1), deptId).catch(() => false),
  ])
  // The code leads to the contract by its id.
  const isOpenPayment =
    !!saved.id && showsCode && (!plan || billsOf(plan.billInfos).some(bill => !bill.isDealWith && bill.totalAmount > 0))
  // A link to sign with says by itself that the document is out.
  const { isSendEcontract = Number(!!saved.signUrl) } = saved
  if (isOpenPayment || (isOpenInvitationSign && isSendEcontract))
    await invitationSign({
      type: InvitationType.tenantContract,
      invitationData: { ...invitedOf(signer), ...saved, isSendEcontract },
      isOpenPayment,
      isOpenInvitationSign,
    })
}

/**
 * Shows the bills that the contract will have, and saves it with them. Answers its id, which the gateway may keep to
 * itself; undefined when the user came back without saving.
 */
export async function previewAndSave(
  form: ContractForm,
  payload: ContractPayload,
  left: BillPreviewInput['left'],
): Promise<string | undefined> {
  const { deptId, templateId = '' } = payload
  const [plan, rights, former] = await withLoading(
    Promise.all([
      okReply(previewContractBills(draftQuery(payload))),
      askDecision(planRights, deptId),
      formerLines(billOwner.tenantContract, payload.isReset ? payload.contractId : undefined),
    ]),
  )
  if (!plan) return undefined

  const makesDocument =
    payload.contractMedium === ContractMedium.electronic && payload.resetType !== ResetType.keepDocument
  const fillIn = draftFillIn(
    templateId,
    (draft: ContractPayload & ConfirmedPlan) => previewDraftContract({ ...draft, isHtml: 1 }),
    async () => (payload.isReset ? storedContents(payload.contractId!, templateId) : undefined),
  )
  const draftWith = (confirmed: ConfirmedPlan) => ({ ...payload, ...withoutCoupons(confirmed) })
  const request = payload.isReset ? resetContract : addTenantContract
  const submit = submitting(request, payload.contractId, AuditScene.tenantContract)
  let id: string | undefined

  async function save(confirmed: ConfirmedPlan) {
    const contents = makesDocument ? await fillIn.once(draftWith(confirmed)) : {}
    const reply = contents && (await submit({ ...payload, ...contents, ...confirmed }))
    if (!reply) return false
    const saved = reply.data ?? { id: '', auditFlag: 0 }
    id = saved.id
    fillIn.keepFor(id)
    if (payload.isReset) await markWorkflowResubmitted()
    // Making the document anew needs its template, which not every gateway's answer tells.
    await announceSaved({ templateId, ...saved }, payload.contractSignerForm, confirmed)
    return true
  }

  async function preview(confirmed: ConfirmedPlan) {
    const draft = draftWith(confirmed)
    const contents = await fillIn.again(draft)
    const link = contents && (await withLoading(okReply(previewDraftContract({ ...draft, ...contents }))))?.data
    if (link) await showDocument(link)
  }

  await open(
    'pages/contract/tenant/billPreview',
    {},
    {
      groups: plan.data ?? [],
      facts: contractFacts(form),
      deptId,
      editable: rights.edit,
      settles: hasMark('mk_finance_bill_sk'),
      former,
      couponHolder: couponHolderOf(payload, payload.contractSignerForm),
      replan: followPeriodsNum => previewContractBills({ ...draftQuery(payload), followPeriodsNum }),
      unifiesPayDays: true,
      prepare: makesDocument ? confirmed => fillIn.once(draftWith(confirmed)) : undefined,
      save,
      showDocument: makesDocument ? preview : undefined,
      left,
    },
  )
  return id
}
