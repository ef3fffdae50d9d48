/*
 * Joins the app and dashboard handlers into one area and gives the store the empty map for the
 * navigation bars.
 */
import type { UserAppConfig } from '@/areas/home/api/app'
import type { Area } from '../../area'
import { appHandlers } from './app'
import { dashboardHandlers } from './dashboard'

declare module '../../store' {
  interface Records {
    /** By employee. */
    tabBars: Map<string, UserAppConfig>
  }
}

export const home: Area = {
  records: () => ({ tabBars: new Map() }),
  handlers: [appHandlers, dashboardHandlers],
}
