import { PAID_AT_ONCE } from '@/areas/billPlan/codes'
import { houseRoomTypeNew } from '@/areas/houses/api/projects'
import { SigningKind } from '@/areas/tenantContracts/codes'
import { approvals, choice, labelled, lately, signatureFilter } from '@/areas/tenantContracts/components/listFilters'
import { quitKinds, type StateChoice } from '@/areas/tenantContracts/rules/list'
import { all } from '@/components/filter/quickOptions'
import { signerTab } from '@/components/filter/tabs'
import type { FilterDefinition, FilterOption, OptionFilter } from '@/components/filter/types'
import { dictionary } from '@/core/dictionaries'
import { getDictOptions } from '@/core/dictionaryOptions'
import { optionLists } from '@/core/options'
import { buildSettings } from '@/core/settings'
import { statusHelp } from './statusHelp'

const ofDictionary = (key: string, title: string, pid: string): OptionFilter => ({
  key,
  title,
  list: async () => [all, ...(await getDictOptions(pid))],
})

const houseKinds: FilterOption[] = buildSettings.isAffordableHousing
  ? [
      { label: '单房源签署', value: 1 },
      { label: '多房源闭口合同', value: 2 },
      { label: '多房源全开合同（按面积）', value: 5 },
      { label: '多房源半开合同（按房源数）', value: 4 },
      { label: '多房源半开合同（按面积）', value: 3 },
    ]
  : labelled({ 1: '单房源签署', 2: '多房源签署', 6: '企业框架合同' })

const roomTypes: OptionFilter = {
  key: 'roomTypeIdList',
  title: '房型',
  multipleChoice: true,
  async list() {
    const types = (await houseRoomTypeNew({ buildProjectList: [] })).data ?? []
    return [
      all,
      ...types.map(type => ({ label: `${type.roomTypeName}(${type.buildingProjectName})`, value: type.roomTypeId })),
    ]
  },
}

export const contractFilters = (states: readonly StateChoice[]): FilterDefinition => ({
  search: {
    placeholder: '房源/门牌号/项目名称/合同编号/租客/标签...',
    keywordsList: ['全部', '房源', '租客', '合同编号', '标签'].map((name, id) => ({ id, name })),
  },
  titleArr: [
    {
      ...choice(
        'status',
        '状态',
        states.map(({ label, value }) => ({ label, value })),
      ),
      statusHelp,
    },
    signerTab,
    { type: 'deptEmp', key: 'deptId', title: '所属门店', noMaintainerFul: true },
  ],
  moreTitleArr: [
    lately('signTime', '签约时间'),
    ...(buildSettings.filtersByEffectiveDay ? [lately('effectiveTime', '合同生效日期')] : []),
    choice(
      'signTypeList',
      '签约类型',
      optionLists.contractTypeData
        .filter(({ id }) => id !== SigningKind.other)
        .map(({ id, name }) => ({ label: name, value: id })),
      true,
    ),
    ofDictionary('customerResource', '客户来源', dictionary.customerSource),
    ofDictionary('transactionChannel', '成交渠道', dictionary.transactionChannel),
    choice('contractHouseSignType', '房源签署类型', houseKinds),
    choice(
      'periodMonth',
      '付款周期',
      optionLists.payDeliver.map(({ id, name }) => ({ label: id === PAID_AT_ONCE ? name : `付${name}`, value: id })),
    ),
    signatureFilter,
    choice('auditStatus', '合同审批状态', approvals),
    lately('quiteDate', '退租日期'),
    choice(
      'terminateTypeList',
      '退租类型',
      quitKinds.map(({ label, value }) => ({ label, value })),
      true,
    ),
    choice('quiteAuditStatus', '退租审批状态', approvals),
    roomTypes,
  ],
})
