export {
  addBackHandler,
  back,
  backTo,
  goBack,
  HOME,
  jumpTo,
  LOGIN,
  open,
  openPath,
  redirect,
  relaunch,
  screens,
  settled,
  startNavigation,
  topScreen,
} from './navigator'
export { cleanQuery, formatPath, isRoute, parsePath } from './routes'
export { useFlow, useScreen, useScreenContext } from './screen'
export type { Place, Query, QueryValue, ScreenQuery } from './types'
