/*
 * Reads the company's photo rule for inspections, falling back to optional photos from any source.
 */
import { decision, ifOn, jsonOr } from '@/core/decision'
import { PhotoNeed, PhotoSource } from '../codes'

export interface PhotoRule {
  configType: number
  configMode: number
}

const noDemands: PhotoRule = { configType: PhotoNeed.none, configMode: PhotoSource.any }

export const inspectionPhotoRule = decision<PhotoRule>(
  'HOUSE',
  'HOUSE_INSPECTION',
  'HOUSE_INSPECTION_PHOTO_UPLOAD_MODE',
  decided => {
    // Defaults come first, so a partial setting replaces just the fields it names.
    const rule = { ...noDemands, ...(ifOn(decided) && jsonOr<Partial<PhotoRule>>({})(decided)) }
    return { configType: Number(rule.configType), configMode: Number(rule.configMode) }
  },
)
