/*
 * Assembles the houses area as one Area value: factories for its records, its seed functions, its
 * configuration and the handler lists of its modules. The handlers share state through the store
 * rather than through each other, reading tables such as store.houses that the factories create.
 * The declared record types and the factories therefore have to name the same keys.
 */
import type { Area } from '../../area'
import { Table } from '../../table'
import { boardHandlers } from './boards'
import { changeHandlers } from './changes'
import { conversionHandlers } from './conversion'
import { floorPickerHandlers } from './floorPicker'
import { editHandlers } from './edits'
import { entryHandlers } from './entry'
import { floorHandlers } from './floors'
import { libraryHandlers } from './library'
import { projectEntryHandlers } from './projectEntry'
import { roomTypeHandlers } from './roomTypes'
import { logHandlers } from './log'
import { createHouseData, type HouseData } from './model'
import { occupancyHandlers } from './occupancy'
import { pageSettingHandlers } from './pageSettings'
import { pictureHandlers } from './pictures'
import { placeHandlers } from './places'
import { priceAdjustmentHandlers, type PriceBatch } from './priceAdjustments'
import { projectBoardHandlers } from './projectBoard'
import { projectHandlers } from './projects'
import { seedNewFlats } from './seed/past'
import { seedHouses } from './seed/companies'
import { viewHandlers } from './views'
import { configuration } from './configuration'
import { searchHandlers } from './search'

/**
 * Merges the area's keys into the shared Records type, which is what gives code elsewhere a typed
 * store.houses.
 */
declare module '../../store' {
  interface Records {
    houses: HouseData
    /**
     * The second type argument names the index for lookups; it must match the key handed to the
     * Table below.
     */
    priceBatches: Table<PriceBatch, 'room'>
  }
}

export const houses: Area = {
  // Each call builds new tables, so two stores never share one set. A batch yields the room of
  // each of its lines: lines for rooms a and b give both ids.
  records: () => ({
    houses: createHouseData(),
    priceBatches: new Table({ room: ({ lines }) => lines.map(line => line.roomId) }),
  }),
  seed: seedHouses,
  seedPast: seedNewFlats,
  seedAfter: ['approvals'],
  configuration,
  handlers: [
    searchHandlers,
    boardHandlers,
    changeHandlers,
    conversionHandlers,
    floorPickerHandlers,
    editHandlers,
    entryHandlers,
    floorHandlers,
    libraryHandlers,
    projectEntryHandlers,
    roomTypeHandlers,
    logHandlers,
    pageSettingHandlers,
    pictureHandlers,
    placeHandlers,
    priceAdjustmentHandlers,
    projectBoardHandlers,
    projectHandlers,
    viewHandlers,
    occupancyHandlers,
  ],
}
