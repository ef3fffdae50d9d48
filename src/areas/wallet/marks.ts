/**
 * Lists the wallet area's marks and registers their literal types in `AreaMarks`.
 */
export const marks = ['mk_wallet_ck', 'mk_wallet_edit_jylsbz', 'mk_wallet_ktqb', 'mk_wallet_qbgl'] as const

declare module '@/core/marks' {
  interface AreaMarks {
    wallet: typeof marks
  }
}
