/*
 * Carries out what staff choose to do with a reservation. `operateReservation` first asks
 * `orderRefusal` whether the operation may run, then calls its entry in `actions`. An entry opens
 * a page or popup, sends a request, mostly after a dialog, or hands over to the approval flows.
 * Longer ones, such as signing or changing the house, have functions of their own above the table,
 * and the invitations come from the neighbouring module.
 */
import { AuditScene } from '@/areas/approvals/codes'
import { beginResubmission, performHere } from '@/areas/approvals/flows/perform'
import { resubmitRouteByScene } from '@/areas/approvals/flows/resubmitPlaces'
import { menuActions } from '@/areas/approvals/flows/useApproval'
import type { ApprovalOperation } from '@/areas/approvals/rules/audit'
import { bizView } from '@/areas/bills/api/bills'
import { restrictionOf } from '@/areas/bills/rules/billOperations'
import { chooseEmployee } from '@/areas/people/flows/staff'
import { ownersAllowTenants } from '@/areas/tenantContracts/flows/guards'
import { lazy } from '@/components/common/lazy'
import { askReason, confirm, notice, openPopup } from '@/components/overlay/dialogs'
import { chooseRecord } from '@/components/pickers/chooseRecord'
import { emitEvent } from '@/core/events'
import { toast } from '@/core/feedback'
import { formatRent } from '@/core/money'
import { open } from '@/core/navigation'
import { okReply } from '@/core/request'
import { hasMark } from '@/core/session'
import {
  cancelSigning,
  changeReservedHouse,
  checkRestoreAndSign,
  deleteReservation,
  editReservation,
  restoreDeposit,
  type BookRecord,
} from '../api'
import { orderRefusal, type BookingOperation } from '../rules/menu'
import { DEPOSIT_UNDER_APPROVAL } from '../rules/record'
import { acceptsDeposit } from './pickReservation'
import { inviteToPay, inviteToSign, personOf, showDepositCode, succeeds } from './invitations'

const AppendDepositPopup = lazy(() => import('../components/AppendDepositPopup.vue'))

/**
 * The whole record goes along as the page's input. `restore` adds `isRevertSign: 1` for a contract
 * that is to restore the deposit too; `sign` leaves it out.
 */
const openContractForm = (reservation: BookRecord & { isRevertSign?: 1 }) =>
  open('pages/contract/tenant/addTenantContract', { type: 'reserveFul' }, { reservation })

async function sign(record: BookRecord) {
  if (!record.houseId) return toast('请先关联房源')
  // Only one check runs. With a payment under approval the user has to accept what that means for
  // the deduction; otherwise the question goes to `ownersAllowTenants`, by `houseId` where
  // `housePid` is empty.
  const goesOn = record.billFlowAuditStatus
    ? await acceptsDeposit(record)
    : await ownersAllowTenants(record.housePid || record.houseId)
  if (goesOn) await openContractForm(record)
}

async function changeHouse({ id, houseAddress: fullAddress, agreePrice }: BookRecord) {
  const house = await open('pages/reserve/associated', { fullAddress, changeType: 'changeReserveOperate' })
  if (!house) return
  const { actualPrice } = house
  const booked = house.bookName ? `\n新房源已有${house.bookName}的预定` : ''
  // Warns only when both rents are known and differ: 280000 agreed against 300000 for the new
  // house adds the line, while equal rents or a missing one add nothing.
  const rents =
    agreePrice && actualPrice && agreePrice !== actualPrice
      ? `\n新房源租金${formatRent(actualPrice)}，预定约定的租金为${formatRent(agreePrice)}，请核对是否仍适用`
      : ''
  const isChanged = await confirm({
    title: '确定变更预定房源吗？',
    tips: `原房源：${fullAddress}\n新房源：${house.fullAddress}${booked}${rents}`,
    submit: () => succeeds(changeReservedHouse({ id, houseId: house.houseId }), '更变成功'),
  })
  // Both houses stand otherwise now.
  if (isChanged) emitEvent('globalRefresh')
}

/**
 * The first choice restores at once. The second only has the server check that it may go on, and
 * leaves the restoring to the saving of the contract. Closing the chooser does nothing.
 */
async function restore(record: BookRecord) {
  const { id } = record
  const way = await chooseRecord({
    title: '还原定金',
    tips: personOf(record),
    choices: [
      { value: 'restore', title: '仅还原定金', lines: ['撤销退定，预定恢复为待入住'] },
      {
        value: 'sign',
        title: '还原定金并签约',
        lines: ['保存合同时还原，定金抵扣合同账单'],
        refusal: hasMark('mk_contract_tenant_tjdfyht') ? '' : '暂无签约权限',
      },
    ],
  })
  if (way === 'restore') await succeeds(restoreDeposit({ id }), '还原定金成功')
  else if (way && (await okReply(checkRestoreAndSign({ id })))) await openContractForm({ ...record, isRevertSign: 1 })
}

