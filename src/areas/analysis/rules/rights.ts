import type { Mark } from '@/core/marks'

/** Whoever may see one of the rankings' figures may see those of the whole business. */
export const companyFigures: Mark[] = ['mk_house_houseRanking_ckqys', 'mk_house_harvestRanking_ckqys']

/** By `Nature`: the right to open a ranking, and that to see its figures. */
export const rankingMarks = {
  1: { open: 'mk_house_harvestRanking_ck', figures: 'mk_house_harvestRanking_ckqys' },
  2: { open: 'mk_house_houseRanking_ck', figures: 'mk_house_houseRanking_ckqys' },
} as const satisfies Record<number, Record<string, Mark>>
