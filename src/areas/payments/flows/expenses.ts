// The lines of a claim, in the fee-line editor.
import { FeeDirection } from '@/areas/bills/codes'
import { amountColumn, periodColumns, subjectColumn } from '@/areas/fees/flows/columns'
import { addFeeLines, changeFeeLine, editFeeLines, type FeeEditor } from '@/areas/fees/flows/editor'
import { loadFieldConfig } from '@/components/configured/useFieldConfig'
import { confirm } from '@/components/overlay/dialogs'
import { update } from '@/core/copy'
import { formatDate, getNowDay } from '@/core/date'
import { isRequired } from '@/core/fieldConfig'
import { updateExpenses, type ClaimRecord, type Expense } from '../api/claims'
import { claimUploads } from '../codes'
import { CLAIM_MODULE, claimFieldDefaults, toSentExpense, withPeriod } from '../rules/claims'
import { sending } from './sending'

/** Undefined where the connection was lost, which the user has been told. */
async function expenseEditor(deptId: string): Promise<FeeEditor<Expense> | undefined> {
  // A rejected load becomes undefined, and the functions below then answer undefined without
  // opening the editor.
  const config = await loadFieldConfig(CLAIM_MODULE, deptId, claimFieldDefaults).catch(() => undefined)
  if (!config) return undefined
  const { fieldsObj } = config
  return {
    route: 'pages/reimbursement/addCost',
    titles: ['添加费用项', '编辑费用项', '编辑费用项'],
    addText: '继续添加费用项',
    keepsOne: true,
    subjects: { isTaxed: true },
    // Passes through `withPeriod` just as `onOpen` does, so new and stored lines get their period
    // by the same rule.
    newLine: () => withPeriod({ feeDirection: FeeDirection.receive, expendTime: getNowDay(), fileList: [] }),
    onOpen(line) {
      // The three dates are brought into one format because the date column compares them with
      // `===`. The same day written in two ways would pass for a period of its own.
      const { expendTime, beginTime, endTime } = withPeriod(line)
      update(line, {
        expendTime: formatDate(expendTime),
        beginTime: formatDate(beginTime),
        endTime: formatDate(endTime),
      })
    },
    // `day` is the date of spending as it was when the columns were built, which `cb` needs to
    // tell the old date from the new one in `line.expendTime`.
    columns: ({ expendTime: day }, context) => [
      subjectColumn(context, { name: '报销费用项', message: '请选择报销费用项' }),
      amountColumn<Expense>('originalMoney', {
        // Judges the amount held in the line and not the typed text; 0 and a missing amount both
        // bring the message.
        check: (_text, line) => (line.originalMoney ? undefined : '金额须大于0'),
      }),
      {
        prop: 'expendTime',
        name: '支出日期',
        type: 'date',
        required: true,
        message: '请选择支出日期',
        // A period of its own stays.
        cb(line) {
          // If the line was spent on the 1st and its period runs from the 1st to the 1st, choosing
          // the 3rd moves both ends to the 3rd. A period from the 1st to the 30th is left alone.
          if (line.beginTime === day && line.endTime === day)
            update(line, { beginTime: line.expendTime, endTime: line.expendTime })
        },
      },
      ...periodColumns<Expense>(['beginTime', 'endTime']),
      {
        prop: 'costDescription',
        name: '费用说明',
        type: 'textarea',
        maxlength: 200,
        required: isRequired(fieldsObj.costDescription),
        message: '请输入费用说明',
      },
      {
        prop: 'fileList',
        name: '报销附件',
        type: 'files',
        upload: claimUploads,
        required: isRequired(fieldsObj.reimbursementVoucher),
        message: '上传报销附件',
      },
    ],
  }
}

/**
 * Resolves to whether the lines were stored.
 */
type Save = (lines: Expense[]) => Promise<boolean>

/** Changes the line at `index`, or without one adds some; answers the new list. */
export async function editExpense(deptId: string, lines: readonly Expense[], index?: number, save?: Save) {
  const editor = await expenseEditor(deptId)
  if (!editor) return undefined
  // Compared with undefined because index 0 is a line too and would fail a test for truth.
  return index === undefined ? addFeeLines(editor, lines, save) : changeFeeLine(editor, lines, index, save)
}

// An approver's changes to a stored claim are saved at once.

const saving = ({ id }: ClaimRecord): Save =>
  sending(lines => updateExpenses({ reimbursementId: id, feeInfoList: lines.map(toSentExpense) }), '保存成功')

/**
 * Without an index it adds lines, as `editExpense` does, but each change goes out under the
 * claim's id.
 */
export const editStoredExpense = (claim: ClaimRecord, index?: number) =>
  editExpense(claim.applyDeptId, claim.feeInfoList, index, saving(claim))

/**
 * Opens the editor on the whole list, while `editStoredExpense` aims at one line or adds some.
 */
export async function editStoredExpenses(claim: ClaimRecord) {
  const editor = await expenseEditor(claim.applyDeptId)
  return editor && editFeeLines(editor, claim.feeInfoList, saving(claim))
}

/**
 * `index` has to be that of an existing line, as its name is read for the title.
 */
export const removeStoredExpense = (claim: ClaimRecord, index: number) =>
  confirm({
    title: `确定删除「${claim.feeInfoList[index]!.feeSubjectName}」吗？`,
    danger: '删除',
    // The request carries the lines that remain: index 1 of a, b, c sends a and c. `toSpliced`
    // makes a copy, so the claim at hand keeps its line if saving fails.
    submit: () => saving(claim)(claim.feeInfoList.toSpliced(index, 1)),
  })
