import type { FormRule } from '@/components/form/useForm'
import type { FileRecord } from '@/core/api/files'
import { isRequired, isShown, type FieldSetting } from '@/core/fieldConfig'

export type PhotoSlot = 'front' | 'back' | 'held' | 'halfLength' | 'oneInch' | 'licence' | 'others'

/** Somebody's papers; only `others` takes more than one file. */
export type IdentityPhotos = Partial<Record<PhotoSlot, FileRecord[]>>

/** The slots that somebody has, and the `subBizType` under which the file store keeps each. */
export interface PhotoScheme {
  bizType: number
  slots: Partial<Record<PhotoSlot, number>>
  /** The file store may make the pictures smaller; elsewhere their small print stays legible. */
  isCompressed?: boolean
}

export const photoSchemes = {
  person: { bizType: 2, slots: { front: 1, back: 2, held: 6, others: 4 } },
  coResident: { bizType: 2, slots: { front: 1, back: 2, held: 6, halfLength: 15, oneInch: 16, others: 4 } },
  enterprise: { bizType: 2, slots: { licence: 8, others: 4 } },
  /** Who signs for an enterprise, on a contract. */
  principal: { bizType: 2, slots: { front: 11, back: 12, held: 13, others: 14 } },
  /** The same person in the enterprise's own record. */
  storedPrincipal: { bizType: 2, slots: { front: 1, back: 2, held: 3, others: 4 } },
  reservation: { bizType: 12, slots: { front: 3, back: 4, held: 5, others: 6 } },
} satisfies Record<string, PhotoScheme>

const slots = [
  { slot: 'front', label: '身份证人像面', setting: 'idzhengPng' },
  { slot: 'back', label: '身份证国徽面', setting: 'idfanPng' },
  { slot: 'held', label: '手持身份证', setting: 'shouidPng' },
  { slot: 'halfLength', label: '半身人像照', setting: 'halfIdCard' },
  { slot: 'oneInch', label: '一寸照片', setting: 'onePhoto' },
  { slot: 'licence', label: '统一社会信用代码', setting: 'businessLicensePng' },
  { slot: 'others', label: '其他证件', setting: 'otherPng' },
] as const

export const photoSlots: readonly PhotoSlot[] = slots.map(({ slot }) => slot)

/** The company's settings for the slots, as they stand in a form's group of settings. */
export type PhotoSettings = Partial<Record<(typeof slots)[number]['setting'], FieldSetting>>

/** The slots on the screen, in their order. */
export const shownSlots = (scheme: PhotoScheme, settings: PhotoSettings = {}) =>
  slots
    .filter(({ slot, setting }) => slot in scheme.slots && isShown(settings[setting]))
    .map(({ slot, label, setting }) => ({ slot, label, required: isRequired(settings[setting]) }))

/** The rules for the photos in the field `field` of a form. */
export function photoRules<Form extends object>(
  field: keyof Form & string,
  scheme: PhotoScheme,
  settings?: PhotoSettings,
): FormRule<Form>[] {
  return shownSlots(scheme, settings)
    .filter(({ required }) => required)
    .map(({ slot, label }) => ({ field: `${field}.${slot}`, message: `请上传${label}` }))
}

/** A reservation's photos keep its codes in the contract or check-in that they went into. */
function slotOf({ bizType, subBizType }: FileRecord, scheme: PhotoScheme): PhotoSlot | undefined {
  const known: PhotoScheme[] = scheme.slots.front ? [scheme, photoSchemes.reservation] : [scheme]
  const { slots: codes = {} } = known.find(one => one.bizType === bizType) ?? {}
  return (Object.keys(codes) as PhotoSlot[]).find(slot => codes[slot] === subBizType)
}

/** Sorts stored files into slots; those of other kinds are left out. */
export const photosFromFiles = (files: readonly FileRecord[] | null | undefined, scheme: PhotoScheme): IdentityPhotos =>
  Object.fromEntries(
    shownSlots(scheme).map(({ slot }) => {
      const found = (files ?? []).filter(file => slotOf(file, scheme) === slot)
      return [slot, slot === 'others' ? found : found.slice(0, 1)]
    }),
  )

/** Papers that a form has no slot for; they stay as they are. */
export const otherFiles = (files: readonly FileRecord[] = [], scheme: PhotoScheme): FileRecord[] =>
  files.filter(file => !slotOf(file, scheme))

/** The files that a request carries, slot by slot, each under the scheme's own codes. */
export const photoFiles = (photos: IdentityPhotos, { bizType, slots }: PhotoScheme): FileRecord[] =>
  shownSlots({ bizType, slots }).flatMap(({ slot }) =>
    (photos[slot] ?? []).map(file => ({ ...file, bizType, subBizType: slots[slot] })),
  )

export const photoIds = (photos: IdentityPhotos, scheme: PhotoScheme): string[] =>
  photoFiles(photos, scheme).map(({ id }) => id)
