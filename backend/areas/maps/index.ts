import type { Area } from '../../area'
import { mapHandlers } from './map'
import { projectMapHandlers } from './projects'
import { providerHandlers } from './providers'
import { vacancyHandlers } from './vacancies'

export const maps: Area = { handlers: [mapHandlers, vacancyHandlers, projectMapHandlers, providerHandlers] }
