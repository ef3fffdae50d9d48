import type { Area } from '../area'
import { configurationHandlers } from './configuration'
import { dictionaryHandlers } from './dictionaries'
import { fileHandlers } from './files'
import { lookupHandlers } from './lookups'
import { createCommonData, type CommonData } from './model'
import { regionHandlers } from './regions'

declare module '../store' {
  interface Records {
    common: CommonData
  }
}

export const core: Area = {
  records: () => ({ common: createCommonData() }),
  handlers: [configurationHandlers, dictionaryHandlers, fileHandlers, lookupHandlers, regionHandlers],
}
