import type { Area } from '../../area'
import { boardHandlers } from './boards'
import { changeHandlers } from './changes'
import { conversionHandlers } from './conversion'
import { logHandlers } from './log'
import { mapHandlers } from './map'
import { createHouseData, type HouseData } from './model'
import { occupancyHandlers } from './occupancy'
import { pictureHandlers } from './pictures'
import { placeHandlers } from './places'
import { projectBoardHandlers } from './projectBoard'
import { projectHandlers } from './projects'
import { vacancyHandlers } from './vacancies'
import { viewHandlers } from './views'

declare module '../../store' {
  interface Records {
    houses: HouseData
  }
}

export const houses: Area = {
  records: () => ({ houses: createHouseData() }),
  handlers: [
    boardHandlers,
    changeHandlers,
    conversionHandlers,
    logHandlers,
    mapHandlers,
    pictureHandlers,
    placeHandlers,
    projectBoardHandlers,
    projectHandlers,
    vacancyHandlers,
    viewHandlers,
    occupancyHandlers,
  ],
}
