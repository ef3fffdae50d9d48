import type { Area } from '../../area'
import { boardHandlers } from './boards'
import { changeHandlers } from './changes'
import { conversionHandlers } from './conversion'
import { logHandlers } from './log'
import { createHouseData, type HouseData } from './model'
import { occupancyHandlers } from './occupancy'
import { pageSettingHandlers } from './pageSettings'
import { pictureHandlers } from './pictures'
import { placeHandlers } from './places'
import { projectBoardHandlers } from './projectBoard'
import { projectHandlers } from './projects'
import { seedHouses } from './seed/companies'
import { viewHandlers } from './views'
import { configuration } from './configuration'
import { searchHandlers } from './search'

declare module '../../store' {
  interface Records {
    houses: HouseData
  }
}

export const houses: Area = {
  records: () => ({ houses: createHouseData() }),
  seed: seedHouses,
  configuration,
  handlers: [
    searchHandlers,
    boardHandlers,
    changeHandlers,
    conversionHandlers,
    logHandlers,
    pageSettingHandlers,
    pictureHandlers,
    placeHandlers,
    projectBoardHandlers,
    projectHandlers,
    viewHandlers,
    occupancyHandlers,
  ],
}
