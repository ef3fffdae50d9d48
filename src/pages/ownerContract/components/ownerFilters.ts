/*
 * Describes the search, the quick filters and the further filters for the list of owners'
 * contracts, as data for the filter component. Choices that tenants' contracts have as well are
 * built with their helpers, while the states, the signing modes and the kinds of quitting are
 * narrowed or worded for owners here. The list of states is a function, as one of its labels has
 * to wait for a setting.
 */
import { ListedState, OwnerMode } from '@/areas/ownerContracts/codes'
import { listedStates } from '@/areas/ownerContracts/rules/list'
import { ContractMedium, SigningKind } from '@/areas/tenantContracts/codes'
import { approvals, choice, labelled, lately, signatureFilter } from '@/areas/tenantContracts/components/listFilters'
import { quitKinds } from '@/areas/tenantContracts/rules/list'
import { askDecision } from '@/components/configured/useDecision'
import { daysOfEndingSoon } from '@/areas/ownerContracts/rules/decisions'
import { all } from '@/components/filter/quickOptions'
import { deptEmpTab, signerTab } from '@/components/filter/tabs'
import type { FilterDefinition } from '@/components/filter/types'
import { statusHelp } from './statusHelp'

/**
 * The days come from a decision, so the label is put together when the list is asked for: with 30
 * days it reads 即将到期(剩余30天到期). The other states keep their own labels.
 */
async function states() {
  const soon = `即将到期(剩余${await askDecision(daysOfEndingSoon)}天到期)`
  return [
    all,
    ...listedStates.map(({ value, label }) => ({ value, label: value === ListedState.endsSoon ? soon : label })),
  ]
}

/**
 * Keeps the kinds valued 2, 3 and 4 in the order of quitKinds, and takes over label and value
 * alone.
 */
const ownersQuitKinds = quitKinds
  .filter(({ value }) => [2, 3, 4].includes(value))
  .map(({ label, value }) => ({ label, value }))

/**
 * Where key is a pair, the value is a pair in the same order: 最先到期 stands for sort endTime and
 * order asc.
 */
export const ownerFilters: FilterDefinition = {
  search: {
    placeholder: '房源/门牌号/合同编号/业主/标签...',
    keywordsList: ['全部', '房源', '业主', '合同编号', '标签'].map((name, id) => ({ id, name })),
  },
  titleArr: [
    { key: 'status', title: '状态', list: states, statusHelp },
    signerTab,
    {
      key: ['sort', 'order'],
      title: '排序',
      list: [
        { label: '默认排序' },
        { label: '最先到期', value: ['endTime', 'asc'] },
        { label: '最晚到期', value: ['endTime', 'desc'] },
        { label: '最近签约', value: ['signTime', 'desc'] },
        { label: '最早签约', value: ['signTime', 'asc'] },
        { label: '租金从高到低', value: ['price', 'desc'] },
        { label: '租金从低到高', value: ['price', 'asc'] },
      ],
    },
  ],
  moreTitleArr: [
    lately('signTime', '签约时间'),
    choice('signTypeList', '签约类型', labelled({ [SigningKind.fresh]: '新签', [SigningKind.renewal]: '续签' }), true),
    choice(
      'contractMode',
      '合作模式',
      labelled({ [OwnerMode.fixedRent]: '固定租金', [OwnerMode.sharedRent]: '轻托管分账' }),
    ),
    choice(
      'contractMedium',
      '合同形式',
      labelled({ [ContractMedium.paper]: '纸质合同', [ContractMedium.electronic]: '电子合同' }),
    ),
    signatureFilter,
    choice('auditStatus', '审批状态', approvals),
    lately('quiteDate', '退租日期'),
    choice('terminateTypeList', '退租类型', ownersQuitKinds, true),
    { ...deptEmpTab, title: '门店/维护人' },
  ],
}
