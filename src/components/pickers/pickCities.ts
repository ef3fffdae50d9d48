import type { IdName } from '@/core/endpoint'
import { open } from '@/core/navigation'

/** A screen that searches all cities; brings the cities chosen by then, however it was left. */
export const pickCities = (chosen: readonly IdName[]) => open('pages/register/search', {}, chosen)
