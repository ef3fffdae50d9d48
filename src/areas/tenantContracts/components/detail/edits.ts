/*
 * Lets staff change single parts of a saved tenant contract. Three of the edits copy what they
 * need from the record into a reactive model, describe the inputs as columns over that model, and
 * hand both to `EditPopup` with a `save` closure that reads the model only when it is called. The
 * invoice edit opens a page instead and gives it the data and a `save` of its own. The first three
 * never write to the record, so whoever shows it has to bring it up to date after a save.
 */
import { reactive } from 'vue'
import { chooseEmployee } from '@/areas/people/flows/staff'
import type { Column } from '@/components/configured/columns'
import { openPopup } from '@/components/overlay/dialogs'
import { pickDepartment } from '@/components/pickers/pick'
import { update, withEmptied } from '@/core/copy'
import { formatDate } from '@/core/date'
import { dictionary } from '@/core/dictionaries'
import { getDictOptions } from '@/core/dictionaryOptions'
import { toast } from '@/core/feedback'
import { open } from '@/core/navigation'
import { okReply } from '@/core/request'
import { editContractCommission, editPredictTime, editSignInfo, saveInvoiceInfo } from '../../api/edits'
import type { ContractRecord, ContractView, InvoiceInfo } from '../../api/record'
import type { ContractFields } from '../../rules/fields'
import { isLet } from '../../rules/menu'
import { contactPhone } from '../../rules/record'
import EditPopup from './EditPopup.vue'

// The small edits of a contract's detail. Each answers true once it is saved.

export async function editSigning(contract: ContractRecord) {
  const { id, deptId, deptName, maintainerId, maintainerName, signEmpId, signEmpName } = contract
  const { assistEmpId, assistEmpName, transactionChannel } = contract
  const model = reactive({
    ...{ deptId, deptName, maintainerId, maintainerName, signEmpId, signEmpName, assistEmpId, assistEmpName },
    transactionChannel,
    signTime: contract.signTime,
  })
  // One role names both keys: `signEmp` stands for `signEmpId` and `signEmpName`. A new role
  // therefore needs both in the model, or its row has no text to show. Only the signer is
  // required.
  const employee = (role: 'maintainer' | 'signEmp' | 'assistEmp', name: string): Column<typeof model> => ({
    prop: `${role}Id`,
    name,
    type: 'link',
    required: role === 'signEmp',
    text: () => model[`${role}Name`],
    async click() {
      // Without a choice the model stays as it was. Id and name are replaced together, since the
      // row shows the name while the save sends the id.
      const chosen = await chooseEmployee({ resMark: 'mk_contract_renter' })
      if (chosen) update(model, { [`${role}Id`]: chosen.id, [`${role}Name`]: chosen.name })
    },
  })
  async function chooseDepartment() {
    const picked = { id: model.deptId, name: model.deptName, type: 'dept' } as const
    const chosen = await pickDepartment({ resMark: ['mk_contract_renter'], picked })
    if (chosen) update(model, { deptId: chosen.id, deptName: chosen.name })
  }
  const channels = await getDictOptions(dictionary.transactionChannel)
  // The channel is locked unless `isLet` accepts `contractStatus`; a record that lacks this one is
  // judged by its `status`.
  const columns: Column<typeof model>[] = [
    {
      prop: 'deptId',
      name: '所属门店',
      type: 'link',
      required: true,
      text: () => model.deptName,
      click: chooseDepartment,
    },
    { prop: 'signTime', name: '签约时间', type: 'date', asTime: true, required: true },
    employee('signEmp', '签约人'),
    employee('assistEmp', '签约协助人'),
    employee('maintainer', '维护人'),
    {
      prop: 'transactionChannel',
      name: '成交渠道',
      type: 'picker',
      options: channels,
      disabled: !isLet({ status: contract.contractStatus ?? contract.status }),
    },
  ]
  function save() {
    // The names stay behind: they are in the model only for the rows to show, and the request
    // carries ids.
    const { deptId, maintainerId, signEmpId, assistEmpId, signTime, transactionChannel } = model
    // The gateway takes the whole of it, the expected leaving too.
    const predictEndTime = formatDate(contract.predictEndTime) || undefined
    return editSignInfo({
      id,
      ...{ deptId, maintainerId, signEmpId, assistEmpId, signTime, transactionChannel, predictEndTime },
    })
  }
  return openPopup(EditPopup, { title: '编辑签约信息', model, columns, save })
}

export function editExpectedDays({ id, predictBeginTime, predictEndTime }: ContractRecord) {
  const model = reactive({ predictBeginTime: formatDate(predictBeginTime), predictEndTime: formatDate(predictEndTime) })
  const columns: Column<typeof model>[] = [
    { prop: 'predictBeginTime', name: '预计入住日期', type: 'date' },
    {
      prop: 'predictEndTime',
      name: '预计离房日期',
      type: 'date',
      start: () => model.predictBeginTime || undefined,
      // Both days are text with the year first, so comparing them as text follows the calendar:
      // "2024-03-09" comes before "2024-03-10". The same day passes, and so does any day while no
      // begin is set.
      check: day => (day < model.predictBeginTime ? '预计离房日期不能早于预计入住日期' : ''),
    },
  ]
  const save = () =>
    editPredictTime({
      id,
      predictBeginTime: model.predictBeginTime || undefined,
      predictEndTime: model.predictEndTime || undefined,
    })
  return openPopup(EditPopup, { title: '预计入离日期', model, columns, save })
}

export function editCommission({ id, settledCommission, innerCommission }: ContractRecord) {
  // A view may keep both back: they are only taken away when staff say so.
  const model = reactive({ isSettled: 1, settledCommission, innerCommission })
  // The settled amount is shown, and so asked for, only while the toggle is on; the internal
  // commission doesn't depend on it.
  const columns: Column<typeof model>[] = [
    { prop: 'isSettled', name: '已结佣', type: 'toggle' },
    { prop: 'settledCommission', name: '已结佣金', type: 'money', required: true, isShow: () => model.isSettled },
    { prop: 'innerCommission', name: '内部佣金', type: 'number', unit: '%', limits: { max: 100 } },
  ]
  // An empty string takes an amount away, while undefined leaves it out of the request. Switching
  // the toggle off sends '' for the settled commission. An internal commission of 5 that is
  // cleared goes as '', but one that the view never told and nobody filled in stays undefined.
  // `??` keeps a 0 as a real amount.
  const save = () =>
    editContractCommission({
      contractIdList: [id],
      settledCommission: (model.isSettled ? model.settledCommission : undefined) ?? '',
      innerCommission: model.innerCommission ?? (innerCommission === undefined ? undefined : ''),
    })
  return openPopup(EditPopup, { title: '编辑佣金', model, columns, save, done: '修改成功' })
}

export function editInvoice({ renterContractViewDTO: contract, contractSigner }: ContractView, fields: ContractFields) {
  async function save(invoice: InvoiceInfo) {
    const reply = await okReply(
      saveInvoiceInfo({ ...withEmptied(invoice, contract.invoiceInfo), contractId: contract.id }),
    )
    if (reply) toast('保存成功')
    // The page learns from this whether the save went through: without a good reply there is no
    // toast and it gets false.
    return !!reply
  }
  const { customerType } = contractSigner
  const input = { invoice: contract.invoiceInfo, phone: contactPhone(contractSigner), settings: fields.invoice }
  return open('pages/contract/tenant/addInvoiceInfo', {}, { ...input, customerType, save })
}
