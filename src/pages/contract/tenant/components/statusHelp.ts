/*
 * Holds the explanations shown for the contract states, in two groups: states of the contract
 * itself and states of its business, among them the quits still open. Labels come from the shared
 * state tables, so a renamed state is renamed here too.
 */
import { TenantStatus, openQuits, tenantStates } from '@/areas/tenantContracts/codes'
import { explain, type StatusHelp } from '@/components/filter/statusHelp'
import { decision, numberOr } from '@/core/decision'

/**
 * The state `let` is renamed because a reserved word cannot be a variable name; `void` is reserved
 * too and is read from TenantStatus directly.
 */
const { toSign, let: inForce, quit, movingIn, movingOut, expired } = TenantStatus

/**
 * `days` belongs to the {days} mark in the text for movingOut, so the two must stay together. It
 * is read from a configured decision, through numberOr(0).
 */
export const statusHelp: StatusHelp = {
  days: decision('CONTRACT', 'EXPIRE_SOON_REMIND', 'RENTER_CONTRACT_EXPIRE_SOON_REMIND', numberOr(0)),
  groups: [
    {
      title: '合同状态',
      list: [
        explain(tenantStates[toSign], '电子合同未完成签署，需要待出租方、租客或第三方签字'),
        explain(tenantStates[inForce], '当前时间处于正常履约期'),
        explain(tenantStates[quit], '合同已完成退租，包含正常退、违约退、转租退、换房退、续签退等退租类型', '已退租'),
        explain(tenantStates[TenantStatus.void], '合同已执行作废', '作废'),
      ],
    },
    {
      title: '业务状态',
      list: [
        explain(tenantStates[movingIn], '合同已签署，但未到租约开始时间'),
        explain(tenantStates[movingOut], '合同还有{days}天到期，“即将搬出”天数可在系统“决策”中配置'),
        explain(tenantStates[expired], '合同租期已结束，但未完成退租'),
        explain(openQuits.unsettled, '退租合同尚未完成结账处理'),
        explain(openQuits.unconfirmed, '退租已提交，正在等待出租方或承租方确认'),
        explain(openQuits.withdrawn, '退租确认已撤回，当前退租流程未完成'),
      ],
    },
  ],
}
