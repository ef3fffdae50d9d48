import { post } from '@/core/endpoint'
import type { Scope } from './scope'

/** For how many days rooms have stood empty. */
export type VacancyBucket = '7In' | '8To15' | '16To30' | '31To50' | '50Out'
export type RoomGroup = 'vacant' | 'rentAlready' | 'disposition'

/** Rates are percentages. */
export interface Vacancy {
  vacantRate: number
  vacantInfo: Record<'num' | `${'num' | 'rate'}${VacancyBucket}`, number>
  statInfo: Record<'num' | `${RoomGroup}${'Num' | 'Rate'}`, number>
}

export const getVacancy = post<Scope, Vacancy>('/app2b/da/house/stat_house_vacant_rate')
