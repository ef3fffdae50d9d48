import type { Query } from './types'

/**
 * Routes that open another route's screen. Messages, links and older parts of
 * the business know these names; `query` holds what tells the twins apart.
 */
export const aliases: Record<string, { route: string; query?: Query }> = {}
