// None of these is for looking alone: whoever may do one thing with the records sees their list.
export const agentPayMarks = [
  'mk_finance_payee_manage_change_card',
  'mk_finance_payee_manage_delete',
  'mk_finance_payee_manage_pay',
  'mk_finance_payee_manage_repay',
  'mk_finance_payee_manage_yqqr',
] as const
/**
 * Kept as a list of its own so that receipts can be checked apart from the other payments, and
 * spread into `marks` below.
 */
export const receiptMarks = [
  'mk_finance_receipt_sjgl_jjkj',
  'mk_finance_receipt_sjgl_qrkj',
  'mk_finance_receipt_sjgl_sc',
  'mk_finance_receipt_sjgl_zf',
] as const

/**
 * `as const` keeps each entry as its literal text; as plain strings, the type declared below
 * couldn't tell a misspelt mark from a real one.
 */
export const marks = [
  ...agentPayMarks,
  ...receiptMarks,

  'mk_payment_apply_ck',
  'mk_payment_apply_ckskrdh',
  'mk_payment_apply_cxfq',
  'mk_payment_apply_fqxsdf',
  'mk_payment_apply_sc',
  'mk_payment_apply_xgskrxx',
  'mk_payment_apply_xxyf',
  'mk_payment_apply_yulandayin',
  'mk_payment_apply_zwwx',

  'mk_fin_reimbursement',
  'mk_fin_reimbursement_ck',
  'mk_fin_reimbursement_cxsqbx',
  'mk_fin_reimbursement_jjbx',
  'mk_fin_reimbursement_sc',
  'mk_fin_reimbursement_tybx',
  'mk_fin_reimbursement_wcbx',
  'mk_fin_reimbursement_zf',
] as const

/**
 * Merges this area's marks into the core's interface. It exists for the compiler alone and
 * registers nothing at run time.
 */
declare module '@/core/marks' {
  interface AreaMarks {
    payments: typeof marks
  }
}