/**
 * Stands outside `actions`, so `orderRefusal` isn't asked. Id and name are sent together to keep
 * the two in step, and leaving the picker without a choice changes nothing.
 */
export async function changeHandler({ id }: BookRecord): Promise<void> {
  const employee = await chooseEmployee({ resMark: 'mk_house_book' })
  if (employee) await succeeds(editReservation({ id, signEmpId: employee.id, signEmpName: employee.name }))
}

/**
 * `resubmit` alone uses `returnPageNum`. The result is awaited, but it matters only for `delete`.
 */
type Action = (record: BookRecord, returnPageNum?: number) => unknown

/**
 * Builds the four approval entries, which differ only in the operation: `decide('undo')` gives an
 * action that runs `menuActions.undo` on the record's approval.
 */
const decide =
  (operation: ApprovalOperation): Action =>
  ({ auditInstanceId = '', auditEmpNameList }) =>
    performHere(menuActions[operation], { auditInstanceId, bizScene: AuditScene.reservation, auditEmpNameList })

/**
 * Being a full `Record`, the table doesn't compile until a new operation has its entry. The keys
 * are easily mixed up: `signature` invites the tenant to sign the reservation's agreement,
 * `signing` draws up the contract, and `reduction` restores a deposit.
 */
const actions: Record<BookingOperation, Action> = {
  tenantCollection: inviteToPay,
  collectionCode: showDepositCode,
  signature: inviteToSign,
  signing: sign,
  changeHouse,
  reduction: restore,
  // The bill may carry a restriction that forbids collecting, so it is read first. If it can't be
  // loaded there is no refusal, and the page opens all the same.
  async collection({ id, billId }) {
    const bill = (await okReply(bizView({ id: billId }, { silent: true })))?.data
    const refusal = bill && restrictionOf(bill)
    return refusal ? toast(refusal) : open('pages/reserve/handleBill', { id: billId, bizId: id })
  },
  invalid: ({ id }) => open('pages/reserve/obsolete', { id }),
  edit: ({ id }) => open('pages/reserve/editReserveInfo', { id }),
  // While a payment of the deposit is under approval, a notice takes the place of the page.
  retreat: ({ id, billFlowAuditStatus }) =>
    billFlowAuditStatus ? notice(DEPOSIT_UNDER_APPROVAL) : open('pages/reserve/cancel', { id }),
  checkIn: reservation => open('pages/checkin/addCheckin', { type: 'reserveFul' }, { reservation }),
  // The same page as in `changeHouse`, but with the reservation's id and without `changeType`;
  // nothing is saved from here afterwards.
  associated: ({ id, houseAddress }) => open('pages/reserve/associated', { id, fullAddress: houseAddress }),
  billInfo: ({ id }) => open('pages/reserve/detail', { id, tabSign: 'bill' }),
  append: record => openPopup(AppendDepositPopup, { record }),
  cancel: ({ id }) =>
    askReason({
      title: '取消签字',
      danger: '取消签字',
      recordId: id,
      cancelText: '返回',
      tips: '取消后，已发出的签署链接失效',
      input: { placeholder: '请输入取消原因' },
      submit: cancelSignReason => succeeds(cancelSigning({ id, cancelSignReason })),
    }),
  // The dialog's result has to be returned, since `operateReservation` reports `'deleted'` only
  // when it is truthy.
  delete: record =>
    confirm({
      icon: 'warning',
      title: `确定要删除「${personOf(record)}」的预定吗？`,
      tips: '删除后不可恢复，请谨慎操作',
      danger: '删除',
      submit: () => succeeds(deleteReservation({ id: record.id }), '删除成功'),
    }),
  resubmit: ({ id, auditInstanceId = '' }, returnPageNum) =>
    beginResubmission(
      auditInstanceId,
      resubmitRouteByScene({ bizId: id, bizScene: AuditScene.reservation }, returnPageNum),
    ),
  urge: decide('urge'),
  undo: decide('undo'),
  passedOk: decide('passedOk'),
  turnDown: decide('turnDown'),
}

/**
 * Carries out an entry of the detail's bar or of a house's menu. Afterwards the record is to be loaded anew, unless it was
 * deleted. What is submitted anew is another record: `returnPageNum` leads past the screen of the refused one.
 */
export async function operateReservation(
  type: BookingOperation,
  record: BookRecord,
  returnPageNum?: number,
): Promise<'deleted' | undefined> {
  const refusal = orderRefusal(type, record)
  if (refusal) return void toast(refusal)
  const result = await actions[type](record, returnPageNum)
  return type === 'delete' && result ? 'deleted' : undefined
}
