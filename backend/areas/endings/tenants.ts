import { BillStatus } from '@/areas/bills/codes'
import { shareOut } from '@/areas/bills/rules/amounts'
import * as api from '@/areas/endings/api'
import { restoreQuit } from '@/areas/tenantContracts/api/afterQuit'
import { quitContractRoom } from '@/areas/tenantContracts/api/operations'
import { ContractType } from '@/areas/tenantContracts/codes'
import { quitEditTexts, quitRestoreTexts } from '@/areas/tenantContracts/rules/operations'
import type { Mark } from '@/core/marks'
import { requireRight, requireRightOver, withRight } from '../../checks'
import { today } from '../../clock'
import { answer, fail, type Context } from '../../context'
import { flag } from '../../queries'
import { refuseUnderApproval } from '../approvals/state'
import { rentSubject, stateOf, touch } from '../bills/bills'
import { noteOnContract } from '../contracts/history'
import { anyRoom } from '../houses/rooms'
import { placeOf } from '../houses/whereabouts'
import { findContract, releaseRoom } from '../tenantContracts/actions'
import { editObstacle, restoreObstacle } from '../tenantContracts/afterQuit'
import type { TenantContract } from '../tenantContracts/model'
import { findContractRoom } from '../tenantContracts/rooms'
import { roomsOf } from '../tenantContracts/view'
import { takeBack } from './actions'
import { billedLines, isUntouched, leavingDay, roomLines, settlementLines } from './lines'
import { billSettlement } from './settlement'
import { leaverOf } from './state'
import { changesQuit, checkRequest, submitQuit } from './submission'
import { toQuitView } from './views'

const SETTLE = 'mk_contract_tenant_tzbjz'
const LEAVE = 'mk_contract_tenant_xtzhxjz'
const EDIT = 'mk_contract_tenant_xgtzxx'

const leaving = (context: Context, id: string) =>
  leaverOf(context.store, 'tenantContract', findContract(context, id).id)

function viewOf(context: Context, { id, signer, details }: TenantContract): api.QuitView {
  const { paymentType, bankAccountType, paymentNo, bank, subBank } = signer
  const view = toQuitView(context, leaving(context, id), { paymentType, bankAccountType, paymentNo, bank, subBank })
  return { ...view, signType: details.signType }
}

function contractToQuit(context: Context, id: string, marks: Mark | Mark[]): TenantContract {
  const contract = findContract(context, id)
  const steward = anyRoom(context.store, contract.roomIds[0])?.home.maintainerId ?? contract.details.maintainerId
  requireRightOver(context, marks, steward, '您无权限操作该合同')
  refuseUnderApproval(context.store, id, '租客合同还在审批中，不可退租')
  return contract
}

function requireRunning({ ended, renewedBy }: TenantContract): void {
  if (ended) fail('合同已退租或作废')
  if (renewedBy) fail('该合同已续签，请先作废续签的合同')
}

/** The rooms share the contract's rent and deposit by their own prices. */
function roomToQuit(context: Context, rowId: string) {
  const { contract, roomId } = findContractRoom(context, rowId)
  const index = contract.roomIds.indexOf(roomId)
  if (index < 0) fail('该房间已退租')
  const weights = roomsOf(context.store, contract).map(room => room.price)
  const [price, deposit] = [shareOut(contract.price, weights)[index]!, shareOut(contract.deposit, weights)[index]!]
  return {
    contract,
    roomId,
    price,
    deposit,
    share: contract.price && price / contract.price,
    leaver: leaving(context, contract.id),
  }
}

