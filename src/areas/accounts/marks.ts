export const marks = ['mk_address_book_emp_info', 'mk_set_company_rzqy', 'mk_set_user_ckyhyx'] as const

declare module '@/core/marks' {
  interface AreaMarks {
    accounts: typeof marks
  }
}
