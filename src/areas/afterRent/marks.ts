/** Either will do to see the renewals that tenants ask for. */
export const renewalMarks = ['mk_room_extend_apply', 'mk_room_extend_apply_ck'] as const

/**
 * `applyOperations` composes four of these from a kind's stem, with the endings `_sqtg`, `_sqbh`,
 * `_zwwx` and `_sc`, so searching for a full name won't find that use. A kind added to
 * `applyKinds` needs its own four here, besides the marks for seeing it and carrying it out.
 */
export const marks = [
  ...renewalMarks,
  'mk_room_change_apply',
  'mk_room_change_apply_blhf',
  'mk_room_change_apply_sc',
  'mk_room_change_apply_sqbh',
  'mk_room_change_apply_sqtg',
  'mk_room_change_apply_zwwx',
  'mk_room_check_in_apply_ck',
  'mk_room_check_in_apply_cksqrdh',
  'mk_room_check_in_apply_sc',
  'mk_room_check_in_apply_sqbh',
  'mk_room_check_in_apply_sqtg',
  'mk_room_check_in_apply_zwwx',
  'mk_room_extend_apply_blxz',
  'mk_room_extend_apply_sc',
  'mk_room_extend_apply_sqbh',
  'mk_room_extend_apply_sqtg',
  'mk_room_extend_apply_zwwx',
  'mk_room_quit_apply',
  'mk_room_quit_apply_bltf',
  'mk_room_quit_apply_sc',
  'mk_room_quit_apply_sqbh',
  'mk_room_quit_apply_sqtg',
  'mk_room_quit_apply_zwwx',
  'mk_room_sublet_apply_blzz',
  'mk_room_sublet_apply_ck',
  'mk_room_sublet_apply_sc',
  'mk_room_sublet_apply_sqbh',
  'mk_room_sublet_apply_sqtg',
  'mk_room_sublet_apply_zwwx',
] as const

/**
 * `as const` above keeps each name as a literal, which is what this merged entry passes on.
 */
declare module '@/core/marks' {
  interface AreaMarks {
    afterRent: typeof marks
  }
}
