/*
 * Gets an owner contract agreed by its owner, either through electronic signing or, for a paper
 * contract, through a confirmation page reached by a link. Both ways show the same facts, which
 * paperOf builds from the stored contract whenever they are asked for. Signing ends in markSigned,
 * while confirming only moves the contract's confirmation from awaited to given. The handlers
 * decide who may start either way and whether the contract's state allows an invitation.
 */
import { inviteOwnerConfirm } from '@/areas/ownerContracts/api/operations'
import { OwnerMode } from '@/areas/ownerContracts/codes'
import { getOwnerContractCode, getOwnerContractPreviewUrl, inviteToSignOwnerContract } from '@/areas/signing/api'
import { TemplateType } from '@/areas/signing/codes'
import { Confirmation, ContractMedium } from '@/areas/tenantContracts/codes'
import { rentTermsText } from '@/areas/billPlan/rules/payment'
import { formatPeriod } from '@/core/date'
import { formatRent, formatYuan } from '@/core/money'
import { requireRight } from '../../checks'
import { answer, fail } from '../../context'
import type { Store } from '../../store'
import { approvalOf, refuseUnderApproval, takesPart, wasRefused } from '../approvals/state'
import { markSigned } from '../contracts/signed'
import { outsidePage } from '../outside/pages'
import { contactOf, customerOf } from '../people/customers'
import { signable, type Paper } from '../signing/actions'
import { contractPaper } from '../signing/contractFacts'
import { findOwnerContract } from './state'
import type { OwnerContract } from './model'
import { addressOfOwnerContract } from './places'

/**
 * Has neither id nor number, since terms that aren't saved yet have none; paperOf puts the number
 * in front for a stored contract.
 */
type Agreed = Pick<
  OwnerContract,
  'homeIds' | 'details' | 'begin' | 'end' | 'price' | 'deposit' | 'depositMonth' | 'periodMonth' | 'mode'
>

/** What owner and approver read of a contract, saved or not. */
export function ownerFacts(store: Store, contract: Agreed, ownerName: string): Paper['facts'] {
  const { stagedList, addExplanation } = contract.details
  // Under a shared rent the price says nothing about what the owner gets, so the row tells that
  // the rent is divided.
  const rent =
    contract.mode === OwnerMode.sharedRent
      ? '按约定比例分账'
      : `${formatRent(contract.price)}，${rentTermsText(contract)}`
  // Stages are numbered from 1 in the order of stagedList, and the rent-free amount is left out
  // when it is absent or 0. Two stages without an added explanation make seven rows: four, then
  // the stages, then the deposit.
  return [
    ['委托方', ownerName],
    ['房屋', addressOfOwnerContract(store, contract)],
    ['期限', formatPeriod(contract.begin, contract.end)],
    ['租金', rent],
    ...stagedList.map(({ beginTime, endTime, price, exemptMoney }, index): [string, string] => [
      `第${index + 1}阶段`,
      `${formatPeriod(beginTime, endTime)}，${formatRent(price)}${exemptMoney ? `，免租${formatYuan(exemptMoney)}` : ''}`,
    ]),
    ['押金', formatYuan(contract.deposit)],
    ...(addExplanation ? [['补充说明', addExplanation] as const] : []),
  ]
}

function paperOf(store: Store, id: string): Paper | undefined {
  const contract = store.ownerContracts.get(id)
  if (!contract) return undefined
  const paper = contractPaper(store, contract, '委托方', [])
  // The spread comes first so that these facts replace those of contractPaper, whose signer still
  // supplies the name for the owner's row.
  return { ...paper, facts: [['合同编号', contract.number], ...ownerFacts(store, contract, paper.signer.name)] }
}

export const ownerSigning = signable('ownerContract', {
  templateType: TemplateType.ownerContract,
  phoneOf: 'owner',
  paperOf,
  onSigned: (store, id) => markSigned(store, 'ownerContract', store.ownerContracts.get(id)!),
})

const confirmationPage = outsidePage('ownerConfirm', (store, { id }: { id: string }) => {
  const contract = store.ownerContracts.get(id) ?? fail('合同不存在', 404)
  function run() {
    contract.confirmation = Confirmation.given
    return '确认成功'
  }
  return {
    title: '业主合同确认',
    facts: paperOf(store, id)!.facts,
    closed: contract.ended ? '合同已失效' : contract.confirmation === Confirmation.given ? '已确认' : undefined,
    actions: { confirm: { label: '确认合同', run } },
  }
})

export function askToConfirm(store: Store, contract: OwnerContract): void {
  // Asking again sets a confirmed contract back to awaited, so a caller has to rule that out
  // first, as inviteOwnerConfirm does.
  contract.confirmation = Confirmation.awaited
  const link = confirmationPage.link(store, { id: contract.id })
  store.send({ to: contactOf(customerOf(store, contract)).phone, text: `请确认您的房屋委托合同：${link}` })
}

export const ownerSigningHandlers = [
  answer(inviteToSignOwnerContract, (query, context) => {
    const { store } = context
    requireRight(context, ['mk_contract_owner_yqqz', 'mk_contract_owner_tjht'])
    const { id, customParamList } = findOwnerContract(context, query.id)
    refuseUnderApproval(store, id, '合同正在审批中，不可邀请签字')
    // An approval still under way is dealt with by the line above; this catches one that ended in
    // a refusal.
    const approval = approvalOf(store, id)
    if (wasRefused(approval)) fail('合同未审批通过，不可邀请签字')
    // The contract's own parameters are a default: a customParamList in the query is spread later
    // and wins.
    return ownerSigning.invite(context, { customParamList, ...query })
  }),
  answer(getOwnerContractPreviewUrl, (query, context) => {
    if (!takesPart(context, query.contractId))
      requireRight(context, ['mk_contract_owner_yldy', 'mk_contract_owner_yqqz'])
    const { customParamList, details } = findOwnerContract(context, query.contractId)
    // The stored parameters belong to the contract's own template, so a preview of another
    // template goes without them.
    const isOwn = details.templateId === query.templateId
    return ownerSigning.preview(context, isOwn ? { customParamList, ...query } : query)
  }),
  answer(inviteOwnerConfirm, ({ id }, context) => {
    requireRight(context, 'mk_contract_owner_yqqr')
    const contract = findOwnerContract(context, id)
    if (contract.ended || contract.details.contractMedium !== ContractMedium.paper) fail('该合同无需业主确认')
    if (contract.confirmation === Confirmation.given) fail('业主已确认，无需再次邀请')
    askToConfirm(context.store, contract)
  }),
  answer(getOwnerContractCode, ({ id }, context) => {
    requireRight(context, 'mk_contract_owner_yqqr')
    // Hands out the link and nothing more: unlike askToConfirm it sends no message and leaves the
    // confirmation as it is.
    return confirmationPage.link(context.store, { id: findOwnerContract(context, id).id })
  }),
]
