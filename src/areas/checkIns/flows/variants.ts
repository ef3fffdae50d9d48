import type { CheckInFee } from '@/areas/fees/api'
import type { Mark } from '@/core/marks'
import type { CheckInRecord } from '../api'
import type { CheckInFields } from '../rules/fields'
import { carriedOver, fromRecord, movedOn, settledBy, type CheckInForm } from '../rules/form'

/** What tells the forms of a registration apart. */
export interface CheckInVariant {
  title: string
  /** Who may fill it in. */
  marks: readonly Mark[]
  /** Of the check-in that is sent anew, or left; `beginTime` is the first day after that one. */
  takesOver: (
    record: CheckInRecord,
    fields: CheckInFields,
    beginTime: string,
    isDeposit: (fee: CheckInFee) => boolean,
  ) => Partial<CheckInForm>
  /** Somebody leaves another room for it. */
  isMove?: boolean
  /** They have applied for that, maybe without naming a house. The settings are those for the terms of a stay. */
  isApplied?: boolean
}

const registration = { title: '办理入住', marks: ['mk_house_chec_in_blrz'], takesOver: fromRecord } as const
const move = {
  title: '办理换房',
  marks: ['mk_house_chec_in_hf', 'mk_room_change_apply_blhf'],
  takesOver: movedOn,
  isMove: true,
} as const

export const checkInVariants = {
  new: registration,
  resubmit: { ...registration, title: '重新提交' },
  changeRoom: move,
  applied: {
    ...move,
    isApplied: true,
    takesOver: (record, fields) => ({ ...carriedOver(record, fields), ...settledBy(fields.terms!, record) }),
  },
} satisfies Record<string, CheckInVariant>

export type CheckInVariantName = keyof typeof checkInVariants
