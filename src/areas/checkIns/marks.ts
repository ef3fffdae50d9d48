/**
 * Keeps a list of string keys as exact literal types, so that other modules can be typed against
 * these very strings.
 */
export const marks = [
  'mk_house_chec_in_bjtzrxx',
  'mk_house_chec_in_blrz',
  'mk_house_chec_in_ck',
  'mk_house_chec_in_ckrzrdh',
  'mk_house_chec_in_hf',
  'mk_house_chec_in_msfbj',
  'mk_house_chec_in_sc',
  'mk_house_chec_in_tf',
  'mk_house_chec_in_tfhy',
  'mk_house_chec_in_xrz',
  'mk_house_chec_in_yqpj',
  'mk_house_chec_in_yqqz',
  'mk_house_chec_in_yqtfqr',
  'mk_house_chec_in_znsbkh',
  'mk_house_chec_in_zwwx',
  'mk_house_check_in',
] as const

/**
 * Declaration merging adds the list's type to an interface declared elsewhere.
 */
declare module '@/core/marks' {
  interface AreaMarks {
    checkIns: typeof marks
  }
}
