import type { CodeOf } from '@/core/codes'

/** The document that a template is for. */
export const TemplateType = {
  tenantContract: 1,
  ownerContract: 2,
  reservation: 3,
  tenantQuit: 4,
  checkIn: 5,
  checkOut: 6,
  ownerQuit: 7,
  supplement: 10,
} as const
export type TemplateType = CodeOf<typeof TemplateType>

/** What somebody is invited to sign, confirm or pay. */
export const InvitationType = {
  tenantContract: 1,
  ownerContract: 2,
  reservation: 3,
  delivery: 4,
  tenantQuit: 5,
  ownerQuit: 21,
  checkOut: 61,
  bill: 100,
} as const
export type InvitationType = CodeOf<typeof InvitationType>
