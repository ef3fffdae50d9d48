import { backTo, HOME, type Route } from '@/core/navigation'

const origins: Record<string, Route | undefined> = {
  batch: 'pages/smart-device/batchBinding',
  lockList: 'pages/smartDoorLock/index',
  powerList: 'pages/smart-meter/index',
  waterList: 'pages/smart-meter/smartWater/index',
  board: 'pages/house/index/index',
  singleDetailHouse: 'pages/house/index/single-detail',
  shareDetaiHouse: 'pages/house/index/share-detail',
  wholeDetailHouse: 'pages/house/index/whole',
}

/** Goes back to the list, house or batch at which a binding began; false when that is no longer on the stack. */
export const bindDeviceGoToBack = (source = ''): boolean => backTo(origins[source] ?? HOME)
