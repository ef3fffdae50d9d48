import type { QuitLine, QuitRequest } from '@/areas/endings/api'
import { quitVariants } from '@/areas/endings/flows/variants'
import { quitLineRights } from '@/areas/endings/rules/decisions'
import { netOf } from '@/areas/endings/rules/settlement'
import { draftFillIn, showDocument } from '@/areas/signing/flows/documents'
import type { ContractPayload } from '@/areas/tenantContracts/api/drafting'
import type { ContractView } from '@/areas/tenantContracts/api/record'
import { ContractMedium } from '@/areas/tenantContracts/codes'
import { announceSaved, contractFacts, couponHolderOf } from '@/areas/tenantContracts/flows/form/saving'
import { fromView, type ContractForm } from '@/areas/tenantContracts/rules/convert'
import { askDecision } from '@/components/configured/useDecision'
import { notice } from '@/components/overlay/dialogs'
import { formatDay } from '@/core/date'
import { emitEvent } from '@/core/events'
import { withLoading } from '@/core/feedback'
import { open } from '@/core/navigation'
import { okReply } from '@/core/request'
import { hasMark } from '@/core/session'
import { moveEndpoints, type MoveRequest } from '../api'
import { moveKinds, type MoveKind } from '../codes'
import { refundOf } from '../rules/carryOver'
import { allowsTicking, carriesRefund, contractBillRights } from '../rules/decisions'
import type { ConfirmedMove, MoveBillsInput } from './useMoveBills'

/** The preview that the bills open with: a refund is carried over where `carries`. Undefined when it failed. */
export async function firstPreview(preview: MoveBillsInput['preview'], lines: QuitLine[], carries: boolean) {
  const isBreakDeduct = carries && refundOf(lines) ? (1 as const) : (0 as const)
  const reply = await withLoading(okReply(preview({ quitBillDetailList: lines, isBreakDeduct })))
  return reply?.data && { ...reply.data, isBreakDeduct }
}

/** A move of a contract, as its first two steps have drawn it up. */
export interface ContractMove {
  kind: MoveKind
  old: ContractView
  quit: QuitRequest
  form: ContractForm
  payload: ContractPayload
  /** Its reason, and what it carries out. */
  links: Partial<MoveRequest>
}

const billViews = {
  change: 'pages/contractSubcontract/changeroom/contract/contractBillView',
  sublet: 'pages/contractSubcontract/sublet/subletBillView',
} as const

const OVER_INVOICED = '办理结账后，该合同的有效开票数据将超过退租后的实际收益，导致发票多开，无法继续办理退租。'

/** Shows the money of both contracts, and saves them together. */
export async function settleContractMove({ kind, old, quit, form, payload, links }: ContractMove): Promise<void> {
  const { word, terminateBizType, tickingType } = moveKinds[kind]
  const api = moveEndpoints[kind]
  const { deptId, templateId = '' } = payload
  const [mayCarry, rights, mayTick, lineRights] = await withLoading(
    Promise.all([
      askDecision(carriesRefund, deptId),
      askDecision(contractBillRights, deptId),
      askDecision(allowsTicking(tickingType), deptId),
      askDecision(quitLineRights, deptId),
    ]),
  )
  const preview: MoveBillsInput['preview'] = query => api.preview({ ...payload, ...query })
  const first = await firstPreview(preview, quit.billDetails ?? [], mayCarry)
  if (!first) return

  const makesDocument = payload.contractMedium === ContractMedium.electronic
  const fillIn = draftFillIn(templateId, () => api.document({ ...payload, isHtml: 1 }))

  async function save({ lines, billInfos, isBreakDeduct, payInfo }: ConfirmedMove) {
    const contents = makesDocument ? await fillIn.once() : {}
    if (!contents) return false
    const actualQuitBill = { ...quit.actualQuitBill, quitBillInfoList: lines }
    const reply = await okReply(
      api.save({
        ...{ ...links, payInfo, isBreakDeduct, carryOverMoney: netOf(lines) },
        addInfo: { ...payload, ...contents, billInfos },
        quitInfo: { ...quit, terminateBizType, actualQuitBill, billDetails: lines },
      }),
    )
    const saved = reply?.data
    if (saved && !saved.isAllowedHandleBusiness) await notice({ title: `暂不可办理${word}`, tips: OVER_INVOICED })
    if (!saved?.isAllowedHandleBusiness) return false
    if (saved.isCertified !== 0)
      await announceSaved(saved, deptId, { billInfos }, saved.auditFlag ? `${word}已提交审批` : `${word}成功!`)
    else {
      emitEvent('refreshContractList')
      await notice({ title: '实名认证未通过', tips: `${word}已办理。请核对租客的姓名、手机号和证件号后，再邀请签字` })
    }
    return true
  }

  async function showContract() {
    const contents = await fillIn.again()
    const link = contents && (await withLoading(okReply(api.document({ ...payload, ...contents }))))?.data
    if (link) await showDocument(link)
  }

  const [house, tenant] = contractFacts(fromView(old))
  await open(
    billViews[kind],
    {},
    {
      ...{ word, first, mayCarry, lineRights, deptId, preview, save },
      sides: [
        { name: '原合同', facts: [house, tenant, ['离房日期', formatDay(quit.quiteDate)]] },
        { name: '新合同', facts: contractFacts(form) },
      ],
      quiteDate: quit.quiteDate,
      editLines: quitVariants.tenant.editLines!,
      editable: rights.edit,
      editsPeriods: rights.edit,
      settles: mayTick && rights.settles && hasMark('mk_finance_bill_sk'),
      settlesLines: mayTick && (hasMark('mk_finance_bill_sk') || hasMark('mk_finance_bill_fk')),
      couponHolder: couponHolderOf(payload),
      showDocument: makesDocument ? showContract : undefined,
    },
  )
}
