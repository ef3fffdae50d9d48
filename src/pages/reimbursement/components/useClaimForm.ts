import { computed, reactive } from 'vue'
import { markWorkflowResubmitted } from '@/areas/approvals/flows/resubmission'
import { accountOf, asPayer } from '@/areas/bills/rules/payee'
import {
  addReimbursement,
  getReimbursementAuditView,
  reapplyReimbursement,
  type ClaimRecord,
} from '@/areas/payments/api/claims'
import { sending } from '@/areas/payments/flows/sending'
import {
  CLAIM_MODULE,
  CLAIM_NUMBER,
  claimFieldDefaults,
  partiesOf,
  partyFields,
  toSentExpense,
} from '@/areas/payments/rules/claims'
import { useFieldConfig } from '@/components/configured/useFieldConfig'
import { proposeFrom, useChoices, type Choices } from '@/components/form/useChoices'
import { chosenIn } from '@/components/form/typed'
import { useDraft } from '@/components/form/useDraft'
import { useForm } from '@/components/form/useForm'
import { useLookup } from '@/components/form/useLookup'
import { useSubmit } from '@/components/form/useSubmit'
import { useRecord } from '@/components/frame/useRecord'
import { uploadedIds } from '@/components/media/files'
import { confirm } from '@/components/overlay/dialogs'
import { bizNumberConfigVerifyIsOn } from '@/core/api/configuration'
import { employeeViewInfo } from '@/core/api/staff'
import { pick } from '@/core/copy'
import { emitEvent } from '@/core/events'
import { isRequired } from '@/core/fieldConfig'
import { useScreen } from '@/core/navigation'
import { session } from '@/core/session'
import { useClaimParties, type EnteredParties } from './useClaimParties'

const ownFields = ['reimbursementNo', 'comment', 'fileList', 'feeInfoList'] as const
type Own = Pick<ClaimRecord, (typeof ownFields)[number]>

/** A new claim of the signed-in employee's, or a stored one that is made again. */
export function useClaimForm() {
  const { query, finish } = useScreen<'pages/reimbursement/addReimbursement'>()
  const id = query.type === 'editIndex' ? query.id : undefined
  const me = session.employee.value
  const hasDepartment = !id && me?.deptIsEnable === 1
  const chosen = reactive<EnteredParties & Partial<Own>>({
    ...{ parties: {}, payee: { typed: {} } },
    payeeId: hasDepartment ? me.empId : undefined,
  })
  useDraft(`claim/${id ?? ''}`, chosen)
  const stored = id ? useRecord(() => getReimbursementAuditView({ id })) : undefined

  const { form }: Choices<EnteredParties, Own> = useChoices(
    chosen,
    proposeFrom(
      ownFields,
      (): Own => stored?.data ?? { reimbursementNo: '', comment: '', fileList: [], feeInfoList: [] },
    ),
    // Typed before a department was chosen that numbers its claims, it could no longer be taken out.
    { isFixed: field => field === 'reimbursementNo' && isNumbered.value },
  )
  const first = {
    applyId: me?.empId ?? '',
    applyEmpName: me?.name ?? '',
    applyDeptId: hasDepartment ? me.deptId : '',
    applyDeptName: hasDepartment ? me.deptName : '',
  }
  const account = useLookup(
    () => (hasDepartment ? me.empId : ''),
    id => (id ? employeeViewInfo({ id }, { silent: true }) : undefined),
  )
  const { parties, payee, choosePayee } = useClaimParties(chosen, {
    own: () => (stored?.data ? partiesOf(stored.data) : first),
    paid: () => (stored ? (stored.data ?? {}) : asPayer(hasDepartment ? me : {}, account.value?.data)),
    settings: () => config.fieldsObj,
  })

  /** An applicant who is paid gives way to the next one. Whoever else is paid, or was entered, isn't changed unasked. */
  async function changeApplicant(former: string) {
    const { applyId: id, applyEmpName: name } = parties
    const { payerName } = payee
    const isEntered = (Object.keys(payee) as (keyof typeof payee)[]).some(field => chosenIn(payee, field) !== undefined)
    const follows = !isEntered && (!payerName || payerName === former)
    if (!follows && payerName === name) return
    const tips = `收款人仍为${payerName || '已填写的账号'}，是否改为申请人${name}？`
    if (follows || (await confirm({ title: '更换收款人', tips, confirmText: '更换', cancelText: '保留' })))
      await choosePayee({ id, name })
  }

  const numbering = useLookup(
    () => parties.applyDeptId,
    (deptId, options) => (deptId ? bizNumberConfigVerifyIsOn({ deptId, mark: CLAIM_NUMBER }, options) : undefined),
  )
  const deptId = () => (id && !stored?.data ? undefined : parties.applyDeptId)
  const config = useFieldConfig(CLAIM_MODULE, deptId, claimFieldDefaults)
  const isNumbered = computed(() => numbering.value?.data === 1)

  const { check } = useForm(form, () => [
    { section: 'parties' },
    { field: 'feeInfoList', message: '请添加费用项' },
    {
      field: 'reimbursementNo',
      message: '请输入报销编号',
      when: () => isRequired(config.fieldsObj.reimbursementNo) && !isNumbered.value,
    },
    { field: 'comment', message: '请输入报销备注', when: () => isRequired(config.fieldsObj.remark) },
    { field: 'fileList', message: '请上传报销凭证', when: () => isRequired(config.fieldsObj.voucher) },
  ])

  const send = sending(() => {
    const { reimbursementNo, comment, fileList, feeInfoList } = form
    const claim = {
      ...pick(parties, partyFields),
      ...accountOf({ ...payee }),
      reimbursementNo,
      comment,
      fileIdList: uploadedIds(fileList),
      feeInfoList: feeInfoList.map(toSentExpense),
    }
    return id ? reapplyReimbursement({ ...stored?.data, ...claim, id }) : addReimbursement(claim)
  }, '提交成功')

  const { busy, submit } = useSubmit(async () => {
    if (!check() || !(await send())) return false
    if (id) await markWorkflowResubmitted()
    const screens = Number(query.returnPageNum ?? 1)
    if (screens > 1) emitEvent('refreshApprovalList')
    finish(true, screens)
    return true
  })

  return { form, parties, payee, choosePayee, changeApplicant, stored, config, isNumbered, busy, submit }
}
