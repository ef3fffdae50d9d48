/*
 * Gathers the TypeScript files under src/core/api and those of each area, leaving out tests.
 */
import { existsSync, readdirSync } from 'node:fs'
import { join } from 'node:path'

/** Every file that declares endpoints, as paths from the project's root. */
export function endpointFiles(root: string): string[] {
  const filesIn = (folder: string) =>
    existsSync(join(root, folder))
      ? readdirSync(join(root, folder), { recursive: true }).map(file => join(folder, String(file)))
      : []
  const areas = readdirSync(join(root, 'src/areas')).map(area => join('src/areas', area))
  // An area may have an api.ts, an api folder or both; api.ts is named unseen, and the filter
  // below drops it where none exists.
  const files = [
    ...filesIn('src/core/api'),
    ...areas.flatMap(area => [join(area, 'api.ts'), ...filesIn(join(area, 'api'))]),
  ]
  return files.filter(file => /(?<!\.test)\.ts$/.test(file) && existsSync(join(root, file))).sort()
}
