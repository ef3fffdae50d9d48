import type { StateTone } from '@/core/codes'
import { lazy } from '../common/lazy'
import { openPopup } from '../overlay/dialogs'

export type StatusKind = 1 | 2 | 3

export interface StatusExplanation {
  name: string
  tone: StateTone
  /** `{days}` stands for how many days before its end a contract counts as ending soon. */
  text: string
}

export interface StatusGroup {
  title?: string
  list: readonly StatusExplanation[]
}

const explain = (name: string, tone: StateTone, text: string): StatusExplanation => ({ name, tone, text })
const expired = explain('已到期', 'overdue', '合同租期已结束，但未完成退租')
const void_ = explain('作废', 'off', '合同已执行作废')

/** 1 tenant contracts, 2 owner contracts, 3 reservations. */
export const statusGroups: Record<StatusKind, readonly StatusGroup[]> = {
  1: [
    {
      title: '合同状态',
      list: [
        explain('待签字', 'due', '电子合同未完成签署，需要待出租方、租客或第三方签字'),
        explain('在租中', 'info', '当前时间处于正常履约期'),
        explain('已退租', 'left', '合同已完成退租，包含正常退、违约退、转租退、换房退、续签退等退租类型'),
        void_,
      ],
    },
    {
      title: '业务状态',
      list: [
        explain('即将搬入', 'due', '合同已签署，但未到租约开始时间'),
        explain('即将搬出', 'let', '合同还有{days}天到期，“即将搬出”天数可在系统“决策”中配置'),
        expired,
        explain('退租待结账', 'off', '退租合同尚未完成结账处理'),
        explain('退租待确认', 'due', '退租已提交，正在等待出租方或承租方确认'),
        explain('退租已撤回', 'left', '退租确认已撤回，当前退租流程未完成'),
      ],
    },
  ],
  2: [
    {
      title: '合同状态',
      list: [
        explain('待签字', 'due', '电子合同未完成签署，需要业主、公寓或第三方签字'),
        explain('合约中', 'info', '当前时间处于正常履约期'),
        explain('已退租', 'left', '合同已完成退租，包含正常退、非正常退、续签退等类型'),
        void_,
      ],
    },
    {
      title: '业务状态',
      list: [
        explain('即将到期', 'let', '合同还有{days}天到期，“即将到期”提醒天数可在系统“决策”中配置'),
        expired,
        explain('不分账', 'overdue', '轻托管业主合同当前未开启分账，租客收益不会触发分账结算'),
      ],
    },
  ],
  3: [
    {
      list: [
        explain('待生效', 'overdue', '预定已创建，定金尚未支付，预定未生效'),
        explain('待入住', 'due', '预定已生效，但未签约或办理入住'),
        explain('已入住', 'info', '已根据预定完成签约或办理入住'),
        explain('已退订', 'off', '预定已办理退定'),
        explain('无效', 'off', '预定已失效，无法继续办理签约或入住'),
      ],
    },
  ],
}

const StatusHelp = lazy(() => import('./StatusHelp.vue'))

/** Explains the states of a kind of records. */
export const openStatusHelp = (kind: StatusKind) => void openPopup(StatusHelp, { kind })
