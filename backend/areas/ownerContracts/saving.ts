/*
 * Checks a request for an owner contract, plans its bills and stores the result. Previews and
 * saves share one path: planDraft finds the contract being reset or renewed and plans the bills,
 * readDraft adds the checks of houses, staff, owner and split, and save records the contract and
 * then starts what depends on its id, such as approval, handover and signing. The bill preview
 * stops after planDraft and a check of the house. Submitting and resetting both end in save and
 * differ in isReset, which their handlers set over whatever the request says.
 */
import { AuditScene } from '@/areas/approvals/codes'
import { PAID_AT_ONCE, AMOUNT_OF_ITS_OWN } from '@/areas/billPlan/codes'
import { addDays, endOfLength, freeLength, lengthOf } from '@/areas/billPlan/rules/dates'
import { newStage, splitByYear } from '@/areas/billPlan/rules/stages'
import { FeeDirection } from '@/areas/bills/codes'
import { HandoverScene } from '@/areas/handover/codes'
import type { OwnerPayload } from '@/areas/ownerContracts/api/drafting'
import { HouseScope, OwnerMode, ResetModel } from '@/areas/ownerContracts/codes'
import { monthsHaveThirtyDays } from '@/areas/ownerContracts/rules/decisions'
import { profileFields } from '@/areas/ownerContracts/rules/owner'
import { ownerDetailsIn, usualOwnerDetails } from '@/areas/ownerContracts/rules/record'
import { TemplateType } from '@/areas/signing/codes'
import { ContractMedium } from '@/areas/tenantContracts/codes'
import { pick } from '@/core/copy'
import { formatDate } from '@/core/date'
import { toFen, toYuan } from '@/core/money'
import { requireRight } from '../../checks'
import { answer, fail, type Context } from '../../context'
import { decided } from '../../core/companySettings'
import { flag } from '../../queries'
import { submitForApproval } from '../approvals/actions'
import { approvalOf, wasRefused } from '../approvals/state'
import { defineScene } from '../approvals/scenes'
import { paidOn, requireCredits, requireRightToTick } from '../billPlan/actions'
import { PAID_CREDIT, planBills } from '../billPlan/generator'
import { withCheckedWaivers } from '../billPlan/periods'
import { recordReset } from '../contracts/history'
import { winLead } from '../clues/actions'
import { saveHandover } from '../handover/actions'
import { findRoom } from '../houses/rooms'
import { contactOf, customerOf } from '../people/customers'
import { phoneFor } from '../people/phones'
import { previewOf } from '../signing/actions'
import { findTemplate, readContents, requireFilled } from '../signing/templates'
import { timeOf } from '../tenantContracts/calculators'
import { checkStaff } from '../tenantContracts/drafting'
import { requireRenewable, requireResettable } from '../tenantContracts/succession'
import { checkHomesAreFree, remakeOwnerContract, signOwnerContract } from './actions'
import { findOwnerContract, ownerStatus, rivalOf } from './state'
import { ownerKind } from './kind'
import type { OwnerContract } from './model'
import { admitOwner, keepOwner } from './owner'
import { coveredHomes } from './places'
import { askToConfirm, ownerFacts, ownerSigning } from './signing'
import { checkAllocation, checkSplit } from './split'
import * as api from '@/areas/ownerContracts/api/drafting'

/** The contract exists from its signing on; what may be done with it follows from how its approval stands. */
export const ownerSigningScene = defineScene(AuditScene.ownerContract, {
  facts(store, { bizId }) {
    const contract = store.ownerContracts.get(bizId)
    // An id without a contract gives an undefined status here.
    return { status: contract && ownerStatus(store, contract), contractId: bizId }
  },
})

function contractToRemake(context: Context, id: string | undefined): OwnerContract {
  const contract = findOwnerContract(context, id)
  requireResettable(context, contract, 'mk_contract_owner_cz')
  return contract
}

/** The bills that the terms give, and the contract that they replace or continue. */
function planDraft(context: Context, query: api.OwnerPlanQuery) {
  const { store } = context
  const { price = 0, deposit = 0, deptId } = query
  const remade = query.isReset ? contractToRemake(context, query.contractId) : undefined
  // A reset takes its predecessor from the stored details and ignores the one in the query, so a
  // renewal stays a renewal of the same contract after it is reset.
  const contractPid = remade ? remade.details.contractPid : query.contractPid
  const before = contractPid ? findOwnerContract(context, contractPid) : undefined
  // Each kind of request has its own check: a reset has passed contractToRemake above, a renewal
  // must suit its predecessor and the new begin time, and a contract with neither needs just the
  // right to add one.
  if (!remade && before) requireRenewable(context, before, timeOf(query.beginTime), 'mk_contract_owner_xq')
  else if (!remade) requireRight(context, 'mk_contract_owner_tjht')

  // The same answer goes to the waivers and to planBills, so that both count months alike.
  const hasThirtyDayMonths = decided(store, monthsHaveThirtyDays, deptId)
  const stagedList = withCheckedWaivers(query.stagedList, hasThirtyDayMonths)
  // The sign is turned because these bills are paid out: a paidOn of -300000 becomes a credit of
  // 300000. A positive paidOn turns negative here and is raised to 0 where the credit is made.
  const paid = -paidOn(store, remade?.plannedBillIds ?? [])
  // price and deposit follow the spread so that their defaults of 0 replace undefined ones. The
  // checked stages go in as customizeInfoList, and a predecessor's deposit counts as already held.
  const plan = planBills(
    { ...query, price, deposit, customizeInfoList: stagedList },
    {
      direction: FeeDirection.pay,
      hasThirtyDayMonths,
      depositHeld: before?.deposit,
      credits: [{ name: PAID_CREDIT, amount: Math.max(paid, 0) }],
    },
  )
  return { remade, before, contractPid, stagedList, plan }
}

