/*
 * Joins the map's handlers: map and vacancies share one right, the project preview has another,
 * and the providers' handlers are added without one.
 */
import type { Area } from '../../area'
import { withRight } from '../../checks'
import { mapHandlers } from './map'
import { projectMapHandlers } from './projects'
import { providerHandlers } from './providers'
import { vacancyHandlers } from './vacancies'

export const maps: Area = {
  handlers: [
    withRight('mk_house_vacantSearch', [...mapHandlers, ...vacancyHandlers]),
    withRight('mk_projectPreview_ck', projectMapHandlers),
    providerHandlers,
  ],
}
