import type { PictureGroup } from '@/areas/houses/api/pictures'
import { Library, PLATFORM_TENANT } from '@/areas/houses/codes'
import { nameOf, pictureHouseTypes, pictureLayouts } from '@/areas/houses/rules/options'
import { session } from '@/core/session'
import { buildSettings } from '@/core/settings'

/** Everybody keeps the company's pictures; the platform's only a few of its own accounts. The back end has the last word. */
export function mayKeep(type: number): boolean {
  const { authCode, phone = '' } = session.employee.value ?? {}
  return type === Library.company || (authCode === PLATFORM_TENANT && buildSettings.libraryKeepers.includes(phone))
}

export const captionOf = ({ houseType, rooms, lableList = [] }: PictureGroup): string =>
  [nameOf(pictureHouseTypes, houseType), nameOf(pictureLayouts, rooms), ...lableList].filter(Boolean).join(' · ')
