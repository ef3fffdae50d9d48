import { randomBytes } from 'node:crypto'
import type { StoredFile } from './files'

export const createCommonData = () => ({
  files: new Map<string, StoredFile>(),
  signingKey: randomBytes(32),
  tabBars: new Map<string, { id?: string; bottomNavBar: string }>(),
  /** One-time tips, preferences and page settings, by owner and mark. */
  settings: new Map<string, string>(),
  /** People who asked to be called about the product. */
  trialRequests: [] as object[],
})

export type CommonData = ReturnType<typeof createCommonData>
