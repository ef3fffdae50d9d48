/*
 * Gathers the handlers of the analysis, its seed and its empty records into one area for the
 * backend.
 */
import type { BenchmarkEntry } from '@/areas/analysis/api/indicators'
import type { Area } from '../../area'
import { achievementHandlers } from './achievements'
import { boardHandlers } from './board'
import { indicatorHandlers } from './indicators'
import { cashFlowHandlers } from './money'
import { vacancyHandlers } from './occupancy'
import { rankingHandlers } from './rankings'
import { seedAnalysis } from './seed'
import { targetHandlers, type Goals } from './targets'
import { tenantHandlers } from './tenants'

/**
 * Merged into the store's own interface, so that `store.analysis` has its type wherever the store
 * is used. It adds nothing at run time.
 */
declare module '../../store' {
  interface Records {
    /** Only what people have set; every figure is computed. Goals stand under their `goalKey`, benchmarks by company. */
    analysis: { goals: Map<string, Goals>; benchmarks: Map<string, BenchmarkEntry[]> }
  }
}

export const analysis: Area = {
  // A function, so that each call makes new maps instead of sharing one pair.
  records: () => ({ analysis: { goals: new Map(), benchmarks: new Map() } }),
  seed: seedAnalysis,
  handlers: [
    ...[indicatorHandlers, tenantHandlers, cashFlowHandlers, vacancyHandlers],
    ...[targetHandlers, rankingHandlers, achievementHandlers, boardHandlers],
  ],
}
