import type { ConfirmedPlan } from '@/areas/billPlan/api'
import { HandoverScene } from '@/areas/handover/codes'
import { billsOf } from '@/areas/billPlan/rules/plan'
import { TemplateType } from '@/areas/signing/codes'
import {
  addTenantContract,
  getContractCustomParams,
  previewContractBills,
  previewDraftContract,
  resetContract,
  type ContractPayload,
  type SavedContract,
} from '@/areas/tenantContracts/api/drafting'
import { ContractMedium, ResetType, SigningKind } from '@/areas/tenantContracts/codes'
import { planRights } from '@/areas/tenantContracts/rules/decisions'
import { hasMovedOut } from '@/areas/tenantContracts/rules/detail'
import { occupantShares } from '@/areas/tenantContracts/rules/framework'
import { detailsIn } from '@/areas/tenantContracts/rules/record'
import { formatDate, formatPeriod, parseDate } from '@/core/date'
import { formatRent, formatYuan } from '@/core/money'
import { requireRight } from '../../checks'
import { answer, fail, type Context } from '../../context'
import { decided } from '../../core/companySettings'
import { flag } from '../../queries'
import { waitingApplication, markCarriedOut, openApplication } from '../afterRent/actions'
import { submitForApproval } from '../approvals/actions'
import { takesPart } from '../approvals/state'
import { requireCredits, requireRightToTick, requireUnchanged } from '../billPlan/actions'
import { feeSubjects, planBills } from '../billPlan/generator'
import { dropOpenBills } from '../bills/bills'
import { winLead } from '../clues/actions'
import { saveHandover } from '../handover/actions'
import { addressOf } from '../houses/rooms'
import { payersIn } from '../meters/billing'
import { openAccountsOf } from '../meters/holders'
import { contactOf, customerOf } from '../people/customers'
import { phoneFor } from '../people/phones'
import { previewOf } from '../signing/actions'
import { restore } from '../reservations/actions'
import { findTemplate, readContents, requireFilled } from '../signing/templates'
import { findContract, resetTenantContract, signTenantContract, type NewTenantContract } from './actions'
import { contractLines, signingScene } from './approvals'
import { timeOf } from './calculators'
import { readDraft } from './drafting'
import { additionOf } from './houses'
import type { TenantContract } from './model'
import { durationOf } from './operations'
import { tenantSigning } from './signing'
import { extendResidents } from './stays'
import { keepSigner } from './tenant'

function toSaved(context: Context, contract: TenantContract, auditFlag: 0 | 1): SavedContract {
  const { store, me } = context
  const customer = customerOf(store, contract)
  const { name, phone } = contactOf(customer)
  const isOut = !contract.isSigned && tenantSigning.signingOf(store, contract.id)
  return {
    id: contract.id,
    auditFlag,
    name,
    phone: phoneFor(me, 'tenant', phone),
    orgName: customer.name === name ? undefined : customer.name,
    templateId: contract.details.templateId,
    isSendEcontract: flag(isOut),
    ...(isOut && tenantSigning.invite(context, { id: contract.id })),
  }
}

/** Checks the contract and enters it with its bills. `replaced`: see `readDraft`. */
export function enterContract(
  context: Context,
  payload: ContractPayload & ConfirmedPlan,
  replaced?: TenantContract,
): TenantContract {
  const { store, me } = context
  const { tenantId } = me.enterprise
  const { rooms, signer, reset, reservation, plan } = readDraft(context, payload, replaced)
  const {
    modelType,
    contractType,
    price,
    deposit,
    depositMonth,
    periodMonth,
    signEmpId,
    contractNo,
    billInfos = plan,
    paymentMethod,
  } = payload
  requireCredits(billInfos, plan)
  if (!decided(store, planRights, payload.deptId).edit) requireUnchanged(billInfos, plan)
  requireRightToTick(context, billInfos)
  if (
    contractNo &&
    store.tenantContracts
      .all()
      .some(other => other !== reset && other.tenantId === tenantId && other.number === contractNo)
  )
    fail('合同编号已存在')

  const isElectronic = payload.contractMedium === ContractMedium.electronic
  const keepsDocument = reset && keepsItsDocument(payload)
  if (isElectronic && !keepsDocument) {
    const template = findTemplate(payload.templateId, TemplateType.tenantContract)
    requireFilled(template, readContents(payload))
  }

  const party = keepSigner(store, tenantId, signer)
  // Those who have moved out stay on record.
  party.signer.togetherList?.push(...(reset?.signer.togetherList?.filter(hasMovedOut) ?? []))
  const terms: NewTenantContract = {
    ...{ tenantId, modelType, contractType, price, deposit, depositMonth, periodMonth, signEmpId },
    ...party,
    roomIds: rooms.map(({ id }) => id),
    begin: timeOf(payload.beginTime),
    end: timeOf(payload.endTime),
    number: contractNo,
    isSigned: keepsDocument ? reset.isSigned : !isElectronic,
    details: { ...detailsIn(payload), ...(reset && { contractPid: reset.details.contractPid }) },
    reservationId: reservation?.id,
    plan: { billInfos, paymentMethod, followPeriodsNum: payload.followPeriodsNum },
    empId: me.employee.empId,
  }
  if (reservation?.ended?.how === 'cancelled') restore(store, reservation, me.employee.empId)
  if (reset) resetTenantContract(store, reset, terms)
  const contract = reset ?? signTenantContract(store, terms)
  extendResidents(context, contract, payload.extendHouseCheckInList, '续签')
  if (!keepsDocument) {
    tenantSigning.withdraw(store, contract.id)
    contract.customParamList = payload.customParamList
  }
  contract.occupantShares = occupantShares(
    contract.details,
    feeSubjects.map(({ id }) => id),
  )
  if (contract.begin <= store.now())
    for (const { id } of rooms) openAccountsOf(store, id, payersIn(store, id), me.employee.name)
  // What wasn't paid for the reservation is now owed under the contract.
  if (reservation && !reset) dropOpenBills(store, reservation.id, true)
  if (payload.propertyDelivery && rooms[0])
    saveHandover(
      store,
      { holder: 'tenantContract', bizId: contract.id, roomId: rooms[0].id, scene: HandoverScene.moveIn },
      payload.propertyDelivery,
    )
  return contract
}

