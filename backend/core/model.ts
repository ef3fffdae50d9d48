import { randomBytes } from 'node:crypto'
import type { StoredFile } from './files'

export const createCommonData = () => ({
  files: new Map<string, StoredFile>(),
  signingKey: randomBytes(32),
  /** One-time tips, preferences and page settings, by owner and mark. */
  settings: new Map<string, string>(),
})

export type CommonData = ReturnType<typeof createCommonData>
