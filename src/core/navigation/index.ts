export {
  addBackHandler,
  backTo,
  finishScreen,
  goBack,
  HOME,
  isFormOpen,
  jumpTo,
  jumpToPlace,
  LOGIN,
  open,
  openPath,
  openPlace,
  redirect,
  relaunch,
  restartAt,
  restartBelow,
  screens,
  showAgain,
  showRecordAgain,
  startNavigation,
  topScreen,
} from './navigator'
export { formatPath, isRoute, parsePath, placeAt, prepareScreens, registerScreens, resolvePlace } from './routes'
export { useFlow, useScreen, useScreenContext } from './screen'
export type {
  AddressArguments,
  Aliases,
  AliasTable,
  Flows,
  InputOf,
  Plain,
  QueryFor,
  QueryOf,
  ResultOf,
  Route,
  Screens,
} from './declarations'
export type { Place, Query, QueryValue, ScreenQuery } from './types'
