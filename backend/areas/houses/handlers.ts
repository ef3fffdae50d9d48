/*
 * Joins the groups of handlers for houses into the one object that the backend takes.
 */
import type { Handlers } from '../../context'
import { boardHandlers } from './boards'
import { changeHandlers } from './changes'
import { conversionHandlers } from './conversion'
import { logHandlers } from './log'
import { mapHandlers } from './map'
import { pictureHandlers } from './pictures'
import { placeHandlers } from './places'
import { projectBoardHandlers } from './projectBoard'
import { projectHandlers } from './projects'
import { vacancyHandlers } from './vacancies'
import { viewHandlers } from './views'

/**
 * If two groups had the same key, the later one would win without any error, so each key belongs
 * in one group only.
 */
export const houseHandlers: Handlers = {
  ...boardHandlers,
  ...projectBoardHandlers,
  ...projectHandlers,
  ...viewHandlers,
  ...changeHandlers,
  ...conversionHandlers,
  ...pictureHandlers,
  ...placeHandlers,
  ...mapHandlers,
  ...vacancyHandlers,
  ...logHandlers,
}
