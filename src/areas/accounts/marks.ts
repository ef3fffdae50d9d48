/**
 * Lists this area's marks and adds their literal names to the shared `AreaMarks` type.
 */
export const marks = ['mk_address_book_emp_info', 'mk_set_company_rzqy'] as const

declare module '@/core/marks' {
  interface AreaMarks {
    accounts: typeof marks
  }
}