const keepsItsDocument = ({ isReset, resetType }: ContractPayload) =>
  Boolean(isReset) && Number(resetType) === ResetType.keepDocument

/** Sends the contract to its tenant, unless it waits for approval. */
export function sendOut(
  context: Context,
  contract: TenantContract,
  payload: ContractPayload,
  auditFlag: 0 | 1,
): SavedContract {
  const { store } = context
  const { templateId, customParamList } = payload
  const isElectronic = payload.contractMedium === ContractMedium.electronic
  if (isElectronic && !keepsItsDocument(payload) && !auditFlag)
    tenantSigning.send(store, { id: contract.id, templateId, customParamList })
  if (!isElectronic && payload.sendFlg && !auditFlag)
    store.send({
      to: contactOf(customerOf(store, contract)).phone,
      text: `您的租赁合同已录入。${contractLines(store, contract).join('；')}`,
    })
  return toSaved(context, contract, auditFlag)
}

function save(context: Context, payload: ContractPayload & ConfirmedPlan): SavedContract {
  const { store, me } = context
  const contract = enterContract(context, payload)
  const { auditFlag } = submitForApproval(store, signingScene, {
    by: me.employee,
    bizId: contract.id,
    lines: contractLines(store, contract),
  })
  const { roomExtendApplyId, contractPid = '' } = payload
  if (!payload.isReset && (roomExtendApplyId || contractPid)) {
    const application = roomExtendApplyId
      ? openApplication(store, 'extend', contractPid, roomExtendApplyId)
      : waitingApplication(store, 'extend', contractPid)
    if (application) markCarriedOut(store, application, me.employee.empId)
  }
  winLead(context, 'renter', payload.bizId, '已签约', contract.id)
  return sendOut(context, contract, payload, auditFlag)
}

export function draftDocument(
  context: Context,
  payload: ContractPayload & ConfirmedPlan & { isHtml?: 1 },
  replaced?: TenantContract,
) {
  const { rooms, signer } = readDraft(context, payload, replaced)
  const facts = [
    ['承租方', signer.name],
    ['房屋', rooms.map(room => addressOf(context.store, room)).join('、') || payload.fullAddress || '-'],
    ['期限', formatPeriod(payload.beginTime, payload.endTime)],
    ['租金', formatRent(payload.price)],
    ['押金', formatYuan(payload.deposit)],
    ['账单', `${billsOf(payload.billInfos).length}笔`],
  ] as const
  return previewOf(context.store, findTemplate(payload.templateId, TemplateType.tenantContract), facts, payload)
}

export const savingHandlers = [
  answer(previewContractBills, (query, context) => {
    const { id = '', contractId, houseIdList = [], signType, isReset } = query
    if (signType === SigningKind.furtherTime)
      return durationOf(context, { id, endTime: parseDate(query.endTime)?.getTime() ?? 0 }).plan
    if (contractId && !isReset)
      return planBills(additionOf(context, { id: contractId, houseIdList, beginTime: context.store.now() }).terms)
    const [beginTime, endTime] = [formatDate(query.beginTime), formatDate(query.endTime)]
    return readDraft(context, { ...(query as ContractPayload), beginTime, endTime }).plan
  }),
  answer(addTenantContract, (payload, context) => save(context, { ...payload, isReset: 0 })),
  answer(resetContract, (payload, context) => save(context, { ...payload, isReset: 1 })),

  answer(previewDraftContract, (payload, context) => draftDocument(context, payload)),
  answer(getContractCustomParams, ({ contractId, templateId }, context) => {
    if (!takesPart(context, contractId)) requireRight(context, ['mk_contract_renter', 'mk_contract_tenant_yldy'])
    const { details, customParamList } = findContract(context, contractId)
    return { customParamStr: details.templateId === templateId ? customParamList : undefined }
  }),
]
