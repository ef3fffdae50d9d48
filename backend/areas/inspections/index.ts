/*
 * Bundles the inspection handlers, an empty data set and the seed into one area, and merges the
 * data's type into the store's `Records`. The seed is set to come after `houses`, because it takes
 * its rooms and buildings from there.
 */
import { PhotoNeed, PhotoSource } from '@/areas/inspections/codes'
import type { Area } from '../../area'
import { on } from '../../core/companySettings'
import { boardHandlers } from './board'
import { createInspectionData, type InspectionData } from './model'
import { recordHandlers } from './records'
import { seedInspections } from './seed'
import { taskHandlers } from './tasks'

declare module '../../store' {
  interface Records {
    inspections: InspectionData
  }
}

export const inspections: Area = {
  records: () => ({ inspections: createInspectionData() }),
  seed: seedInspections,
  seedAfter: ['houses'],
  configuration: {
    decisions: {
      HOUSE_INSPECTION_PHOTO_UPLOAD_MODE: on({ configType: PhotoNeed.abnormalItems, configMode: PhotoSource.any }),
    },
  },
  handlers: [boardHandlers, recordHandlers, taskHandlers],
}
