import type { Area } from '../../area'
import { mapHandlers } from './map'
import { vacancyHandlers } from './vacancies'

export const maps: Area = { handlers: [mapHandlers, vacancyHandlers] }
