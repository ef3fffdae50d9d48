/*
 * Runs the form that adds one bill or a batch of them. `chosen` holds what people entered and is
 * handed to the draft, while `form` adds proposals for the target, department and keeper that
 * nobody has chosen. Choosing a party may load contracts and take one as the target, which in turn
 * decides the payer and teaches the form new names. On submit the form is checked, `whole` joins
 * it with the payer, the advance and the payment, and one of two savers sends the result.
 */
import { computed, reactive } from 'vue'
import type { Payer } from '@/areas/bills/api/bills'
import { addBillRequest, batchAddBills } from '@/areas/bills/api/editing'
import { BillParty, partyNames } from '@/areas/bills/codes'
import { canBeBatch, isOfPerson, newTerms, toAddRequest, type AddingForm } from '@/areas/bills/rules/adding'
import { addingMarks, defaultParty } from '@/areas/bills/rules/parties'
import { newPayer, payerLayout } from '@/areas/bills/rules/payee'
import type { BillTarget } from '@/areas/bills/rules/targets'
import { paymentOf } from '@/areas/fees/flows/paymentOf'
import { usePayee } from '@/areas/people/flows/usePayee'
import type { Held } from '@/areas/people/flows/usePerson'
import { useChoices, type Choices } from '@/components/form/useChoices'
import { useDraft } from '@/components/form/useDraft'
import { useForm, type FormRules } from '@/components/form/useForm'
import { useSubmit } from '@/components/form/useSubmit'
import { notice, openPopup } from '@/components/overlay/dialogs'
import { update } from '@/core/copy'
import { getNowDay } from '@/core/date'
import { toast } from '@/core/feedback'
import { open, useScreen } from '@/core/navigation'
import { okReply } from '@/core/request'
import { hasMark, session } from '@/core/session'
import { buildSettings } from '@/core/settings'
import BatchProgress from './BatchProgress.vue'
import { chooseContract, runningContracts, searchTarget } from './targets'
import { useAdvance, type AdvanceChoices } from './useAdvance'

/** The kinds that have a target: what its row is called, and what is said without one. */
export const targetWords: Partial<Record<BillParty, [label: string, missing: string]>> = {
  [BillParty.house]: ['房源地址', '请输入房源地址！'],
  [BillParty.tenant]: ['租客信息', '请输入租客信息！'],
  [BillParty.owner]: ['业主信息', '请输入业主信息！'],
  [BillParty.checkIn]: ['入住信息', '请输入入住信息！'],
  [BillParty.project]: ['项目', '请选择项目！'],
}

/**
 * Values of `type` in the query that settle the first party; with any other, and no house id, the
 * default party is used.
 */
const recordParties: Record<string, BillParty> = {
  tenantFul: BillParty.tenant,
  ownerFul: BillParty.owner,
  checkinFul: BillParty.checkIn,
}

type Keepers = Pick<AddingForm, 'deptId' | 'maintainerId'>
type Proposed = Keepers & Pick<AddingForm, 'target' | 'batch' | 'batchIds'>
/**
 * The names are left out because they are looked up by id on saving, and the advance and the payer
 * because they have another shape while they are edited.
 */
type Acts = Omit<AddingForm, keyof Proposed | 'deptName' | 'maintainerName' | 'advance' | 'payer'> & {
  advance: AdvanceChoices
  /** Who pays, by the name that was typed in as the target. */
  payers: Record<string, Held<Payer>>
}

