/*
 * Builds the directions to contract, check-in, owner contract and reservation screens, keyed by
 * route. A value is either a query that opens the screen directly or a walk, whose steps are
 * visits made with at, strings naming something on the screen or a field with its value, and
 * functions that change the store. Sample records are picked up front, and common openings are
 * spread into longer walks, so editing one opening reaches many screens. One store write happens
 * during the build; two others wait until their walk runs.
 */
import { ContractModel } from '@/areas/tenantContracts/codes'
import { timeTodate } from '@/core/date'
import type { Store } from '../../backend/store'
import { first, type Samples } from './samples'
import { at, type Ways } from './way'

const dayText = (time: number) => timeTodate('Y-m-d', time)

export function contractWays(store: Store, { house, site, contract, checkIn, ownerContract }: Samples): Ways {
  const ended = first(store.tenantContracts, ({ ended }) => ended?.how === 'quit').id
  // Needs at least two rooms, because the walks that use it give up a single room or shrink the
  // lease while the contract itself goes on.
  const ofManyRooms = first(store.tenantContracts, ({ roomIds }) => roomIds.length > 1).id
  const reservation = { id: first(store.reservations, ({ ended }) => !ended).id }
  // Picks a sample application by kind, so application('quit') gives the query for the quit detail
  // screen, with the id of the first match.
  const application = (kind: string) => ({ id: first(store.applications, one => one.kind === kind).id })
  const blank = at('contract/tenant/addTenantContract')
  // Opens the address field, searches for one flat and picks from the list in the sheet. The
  // tenant form and the room change walks share these steps, so the address has to exist in the
  // sample data for both.
  const room = ['房源地址', '房源编号/房源地址=翠苑三区1栋2单元1301', '.sheet li']
  // No date is entered between opening the start date and confirming, so the picker's own proposal
  // is taken; the one-year choice then sets the length.
  const term = ['开始日期', '确定', '1年']
  // A tenant contract filled in far enough for the screens behind it. Walks append to it: adding
  // the preview button's label gives the walk to billPreview.
  const form = [blank, ...room, '姓名=林小满', '手机号=13711112222', ...term]
  const manyRooms = [blank, '多房源合同', '签约房源']
  // The last step looks for the companion by name, so it must match the name written to the store
  // in the next statement.
  const withCompanion = [at('contract/tenant/detail', { id: contract }), '租客信息', '陈一同']
  // Runs while the directions are being built, not as a step, so the companion is there before the
  // walks begin. It replaces the whole list, and throws if the sample contract is not in the
  // store.
  store.tenantContracts.get(contract)!.signer.togetherList = [
    { id: 'together', name: '陈一同', phone: '13711113333', gender: 1 },
  ]
  const detail = at('contract/tenant/detail', { id: contract })
  const ownerForm = at('ownerContract/addOwnerContract')
  // Unlike the tenant form, this picks the result by its full address, so h1 has to be the flat
  // that the search text finds.
  const checkInForm = [
    at('checkin/addCheckin'),
    '房源',
    '房源编号/房源地址=翠苑三区1栋2单元1301',
    site('h1').fullAddress,
  ]
  const ownerOfHouse = [ownerForm, '房源地址', `房源编号/房源地址=${site('h8').fullAddress}`, '.sheet li']
  const sharedRent = [ownerForm, '轻托管分账', ...term]
  // Takes a stay that is still running and has no contract behind it; the walks to its edit
  // screens start from here.
  const stay = at('checkin/detail', { id: first(store.checkIns, ({ contractId, ended }) => !contractId && !ended).id })
  const handover = at('checkin/property-edit', { holder: 'tenantContract', bizId: contract, sceneType: 1 })
  // One branch asks for fields of its own.
  const ofBranch = {
    id: first(
      store.tenantContracts,
      ({ details, roomIds, ended }) => details.deptId === 'd112' && roomIds.length === 1 && !ended,
    ).id,
  }
  // Names one room of the contract with several: deliveryId is the first of its roomIds, while
  // bizId stays the contract.
  const leftRoom = {
    holder: 'tenantContract',
    bizId: ofManyRooms,
    sceneType: 2,
    deliveryId: store.tenantContracts.get(ofManyRooms)!.roomIds[0]!,
  }
  // Matches a button that directly follows a stepper under the same parent, so markup placed
  // between the two would break the walks to pic-comment and the delivery bills.
  const goodsNotes = '.van-stepper + button'
  // Marks goods as damaged with a repair cost of 100 and saves twice, which leads to deliveryBill.
  // The walk to deliveryBillCost carries on from there by opening the repair line.
  const damages = [at('checkin/property-edit', leftRoom), goodsNotes, '有损坏', '维修金额=100', '保存', '保存']
  // Gives the contract a single custom stage that spans its whole term at its current price. As a
  // step it must come before the visit to the contract's detail, so the screen loads with the
  // stage in place. The stage stays in the store for later screens.
  const setStages = () => {
    const { begin, end, price, details } = store.tenantContracts.get(contract)!
    details.customizeInfoList = [
      { beginTime: dayText(begin), endTime: dayText(end), price, periodMonth: 1, year: 1, month: 0, day: 0 },
    ]
  }
  // Adds a switched-on entry to the owner contract's history before the allocation list is opened.
  // It appends, so running it again would leave a second entry.
  const switchSplit = () =>
    store.ownerContracts
      .get(ownerContract)!
      .splitSwitches.push({ createTime: store.now(), empId: 'e138001', isOn: true })
  // The main footer button, found by class and not by label. Pressed once after the new room is
  // chosen it leads to changeroom's cancelRent; pressed twice, to contractBillView.
  const next = '.footer .van-button--primary'
  // Nothing is under way for it, so it can be ended.
  const free = { id: first(store.tenantContracts, ({ roomIds, ended }) => roomIds[0] === 'h6' && !ended).id }
  // Excluding tabs matters because the selector would otherwise also match a tab that carries
  // aria-pressed, and the walk could switch tabs instead of making a choice.
  const roomChange = [at('contract/tenant/detail', free), '换房', '[aria-pressed]:not([role=tab])', '确定']
  // Arrays are followed step by step, ending on the screen named by the key; plain objects are
  // that screen's own query. So signRoom opens at once with a contractId, while quiteRoom is
  // reached through the companion's page.
  return {
    'contract/tenant/detail': [detail],
    'contract/tenant/billPreview': [...form, '下一步：预览账单'],
    'contract/tenant/payPatternValue': [...form, '收租日'],
    'contract/tenant/addExpenseAccount': [...form, '添加其他费用'],
    'contract/tenant/hierarchical': [...form, '租期自定义'],
    'contract/tenant/houseList': [
      at('contract/tenant/addTenantContract', { id: ofManyRooms, renew: 'renew' }),
      '签约房源',
    ],
    'contract/tenant/houseListAddress': manyRooms,
    'contract/tenant/checkedHouse': [...manyRooms, '[role=checkbox]', '[class*=footer] button:has-text("已选")'],
    'contract/tenant/togetherList': [...form, '同住人'],
    'contract/tenant/moreInformation': [...form, '同住人', '更多信息'],
    'contract/tenant/addInvoiceInfo': [blank, '开票信息'],
    'contract/tenant/perfectContract': [
      ...form,
      '证件号=110101199003074477',
      '电子合同',
      '合同模板',
      '房屋租赁合同（含补充条款）',
      '下一步：预览账单',
      '确认保存',
    ],
    'contract/tenant/togetherInfo': withCompanion,
    'contract/tenant/quiteRoom': [...withCompanion, '退房'],
    'contract/tenant/signRoom': { contractId: ofManyRooms },
    'contract/tenant/selectCheckIn': { contractId: contract },
    'contract/tenant/cancelRent': { id: contract },
    'contractSubcontract/tenant/rentCollectionInfo': [at('contract/tenant/cancelRent', { id: contract }), '收款账户'],
    'contract/tenant/cancelRentNo': { id: contract },
    'contract/customizeInfo': [setStages, detail, '自定义收款周期'],
    'contract/editOther': [detail, '编辑合同附件'],
    'contract/editCustom': [at('contract/tenant/detail', ofBranch), '编辑自定义字段'],
    'contractSubcontract/tenant/setCostBear': [blank, '企业框架合同', '费用承担方', '自定义设置'],
    'contractSubcontract/tenant/editInfo': { id: contract },
    'contractSubcontract/tenant/editSignHouseInfo': [detail, '编辑签约房源信息'],
    'contractSubcontract/tenant/viewContractInvoice': [detail, '合同开票信息'],
    'contractSubcontract/tenant/waterElectricityRecord': { contractId: contract },
    'contractSubcontract/tenant/billplease': { id: contract },
    'contractSubcontract/tenant/roomCancelRent': [
      at('contract/tenant/detail', { id: ofManyRooms }),
      '房间管理',
      '.list-card button:has-text("退租")',
      '仅退该房间',
      '确定',
    ],
    'contractSubcontract/contract/editSomeOther': [at('contract/tenant/detail', { id: ended }), '编辑退租凭证'],
    'contractSubcontract/previewExpenseBill/index': [detail, '签约账单'],
    'contractSubcontract/previewExpenseBill/cancelRentDetail': [
      at('contract/tenant/cancelRent', free),
      '提交',
      at('contract/tenant/detail', free),
      '.line',
    ],
    'contractSubcontract/cancelroom/detail': application('quit'),
    'contractSubcontract/changeroom/detail': application('change'),
    'contractSubcontract/extendroom/detail': application('extend'),
    'workorder/subletApply/detail': application('sublet'),
    'workorder/checkInApply/detail': [at('workorder/checkInApply/index'), '.list-card'],
    'contractSubcontract/queue/detail': { id: first(store.roomQueue).id },
    'contractSubcontract/contract/extensionContract': {
      id: contract,
      endTime: store.tenantContracts.get(contract)!.end,
    },
    'contractSubcontract/tenant/contractAmendment': {
      contractId: first(store.tenantContracts, ({ modelType }) => modelType === ContractModel.framework).id,
    },
    'contractSubcontract/tenant/reduceRent/index': [
      at('contract/tenant/detail', { id: ofManyRooms }),
      '房间管理',
      '缩租',
      '[role=checkbox]',
      '确定',
    ],
    'contractSubcontract/changeroom/contract/contractAdd': roomChange,
    'contractSubcontract/changeroom/contract/cancelRent': [...roomChange, ...room, next],
    'contractSubcontract/changeroom/contract/contractBillView': [...roomChange, ...room, next, next],
    'contractSubcontract/sublet/subletTenantContract': [at('contract/tenant/detail', free), '转租', '下一步'],

    'checkin/detail': [stay],
    'checkin/editCheckin': [stay, '编辑入住信息'],
    'checkin/editInfo': [stay, '编辑入住人'],
    'checkin/togetherList': [...checkInForm, '添加同住人'],
    'checkin/moreInformation': [...checkInForm, '更多信息'],
    'checkin/searchContract': house,
    'checkin/quit': { checkInId: checkIn },
    'checkin/cancelRent': { id: checkIn },
    'checkin/property-edit': [handover],
    'checkin/property-delivery': [...checkInForm, '物业交割'],
    'checkin/pic-comment': [handover, goodsNotes],
    'checkin/pic-detail': [at('contract/tenant/detail', { id: contract, tabSign: 'property' }), '衣柜'],
    'contractSubcontract/tenant/deliveryBill': damages,
    'contractSubcontract/tenant/deliveryBillCost': [...damages, '维修费（床 * 1）'],

    'ownerContract/detail': { id: ownerContract },
    'ownerContract/cancelRent': { id: ownerContract },
    'ownerContract/projectAddress': [ownerForm, '集中式项目', '签约范围'],
    'ownerContract/property': [...ownerOfHouse, '产权信息'],
    'ownerContract/moreInformation': [ownerForm, '更多信息'],
    'ownerContract/hierarchical': [
      ownerForm,
      ...term,
      '月租金=3000',
      '.form-field:has-text("自定义付款周期")',
      '[role=radio]',
    ],
    'ownerContract/addCostAllocation': [...sharedRent, '分账规则'],
    'ownerContract/addLedger': [...sharedRent, '添加'],
    'ownerContract/openAllocationList': [switchSplit, at('ownerContract/openAllocationList', { ownerContract })],
    'ownerContract/signRoom': { ownerContract, fullAddress: house.fullAddress },
    'ownerContract/contractAmendment': { contractId: ownerContract },
    'ownerContract/resetBill': { contractId: ownerContract },

    'reserve/detail': reservation,
    'reserve/editReserveInfo': reservation,
    'reserve/cancel': reservation,
    'reserve/obsolete': reservation,
  }
}
