/*
 * Handles edits of a contract's basic data, attachments, explanation and custom fields, for
 * tenants and owners alike. Each handler first gets the contract and its details through a check
 * of rights, then describes the fields concerned in a wording function and passes that on together
 * with the edit. The values are worded before and after the edit, and what differs becomes one
 * note on the contract.
 */
import {
  editContractAttachments,
  editContractExplanation,
  editContractInfo,
  saveBizSceneCustomField,
} from '@/areas/contracts/api'
import type { Party } from '@/areas/contracts/codes'
import { customFieldText } from '@/areas/contracts/rules/customFields'
import { parties } from '@/areas/contracts/rules/parties'
import type { Mark } from '@/core/marks'
import { getOptionLabel } from '@/core/options'
import { orDash } from '@/core/text'
import { requireRight } from '../../checks'
import { answer, fail, type Context } from '../../context'
import { noteOnContract } from './history'
import { bothParties, contractToSee, kinds } from './kinds'
import type { AnyContract } from './model'

/** What an edit may change, each by its name and in words. */
type Wording = Record<string, string | number | undefined>

/** Makes an edit, and notes on the contract what it has changed. */
export function editNoted(
  { store, me }: Context,
  party: Party,
  contract: AnyContract,
  wording: () => Wording,
  edit: () => void,
): void {
  // Refused before the edit runs, so a void contract stays untouched.
  if (contract.ended?.how === 'void') fail('合同已作废，不可编辑')
  // The wording must read the live contract each time it is called. Values captured beforehand
  // would come out the same twice, and no note would be written.
  const before = wording()
  edit()
  const after = wording()
  // Names from both sides are needed, as a custom field may exist only before or only after.
  // Values are compared as they are printed, so two that read alike count as unchanged.
  const sentences = Object.keys({ ...before, ...after })
    .filter(name => orDash(before[name]) !== orDash(after[name]))
    .map(name => `将${name}「${orDash(before[name])}」修改为「${orDash(after[name])}」`)
  if (sentences.length) noteOnContract(store, party, contract, me.employee.empId, sentences.join('\n'))
}

/**
 * The contract must be visible before the marks are looked at. Without marks given, the party's
 * ordinary right to edit is asked for.
 */
function toEdit(context: Context, party: Party, id: string, marks: Mark[] = parties[party].rights.edit) {
  const contract = contractToSee(context, party, id)
  requireRight(context, marks)
  return { contract, details: kinds[party].detailsOf(contract) }
}

const handlersOf = (party: Party) => [
  answer(editContractInfo[party], (query, context) => {
    const { contract, details } = toEdit(context, party, query.id)
    const { contractNo, signType, internalComment, lableList = [] } = query
    const others = kinds[party].table(context.store).all()
    // A number must be unique within one company and one party. The contract itself is left out,
    // or saving it with its number unchanged would fail.
    if (others.some(other => other !== contract && other.tenantId === contract.tenantId && other.number === contractNo))
      fail('合同编号已存在')
    if (!getOptionLabel('contractTypeData', signType)) fail('请选择签约类型')
    const wording = () => ({
      合同编号: contract.number,
      签约类型: getOptionLabel('contractTypeData', details.signType),
      租客自助申请发票: details.isAllowApplyInvoice ? '允许' : '不允许',
      空置天数: details.vacantDay,
      交房日期: details.deliveryTime,
      合同标签: details.lableList?.join('、'),
      合同备注: details.internalComment,
    })
    const { isAllowApplyInvoice, vacantDay, rentalTypeList, deliveryTime } = query
    editNoted(context, party, contract, wording, () => {
      // An empty number keeps the present one.
      contract.number = contractNo || contract.number
      const own = party === 'owner' ? { rentalTypeList, deliveryTime } : { isAllowApplyInvoice, vacantDay }
      // A value that is undefined gets written too, so a field missing from the query is cleared,
      // not kept. Missing labels become an empty list.
      Object.assign(details, { signType, internalComment, lableList }, own)
    })
  }),

  answer(editContractAttachments[party], ({ id, fileIds = [], rmAnnexIdList = [] }, context) => {
    const { addFile, removeFile } = parties[party].rights
    const { contract, details } = toEdit(context, party, id, [...addFile, ...removeFile])
    const before = details.fileIds ?? []
    // Files already attached are no additions. With a and b attached, b and c sent and a to be
    // removed, only c is added and b and c remain. A file that is merely not sent stays.
    const added = fileIds.filter(fileId => !before.includes(fileId))
    // Adding and removing each need their own right, asked for only if the request really does so.
    if (added.length) requireRight(context, addFile)
    if (rmAnnexIdList.length) requireRight(context, removeFile)
    const wording = () => ({ 合同附件: `${details.fileIds?.length ?? 0}份` })
    editNoted(context, party, contract, wording, () => {
      details.fileIds = [...before.filter(fileId => !rmAnnexIdList.includes(fileId)), ...added]
    })
  }),

  answer(editContractExplanation[party], ({ id, addExplanation }, context) => {
    const { contract, details } = toEdit(context, party, id)
    const wording = () => ({ 补充说明: details.addExplanation })
    editNoted(context, party, contract, wording, () => (details.addExplanation = addExplanation))
  }),
]

export const editHandlers = [
  ...bothParties.flatMap(handlersOf),
  answer(saveBizSceneCustomField, ({ bizScene, bizId, customFieldConfigList = [] }, context) => {
    const party = bothParties.find(one => parties[one].bizScene === bizScene) ?? fail('不支持的业务场景')
    const { contract, details } = toEdit(context, party, bizId)
    const wording = () =>
      Object.fromEntries((details.customFieldConfigList ?? []).map(field => [field.name, customFieldText(field)]))
    // The list is replaced as a whole, so a field that isn't sent disappears and is noted as
    // changed to a blank.
    editNoted(context, party, contract, wording, () => (details.customFieldConfigList = customFieldConfigList))
  }),
]
