/**
 * Lists the marketing area's marks as literal strings and registers their type with the core, so
 * that the list alone defines both.
 */
export const marks = [
  'mk_extension_coupon_bj',
  'mk_extension_coupon_ck',
  'mk_extension_coupon_fx',
  'mk_extension_coupon_qy',
  'mk_extension_coupon_sc',
  'mk_extension_coupon_zwwx',
  'mk_extension_couponsymx_ck',
  'mk_extension_declareRecord',
  'mk_extension_marketing',
  'mk_extension_promotion',
  'mk_extension_promotion_lsjl',
  'mk_projectPreview_ck',
] as const

declare module '@/core/marks' {
  interface AreaMarks {
    marketing: typeof marks
  }
}
