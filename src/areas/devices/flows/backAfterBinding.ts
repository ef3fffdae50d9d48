import { backTo, HOME, type Route } from '@/core/navigation'

const origins: Record<string, Route | undefined> = {
  lockList: 'pages/smartDoorLock/index',
  powerList: 'pages/smart-meter/index',
  waterList: 'pages/smart-meter/smartWater/index',
  singleDetailHouse: 'pages/house/index/single-detail',
  shareDetaiHouse: 'pages/house/index/share-detail',
  wholeDetailHouse: 'pages/house/index/whole',
}

/** Goes back to the list or house at which a binding began; false when that is no longer on the stack. */
export const bindDeviceGoToBack = (source = ''): boolean => backTo(origins[source] ?? HOME)
