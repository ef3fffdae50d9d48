import { AuditStatus } from '@/areas/approvals/codes'
import { checkInStates, CheckInType, CheckOutConfirmer, SignFlag } from '@/areas/checkIns/codes'
import { QuitType } from '@/areas/endings/codes'
import { HouseType } from '@/areas/houses/codes'
import { all } from '@/components/filter/quickOptions'
import { deptEmpTab } from '@/components/filter/tabs'
import type { Filter, FilterDefinition } from '@/components/filter/types'

const choice = (key: string, title: string, options: Record<string, number>): Filter => ({
  key,
  title,
  list: [all, ...Object.entries(options).map(([label, value]) => ({ label, value }))],
})
const days = (name: string, title: string): Filter => ({ type: 'billType', key: [`${name}Begin`, `${name}End`], title })

const progress = {
  审批中: AuditStatus.running,
  审批通过: AuditStatus.passed,
  审批驳回: AuditStatus.rejected,
  审批撤销: AuditStatus.withdrawn,
}

export const checkInFilters: FilterDefinition = {
  search: { placeholder: '房源编号/房源地址/项目名称/门牌号/所属合同...' },
  resMark: ['mk_house_check_in'],
  titleArr: [
    choice(
      'status',
      '状态',
      Object.fromEntries(Object.entries(checkInStates).map(([id, { text }]) => [text, Number(id)])),
    ),
    choice('checkInType', '入住类型', {
      '有合同入住（多房源合同）': CheckInType.severalHouses,
      '有合同入住（单房源合同）': CheckInType.oneHouse,
      无合同入住: CheckInType.noContract,
    }),
    { type: 'deptEmp', key: 'checkInDeptId', otherKey: 'checkInEmpId', title: '办理人' },
  ],
  moreTitleArr: [
    {
      ...deptEmpTab,
      title: '房源维护人',
      titleTips: '所属部门或人员',
      placeholderTips: '请选择房源维护人或维护人所属部门',
    },
    choice('signFlag', '入住公约', { 待签署: SignFlag.awaited, 已签署: SignFlag.signed, 无需签署: SignFlag.notNeeded }),
    choice('houseType', '入住房源类型', { 合租: HouseType.shared, 整租: HouseType.whole, 独栋: HouseType.centralized }),
    choice('terminateType', '退租类型', { 正常退: QuitType.normal, 违约退: QuitType.breach }),
    days('beginTime', '入住日期'),
    days('endTime', '预计离房日期'),
    days('signTime', '入住办理日期'),
    days('actualEndTime', '实际离房日期'),
    choice('quiteConfirmType', '退房待确认类型', {
      待入住人确认: CheckOutConfirmer.occupant,
      待出租方确认: CheckOutConfirmer.lessor,
    }),
    choice('auditStatus', '入住审批进度', progress),
    choice('quitAuditStatus', '退房审批进度', progress),
  ],
}
