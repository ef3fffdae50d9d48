/*
 * Explains the states of an owner's contract in two groups, one for the contract itself and one
 * for how its business stands. Names come from ownerStates, save where an entry brings its own.
 */
import { OwnerStatus, ownerStates } from '@/areas/ownerContracts/codes'
import { daysOfEndingSoon } from '@/areas/ownerContracts/rules/decisions'
import { explain, type StatusHelp } from '@/components/filter/statusHelp'

/**
 * The fifth state is read as OwnerStatus.void below, since void is a reserved word and cannot name
 * a variable.
 */
const { toSign, inForce, quit, endsSoon, expired } = OwnerStatus

export const statusHelp: StatusHelp = {
  days: daysOfEndingSoon,
  groups: [
    {
      title: '合同状态',
      list: [
        explain(ownerStates[toSign], '电子合同未完成签署，需要业主、公寓或第三方签字'),
        explain(ownerStates[inForce], '当前时间处于正常履约期'),
        explain(ownerStates[quit], '合同已完成退租，包含正常退、非正常退、续签退等类型', '已退租'),
        explain(ownerStates[OwnerStatus.void], '合同已执行作废', '作废'),
      ],
    },
    {
      title: '业务状态',
      list: [
        explain(ownerStates[endsSoon], '合同还有{days}天到期，“即将到期”提醒天数可在系统“决策”中配置'),
        explain(ownerStates[expired], '合同租期已结束，但未完成退租'),
        explain({ text: '不分账', tone: 'overdue' }, '轻托管业主合同当前未开启分账，租客收益不会触发分账结算'),
      ],
    },
  ],
}
