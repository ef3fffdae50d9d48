/**
 * Names the permission marks of goods and registers their literal types.
 */
export const marks = ['mk_assets_management_dp', 'mk_assets_management_tjwp'] as const

declare module '@/core/marks' {
  interface AreaMarks {
    goods: typeof marks
  }
}
