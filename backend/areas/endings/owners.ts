import { checkOwnerHouse, getOwnerQuitFeeList, saveOwnerQuit, viewOwnerQuit } from '@/areas/endings/api'
import { Handling } from '@/areas/endings/codes'
import * as api from '@/areas/ownerContracts/api/operations'
import { OwnerMode } from '@/areas/ownerContracts/codes'
import { TemplateType } from '@/areas/signing/codes'
import { QuitObstacle } from '@/areas/tenantContracts/rules/operations'
import { pick } from '@/core/copy'
import { daysBetween, formatDate, formatDay } from '@/core/date'
import { holds, requireRight, withRight } from '../../checks'
import { addDays } from '../../clock'
import { answer, fail, type Context } from '../../context'
import { flag } from '../../queries'
import type { Store } from '../../store'
import { refuseUnderApproval, takesPart } from '../approvals/state'
import { checkHomesAreFree } from '../ownerContracts/actions'
import type { OwnerContract } from '../ownerContracts/model'
import { findOwnerContract } from '../ownerContracts/state'
import { previewOf } from '../signing/actions'
import { contractPaper } from '../signing/contractFacts'
import { findTemplate } from '../signing/templates'
import { openContracts } from '../tenantContracts/actions'
import { OLDEST_QUIT } from '../tenantContracts/afterQuit'
import { takeBack } from './actions'
import { leavingDay, settlementLines } from './lines'
import { hasSettledMoney, leaverOf } from './state'
import { changesQuit, submitQuit } from './submission'
import { toContractToQuit } from './views'
import { mayWriteOff } from './settlement'

const QUIT = 'mk_contract_owner_tz'
const EDIT = 'mk_contract_owner_xgtzxx'
const LOOK = ['mk_contract_owner', 'mk_contract_owner_ck'] as const

const leaving = (context: Context, id: string) =>
  leaverOf(context.store, 'ownerContract', findOwnerContract(context, id).id)

/** With `day`, also those who leave then or later. */
const countTenants = (store: Store, { homeIds }: OwnerContract, day?: number) =>
  homeIds.flatMap(id => store.houses.rooms.by('home', id)).flatMap(room => openContracts(store, room.id, day)).length

function obstacleOf(store: Store, { id, ended }: OwnerContract): number | undefined {
  if (!ended || ended.how === 'void') return fail('该合同未退租')
  if (daysBetween(ended.time, store.now()) > OLDEST_QUIT) return QuitObstacle.tooOld
  if (!store.endings.get(id)) return QuitObstacle.history
  return hasSettledMoney(store, id) ? QuitObstacle.hasFlows : undefined
}

const restoreObstacle = (store: Store, contract: OwnerContract) =>
  contract.mode === OwnerMode.sharedRent ? QuitObstacle.ownerPaid : obstacleOf(store, contract)

export const ownerHandlers = [
  answer(viewOwnerQuit, ({ id }, context) => {
    const { ended, quit: state } = findOwnerContract(context, id)
    if (!takesPart(context, state?.auditBizId ?? id)) requireRight(context, [QUIT, EDIT, ...LOOK])
    const quit = {
      ...(ended && { quiteDate: formatDate(ended.time), quiteReason: ended.reason }),
      ...toContractToQuit(context, leaving(context, id)),
    }
    // Where the money goes concerns only those who settle.
    return holds(context, [QUIT, EDIT])
      ? quit
      : pick(quit, ['terminateType', 'quiteDate', 'quiteReason', 'quiteComment'])
  }),
  ...withRight(
    [QUIT, EDIT],
    [
      answer(checkOwnerHouse, ({ id }, context) => {
        const renterCount = countTenants(context.store, findOwnerContract(context, id))
        return { isAllow: flag(!renterCount), renterCount }
      }),
      answer(getOwnerQuitFeeList, (query, context) => ({
        otherAllocationList: [],
        ownerDetailList: [],
        detailList: settlementLines(context.store, leaving(context, query.id), query),
        markBadDebtFlag: !mayWriteOff(context),
      })),
    ],
  ),

  answer(saveOwnerQuit, ({ ownerPayMethodType = Handling.bill, ownerPayInfo, ...request }, context) => {
    const { store } = context
    const isEdit = changesQuit(store, request)
    requireRight(context, isEdit ? EDIT : QUIT)
    const contract = findOwnerContract(context, request.id)
    if (isEdit) {
      if (obstacleOf(store, contract)) fail('该合同的退租信息不允许修改')
    } else if (contract.ended) fail('合同已退租或作废')
    if (countTenants(store, contract, addDays(leavingDay(request.quiteDate), 1))) fail('该房源还存在租客合同，无法退租')
    const settled = { renterPayMethodType: ownerPayMethodType, renterPayInfo: ownerPayInfo }
    return submitQuit(context, leaving(context, request.id), { ...request, ...settled })
  }),

  answer(api.checkOwnerQuitEditable, ({ id }, context) => {
    const noType = obstacleOf(context.store, findOwnerContract(context, id))
    return { isCanEdit: flag(!noType), noType }
  }),
  answer(api.checkOwnerQuitRestorable, ({ id }, context) => {
    const noType = restoreObstacle(context.store, findOwnerContract(context, id))
    return { isCanReduction: flag(!noType), noType }
  }),
  answer(api.restoreOwnerQuit, ({ id }, context) => {
    const { store, me } = context
    requireRight(context, 'mk_contract_owner_tzhy')
    const contract = findOwnerContract(context, id)
    refuseUnderApproval(store, id, '退租信息正在审批中，不允许还原')
    if (restoreObstacle(store, contract)) fail('该合同不支持退租还原')
    checkHomesAreFree(store, contract.homeIds, contract, id)
    takeBack(store, store.endings.get(id)!, me.employee.empId)
  }),

  answer(api.getOwnerQuitPreviewUrl, (query, context) => {
    const { store } = context
    requireRight(context, 'mk_contract_owner_yldy')
    const contract = findOwnerContract(context, query.contractId)
    const { facts } = contractPaper(store, contract, '委托方', contract.homeIds)
    const template = findTemplate(query.templateId, TemplateType.ownerQuit)
    return {
      breakViewUrl: previewOf(store, template, [...facts, ['退租日期', formatDay(contract.ended?.time)]], query),
    }
  }),
]