export const tenantHandlers = [
  ...withRight(
    [SETTLE, LEAVE, EDIT],
    [
      answer(api.viewContractForQuit, ({ id }, context) => viewOf(context, findContract(context, id))),
      answer(api.getQuitFeeList, (query, context) => ({
        detailList: settlementLines(context.store, leaving(context, query.id), query),
      })),
      answer(api.checkContractBillsSettled, ({ bizId }, context) => {
        const { store } = context
        const due = store.bills.by('source', findContract(context, bizId).id).filter(bill => bill.due <= store.now())
        return { isSettled: flag(due.every(bill => stateOf(store, bill).status !== BillStatus.unsettled)) }
      }),
      answer(api.viewRoomForQuit, ({ id }, context) => {
        const { contract, roomId, price, deposit } = roomToQuit(context, id)
        const { fullAddress } = placeOf(context.store, roomId)
        return {
          ...viewOf(context, contract),
          price,
          deposit,
          fullAddress,
          hasHandover: false,
          stored: undefined,
          applications: [],
        }
      }),
      answer(api.getRoomQuitFeeList, (query, context) => {
        const { leaver, share } = roomToQuit(context, query.id)
        return { detailList: roomLines(context.store, leaver, share, query) }
      }),
    ],
  ),

  answer(api.saveQuit, (request, context) => {
    const isEdit = changesQuit(context.store, request)
    const contract = contractToQuit(context, request.id, isEdit ? EDIT : SETTLE)
    if (isEdit) {
      if (!['quit', 'breach'].includes(contract.ended?.how ?? '')) fail('该合同未退租')
      const obstacle = editObstacle(context.store, contract)
      if (obstacle) fail(quitEditTexts[obstacle] ?? '该合同的退租信息不允许修改')
    } else requireRunning(contract)
    if (!request.renterPayMethodType) fail('请选择付款方式!')
    return submitQuit(context, leaving(context, request.id), { ...request, isSettlement: undefined })
  }),
  answer(api.saveQuitWithoutSettlement, (request, context) => {
    requireRunning(contractToQuit(context, request.id, LEAVE))
    const unsettled = { isSettlement: 0, billDetails: undefined, renterPayMethodType: undefined } as const
    return submitQuit(context, leaving(context, request.id), { ...request, ...unsettled })
  }),
  answer(api.saveQuitCheckout, (request, context) => {
    const { quit, ended } = contractToQuit(context, request.id, SETTLE)
    if (quit?.isSettlement !== 0 || ended?.how === 'void') fail('该合同没有待结账的退租')
    if (!request.renterPayMethodType) fail('请选择付款方式!')
    return submitQuit(context, leaving(context, request.id), { ...request, isSettlement: undefined })
  }),

  /** The rent of a half-open contract covers whatever rooms it has, so there nothing is settled. */
  answer(quitContractRoom, (sent, context) => {
    const { store, me } = context
    const { contract, roomId, price, deposit, share, leaver } = roomToQuit(context, sent.id)
    requireRunning(contractToQuit(context, contract.id, [SETTLE, LEAVE]))
    let day = today(store)
    if (contract.contractType !== ContractType.halfOpen) {
      if (!('quiteDate' in sent)) return fail('该合同的房间不可直接退租')
      const request = checkRequest(context, leaver, sent)
      day = leavingDay(request.quiteDate)
      for (const { bill, line, charged } of billedLines(store, leaver, day).filter(isUntouched)) {
        if (line.subjectId === rentSubject.id) line.money -= Math.round(charged * share)
        touch(store, bill)
      }
      billSettlement(store, me.employee, { ...leaver, roomIds: [roomId] }, request)
      Object.assign(contract, { price: contract.price - price, deposit: contract.deposit - deposit })
    }
    releaseRoom(store, contract, roomId, day, me.employee.empId)
    noteOnContract(store, 'tenant', contract, me.employee.empId, `房间「${placeOf(store, roomId).fullAddress}」退租`)
  }),

  answer(restoreQuit, ({ id }, context) => {
    const { store, me } = context
    const contract = contractToQuit(context, id, 'mk_contract_tenant_tzhy')
    if (!contract.ended || contract.ended.how === 'void') fail('该合同未退租')
    const obstacle = restoreObstacle(store, contract)
    if (obstacle) fail(quitRestoreTexts[obstacle]!)
    takeBack(store, store.endings.get(id)!, me.employee.empId)
  }),

  answer(api.updateBreakInfo, ({ id, quiteComment, fileIds }, context) => {
    const { store, me } = context
    requireRight(context, EDIT)
    const contract = findContract(context, id)
    const { request } = store.endings.get(id) ?? fail('该合同的退租信息不允许修改')
    refuseUnderApproval(store, id, '退租信息正在审批中，不允许修改')
    Object.assign(request, fileIds ? { fileIds } : { quiteComment })
    noteOnContract(store, 'tenant', contract, me.employee.empId, fileIds ? '修改了退租凭证' : '修改了退租备注')
  }),
]