/** A request for a contract that has passed every check, with the bills that its terms give. */
function readDraft(context: Context, payload: OwnerPayload) {
  const { store } = context
  const { contractMode: mode, price = 0, deposit = 0, depositMonth, periodMonth, signEmpId } = payload
  const span = { begin: timeOf(payload.beginTime), end: timeOf(payload.endTime) }
  // This has to run before the details are built, since they take the settled contractPid and the
  // checked stages in place of those in the payload.
  const { remade, before, contractPid, stagedList, plan } = planDraft(context, payload)
  const details = ownerDetailsIn({ ...payload, contractPid, stagedList })
  const homeIds = coveredHomes(context, { ...details, houseId: payload.houseId })
  // The id of the contract being reset goes along so that its own hold on the houses doesn't block
  // it.
  checkHomesAreFree(store, homeIds, span, remade?.id)
  checkStaff(context, payload)
  // For a reset the owner is judged against the contract itself, for a renewal against its
  // predecessor.
  const owner = admitOwner(store, payload.contractSignerForm, remade ?? before)
  // Split and allocation matter only where the rent is shared, so other modes skip both checks.
  if (mode === OwnerMode.sharedRent) {
    checkSplit(context, details.ownerContractAllocationConfig, payload, owner.customerType)
    checkAllocation(details)
  }
  const terms = { ...span, homeIds, mode, price, deposit, depositMonth, periodMonth, signEmpId, details }
  return { terms, owner, remade, plan }
}

/** Where the income is shared, nothing is said of a fixed rent. */
const completed = (sent: api.OwnerSave) => ({
  ...usualOwnerDetails(),
  ...{ depositMonth: AMOUNT_OF_ITS_OWN, periodMonth: PAID_AT_ONCE },
  ...sent,
  contractSignerForm: { ...pick(sent, profileFields), ...sent.contractSignerForm },
})

/**
 * All checks that can turn the request down on its terms, bills or template come before the
 * contract is stored; keep new ones above that point, or a failure would come after records have
 * changed.
 */
function save(context: Context, sent: api.OwnerSave): api.SavedOwnerContract {
  const { store, me } = context
  const payload = completed(sent)
  const { tenantId } = me.enterprise
  const { terms, owner, remade, plan } = readDraft(context, payload)
  // Without bills in the request the plan itself is used, and requireCredits then compares the
  // plan with itself.
  const { billInfos = plan, paymentMethod, templateId, customParamList, housePropertyInfo, propertyDelivery } = payload
  requireCredits(billInfos, plan)
  requireRightToTick(context, billInfos, FeeDirection.pay)
  const isRefused = remade && wasRefused(approvalOf(store, remade.id))
  // The signed document survives a reset only if that was asked for and the approval wasn't
  // refused. After a refusal the request is handled as if a new document were wanted.
  const keepsDocument = remade && payload.resetModel === ResetModel.keepDocument && !isRefused
  if (keepsDocument && !remade.isSigned) fail('当前合同处于待签字状态不支持重置!')
  // Paper contracts and kept documents count as signed at once; an electronic one waits for its
  // signature, which is why only it needs a filled template.
  const isToBeSigned = payload.contractMedium === ContractMedium.electronic && !keepsDocument
  if (isToBeSigned) {
    const template = findTemplate(templateId, TemplateType.ownerContract)
    requireFilled(template, readContents(payload))
  }

  const whole = {
    ...terms,
    ...keepOwner(store, tenantId, owner),
    tenantId,
    isSigned: !isToBeSigned,
    plan: { billInfos, paymentMethod },
    empId: me.employee.empId,
  }
  if (remade) {
    // The old values are read here, before the callback below runs the remake; read later, they
    // would already be the new ones.
    const entry = {
      contractId: remade.id,
      empId: whole.empId,
      comment: '重置合同',
      valuesBefore: ownerKind.valuesOf(store, remade),
    }
    recordReset(store, entry, () => remakeOwnerContract(store, remade, whole))
  }
  // After a reset the code goes on with the same object, so remakeOwnerContract has to change it
  // in place and keep its id.
  const contract = remade ?? signOwnerContract(store, whole)
  const { id, homeIds } = contract
  // A new document makes any earlier signing void, so that is withdrawn before a new invitation
  // can go out. A kept document also keeps its customParamList.
  if (!keepsDocument) {
    ownerSigning.withdraw(store, id)
    contract.customParamList = customParamList
  }
  // Property details and handover describe one home, so a contract over several homes skips both.
  const home = homeIds.length === 1 ? store.houses.rooms.get(homeIds[0])?.home : undefined
  if (home && housePropertyInfo) {
    // The list of picture ids is dropped, and the other fields overwrite those of the home; fields
    // that weren't sent stay as they are.
    const { rmPropertyPicIdList: _removed, ...property } = housePropertyInfo
    Object.assign(home.property, property)
  }
  // The scope is checked as well as the number of homes: a project choice that comes down to one
  // room gets no handover.
  if (home && propertyDelivery && terms.details.houseScopeType === HouseScope.oneHouse)
    saveHandover(
      store,
      { holder: 'ownerContract', bizId: id, roomId: home.id, scene: HandoverScene.moveIn },
      propertyDelivery,
    )

  // The approval shows just the first four facts, so their order in ownerFacts decides what an
  // approver reads.
  const lines = ownerFacts(store, contract, owner.name)
    .slice(0, 4)
    .map(fact => fact.join('：'))
  // The contract must be stored by now, because the scene's facts look it up by this id. The flag
  // that comes back holds back both the invitation and the request to confirm.
  const { auditFlag } = submitForApproval(store, ownerSigningScene, { by: me.employee, bizId: id, lines })
  winLead(context, 'owner', payload.bizId, '已签约', id)
  // Nothing goes out to the owner before it is approved.
  const invitation =
    isToBeSigned && !auditFlag ? ownerSigning.invite(context, { id, templateId, customParamList }) : undefined
  if (payload.contractMedium === ContractMedium.paper && payload.sendFlg && !auditFlag) askToConfirm(store, contract)
  const { name, phone } = contactOf(customerOf(store, contract))
  return {
    id,
    auditFlag,
    name,
    phone: phoneFor(me, 'owner', phone),
    templateId,
    isSendEcontract: flag(invitation),
    ...invitation,
  }
}