export function useAdding() {
  const { query, input, finish, redirect } = useScreen<'pages/bill/addBill'>()
  // Begun there again, the form has the house or the contract, which are lost with a reload, and what was typed.
  if (query.houseId || recordParties[query.type ?? '']) useScreen<'pages/bill/addBill'>({ needsInput: true })
  const { house } = input ?? {}
  // With the flag set, these two are passed over in the search for a default party; a party
  // settled by the query isn't affected.
  const passedOver = buildSettings.addBillFilterFlag ? [BillParty.house, BillParty.other] : []
  const firstParty = query.houseId
    ? BillParty.house
    : (recordParties[query.type ?? ''] ?? defaultParty(session.marks.value, passedOver))
  const me = session.employee.value
  // The employee's own department is proposed only while it is enabled; otherwise the id stays
  // empty.
  const mine = { deptId: (me?.deptIsEnable === 1 && me.deptId) || '', maintainerId: me?.empId ?? '' }
  /** What departments and employees are called, by their ids: many records name them by these alone. */
  const names = reactive<Record<string, string>>({})
  function learnNames({ deptId, deptName, maintainerId, maintainerName }: Partial<BillTarget> = {}) {
    // Without an id it would be shown as chosen, and wouldn't count.
    if (deptId && deptName) names[deptId] = deptName
    if (maintainerId && maintainerName) names[maintainerId] = maintainerName
  }
  learnNames({ ...mine, deptName: me?.deptName, maintainerName: me?.name })

  // The payer under the empty name must be there from the start: `typedTarget` gives '' until a
  // name is typed, and `payer` reads that entry without checking it.
  const chosen = reactive<Acts & Partial<Proposed>>({
    bizType: firstParty,
    isBatch: false,
    payers: { '': { typed: {} } },
    feeInfoList: [],
    terms: newTerms(getNowDay()),
    files: [],
    payInfo: {},
    advance: { isOn: false, bizType: BillParty.tenant, targets: {}, terms: newTerms(getNowDay()) },
  })
  const firstTarget = house ?? input?.target
  learnNames(firstTarget)
  // Drafts are kept apart by the house id, or else the first target's `bizId`, and by `type`.
  useDraft(`newBill/${query.houseId ?? firstTarget?.bizId ?? ''}/${query.type ?? ''}`, chosen)

  const isOfHouse = (party: BillParty) => !!house && (party === BillParty.tenant || party === BillParty.owner)
  // The house whose keeper is proposed: the target itself for a house bill, the house the form
  // began with for its tenant or owner, and none for the other parties.
  const keptHouse = () => (form.bizType === BillParty.house ? form.target : isOfHouse(form.bizType) ? house : undefined)
  const ofParty = (): BillParty => form.bizType
  // A bill stays with its target's department, and is kept by whoever keeps the house, else by the one who adds it.
  const choices: Choices<Acts, Proposed> = useChoices<Acts, Proposed>(
    chosen,
    {
      // The first target is proposed to the party it came with alone, so another party begins
      // without one.
      target: () => (form.bizType === firstParty ? firstTarget : undefined),
      batch: () => [],
      batchIds: () => [],
      deptId: () => form.target?.deptId || mine.deptId,
      maintainerId: () => keptHouse()?.maintainerId || mine.maintainerId,
    },
    {
      per: {
        ...{ target: ofParty, batch: ofParty, batchIds: ofParty },
        deptId: () => [form.bizType, form.target?.deptId],
        maintainerId: () => [form.bizType, keptHouse()?.maintainerId],
      },
    },
  )
  const form = choices.form
  // A name counts as typed only if the party is a person and the target has no `bizId`; a record
  // that was picked gives ''.
  const typedTarget = () => (isOfPerson(form.bizType) && !form.target?.bizId && form.target?.name) || ''
  /** Whoever was typed in as the target pays as well. */
  const payer = computed(() => {
    const payerName = typedTarget()
    return usePayee<Payer>(chosen.payers[payerName]!, payerLayout, () => ({ ...newPayer(), payerName }))
  })
  const advance = useAdvance(chosen.advance, () => form.target)

  function take(target: BillTarget | undefined) {
    form.target = target
    // This has to follow the new target, which `typedTarget` reads from the form. An entry that
    // exists is kept: after typing A, then B, then A again, the payer details entered for A are
    // back.
    chosen.payers[typedTarget()] ??= { typed: {} }
    learnNames(target)
  }

  async function chooseParty(party: BillParty) {
    if (party === form.bizType) return
    if (!hasMark(addingMarks.get(party)!))
      return notice({ icon: 'warning', title: `暂无添加${partyNames[party]}账单的权限`, tips: '请联系管理员开通' })
    // Batch mode outlasts the change only if the new party can be billed in batches.
    update(form, { bizType: party, isBatch: form.isBatch && canBeBatch(party) })
    // They may have left before the contracts had come.
    if (form.target || !isOfHouse(party)) return
    const contracts = await runningContracts(house!, party)
    // Somebody may have switched again during the request; contracts of the party they left must
    // not become the target.
    if (form.bizType !== party) return
    // Several contracts are put up for choice and a single one is taken at once; with none, the
    // target stays empty.
    if (contracts.length > 1) await chooseTarget()
    else take(contracts[0])
  }

  async function chooseTarget() {
    // In here `chosen` means the rows of the batch and hides the form's state of the same name.
    const { bizType, isBatch, batch: chosen } = form
    if (isBatch) {
      const choice = await open('pages/bill/houseListAddress', {}, { bizType, chosen })
      return void (choice && update(form, { batch: choice.rows, batchIds: choice.ids }))
    }
    const target = await (isOfHouse(bizType) ? chooseContract(house!, bizType) : searchTarget(bizType, form.target))
    if (target) take(target)
  }

  const { check } = useForm(form, (): FormRules<Acts & Proposed> => {
    // A party without an entry in `targetWords` needs no target, so no rule is made for it.
    const [, missing] = targetWords[form.bizType] ?? []
    return [
      ...(missing ? [{ field: form.isBatch ? 'batch' : 'target', message: missing } as const] : []),
      { section: 'payer' },
      { field: 'feeInfoList', message: '费用信息不能为空！' },
    ]
  })

  // Later spreads win over the plain form. An id whose name was never learnt is sent with an empty
  // name.
  const whole = ({ deptId, maintainerId }: Keepers = form): AddingForm => ({
    ...form,
    ...{ deptId, maintainerId, deptName: names[deptId] ?? '', maintainerName: names[maintainerId] ?? '' },
    ...{
      payer: payer.value.form,
      advance: { ...advance.form, target: advance.target },
      payInfo: paymentOf(form.payInfo),
    },
  })

  async function saveBatch(): Promise<boolean> {
    // Whoever keeps the single target, or was chosen for it, isn't shown with a batch.
    const reply = await okReply(batchAddBills(toAddRequest(whole(mine))))
    const [id, count, kind] = [reply?.data?.id, form.batch.length, partyNames[form.bizType]]
    // Only a reply with an id has progress to show; one without it still counts as saved.
    if (id) await openPopup(BatchProgress, { id, count, kind })
    else if (reply) toast(`正在保存${count}个${kind}账单，请稍后查看`)
    return !!reply
  }

  async function saveOne(): Promise<boolean> {
    const reply = await okReply(addBillRequest(toAddRequest(whole())))
    if (reply) toast(reply.data?.auditFlag ? '账单已提交，等待审批' : '添加账单成功')
    return !!reply
  }

  const { busy, submit } = useSubmit(async () => {
    // Nothing is sent until the check passes, and a failed save returns false before the page is
    // left.
    if (!check() || !(await (form.isBatch ? saveBatch() : saveOne()))) return false
    // A form opened for a type or a house hands `true` back to where it came from; any other goes
    // on to the bill list.
    if (query.type || query.houseId) finish(true)
    else void redirect('pages/bill/index')
    return true
  })

  return { form, payer, advance, names, offersBatch: !firstTarget, chooseParty, chooseTarget, busy, submit }
}
