import { computed, reactive } from 'vue'
import { markWorkflowResubmitted } from '@/areas/approvals/flows/resubmission'
import { BillParty } from '@/areas/bills/codes'
import { accountOf } from '@/areas/bills/rules/payee'
import {
  addReimbursement,
  getReimbursementAuditView,
  reapplyReimbursement,
  type ClaimParties,
  type Expense,
} from '@/areas/payments/api/claims'
import { sending } from '@/areas/payments/flows/sending'
import { CLAIM_MODULE, CLAIM_NUMBER, claimFieldDefaults, partiesOf, toSentExpense } from '@/areas/payments/rules/claims'
import { useFieldConfig } from '@/components/configured/useFieldConfig'
import { isRestored, useKeptDraft } from '@/components/form/useDraft'
import { useForm } from '@/components/form/useForm'
import { useLookup } from '@/components/form/useLookup'
import { useSubmit } from '@/components/form/useSubmit'
import { useRecord } from '@/components/frame/useRecord'
import { uploadedIds } from '@/components/media/files'
import { bizNumberConfigVerifyIsOn } from '@/core/api/configuration'
import type { FileRecord } from '@/core/api/files'
import { update } from '@/core/copy'
import { emitEvent } from '@/core/events'
import { isRequired, presetOf } from '@/core/fieldConfig'
import { useScreen } from '@/core/navigation'
import { session } from '@/core/session'
import { takePayee } from './payee'

type Form = ClaimParties & { reimbursementNo: string; comment: string; fileList: FileRecord[]; feeInfoList: Expense[] }

/** A new claim of the signed-in employee's, or a stored one that is made again. */
export function useClaimForm() {
  const { query, finish } = useScreen<'pages/reimbursement/addReimbursement'>()
  const id = query.type === 'editIndex' ? query.id : undefined
  const me = session.employee.value
  const hasDepartment = !id && me?.deptIsEnable === 1
  const form = reactive<Form>({
    bizType: BillParty.employee,
    applyId: me?.empId ?? '',
    applyEmpName: me?.name ?? '',
    applyDeptId: hasDepartment ? me.deptId : '',
    applyDeptName: hasDepartment ? me.deptName : '',
    reimbursementNo: '',
    comment: '',
    fileList: [],
    feeInfoList: [],
  })
  const restore = useKeptDraft(`claim/${id ?? ''}`, form)
  if (!id) restore()
  if (hasDepartment && !isRestored(form)) void takePayee(form, { ...me, id: me.empId })

  const stored = id
    ? useRecord(
        () => getReimbursementAuditView({ id }),
        claim => {
          const { reimbursementNo, comment, fileList, feeInfoList } = claim
          update(form, partiesOf(claim), { reimbursementNo, comment, fileList, feeInfoList })
          restore()
        },
      )
    : undefined

  const numbering = useLookup(
    () => form.applyDeptId,
    deptId => (deptId ? bizNumberConfigVerifyIsOn({ deptId, mark: CLAIM_NUMBER }) : undefined),
  )
  let isPreset = !!id || isRestored(form)
  const deptId = () => (id && !stored?.data ? undefined : form.applyDeptId)
  const config = useFieldConfig(CLAIM_MODULE, deptId, claimFieldDefaults, {
    onLoad(fields) {
      form.payerIdType = presetOf(fields.receivePaymentIdType, form.payerIdType) as number | undefined
      // A department picked late brings its settings after the user has chosen.
      if (!isPreset && form.bizType === BillParty.employee) form.bizType = Number(fields.dimension.default) as BillParty
      isPreset = true
    },
  })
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
    const { fileList, feeInfoList, ...rest } = form
    const claim = {
      ...accountOf(rest),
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

  return { form, stored, config, isNumbered, busy, submit }
}