export const ownerSavingHandlers = [
  answer(api.getOwnerContractDuration, ({ beginDate, endDate }) => {
    const { year, month, day } = lengthOf(formatDate(beginDate), formatDate(endDate))
    return { endDate: timeOf(endDate), year, mon: month, day }
  }),
  answer(api.calcFreePeriodTerm, query => ({
    beginTime: timeOf(query.beginTime),
    endTime: timeOf(endOfLength(addDays(query.endTime, 1), freeLength(query))),
  })),
  // In yuan, unlike everything else.
  answer(
    api.makeOwnerStages,
    ({ beginTime, endTime, price, periodMonth, deptId, freeYear, freeMonth, freeDays }, { store }) => {
      const terms = {
        beginTime,
        endTime,
        price: toFen(price),
        periodMonth,
        thirtyDays: decided(store, monthsHaveThirtyDays, deptId ?? ''),
      }
      // Free years are folded into months: 1 year and 2 months become 14 months, with the days
      // kept apart.
      const free = { freeMonth: 12 * freeYear + freeMonth, freeDays }
      const years = splitByYear(terms, free)
      // If the split by year gives nothing, one stage covers the whole term.
      const stages = years.length ? years : [newStage(beginTime, endTime, terms, terms, free)]
      // Both amounts of a stage go back to yuan; a new money field on stages would need the same
      // step.
      return stages.map(stage => ({ ...stage, price: toYuan(stage.price), exemptMoney: toYuan(stage.exemptMoney) }))
    },
  ),
  answer(api.verifyPeriodConflict, (query, context) => {
    const span = { begin: timeOf(query.beginTime), end: timeOf(query.endTime) }
    return flag(rivalOf(context.store, coveredHomes(context, query), span, query.id))
  }),
  answer(api.previewOwnerBills, (query, context) => {
    const { remade, plan } = planDraft(context, query)
    const { houseId, beginTime, endTime } = query
    // Only a houseId is looked up here; the choice of buildings and rooms is resolved in
    // readDraft.
    const homeIds = houseId ? [findRoom(context, houseId).home.id] : []
    checkHomesAreFree(context.store, homeIds, { begin: timeOf(beginTime), end: timeOf(endTime) }, remade?.id)
    return plan
  }),
  answer(api.previewUnsavedOwnerContract, (payload, context) => {
    // The preview passes the same checks as a save, and the checked terms stand in for a stored
    // contract when the facts are made.
    const { terms, owner } = readDraft(context, completed(payload))
    const template = findTemplate(payload.templateId, TemplateType.ownerContract)
    return previewOf(context.store, template, ownerFacts(context.store, terms, owner.name), payload)
  }),
  answer(api.submitOwnerContract, (payload, context) => save(context, { ...payload, isReset: 0 })),
  answer(api.resetOwnerContract, (payload, context) => save(context, { ...payload, isReset: 1 })),
]
