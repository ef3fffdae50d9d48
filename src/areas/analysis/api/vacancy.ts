import { post } from '@/core/endpoint'
import type { Scope } from './scope'

/** Rooms by the days for which they have stood empty. What came to nothing may come as no number. */
const noneEmpty = {
  ...{ num: 0, num7In: 0, num8To15: 0, num16To30: 0, num31To50: 0, num50Out: 0 },
  ...{ rate7In: 0, rate8To15: 0, rate16To30: 0, rate31To50: 0, rate50Out: 0 },
}
const noRooms = {
  ...{ num: 0, vacantNum: 0, rentAlreadyNum: 0, dispositionNum: 0 },
  ...{ vacantRate: 0, rentAlreadyRate: 0, dispositionRate: 0 },
}

/** Rates are percentages. */
export interface Vacancy {
  vacantRate: number
  vacantInfo: typeof noneEmpty
  statInfo: typeof noRooms
}

export const getVacancy = post<Scope, Vacancy>('/app2b/da/house/stat_house_vacant_rate', {
  read: sent => ({
    ...sent,
    vacantInfo: { ...noneEmpty, ...sent.vacantInfo },
    statInfo: { ...noRooms, ...sent.statInfo },
  }),
})
