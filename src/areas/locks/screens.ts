import type { AliasTable } from '@/core/navigation'
import type { FromMessage } from '@/areas/messages/screens'
import type { LockAuth } from './api/authorizations'
import type { LeqiGateway } from './api/binding'
import type { DoorLockView } from './api/locks'
import type { DoorLockBleQueue } from './bluetooth/queue'
import type { LockAddress } from './bluetooth/useLockLink'
import type { Occupant } from './rules/grant'

export const aliases = {
  'pages/smartDoorLock/authorizationZfDetail': { route: 'pages/plugin/authorizationDetail' },
  'pages/smartDoorLockSubcontract/networkConfig': { route: 'pages/smartDoorLockSubcontract/configWifiList' },
} as const satisfies AliasTable

/** What the steps of joining a network hand to each other. */
export interface NetworkSetup {
  lock: LockAddress
  /** The network that has been chosen already. */
  wifiName?: string
}

/** A Leqi lock by its gateway and its id there. */
export interface LeqiEntry extends LeqiGateway {
  lockId: string
  remark: string
}

/** A lock that a scan has found and connected to. */
export interface FoundLock {
  /** As it is advertised. */
  serial: string
  isActivated?: number
  preLockId?: string
  deviceId?: string
  queue: DoorLockBleQueue
}

/** `source` names where the binding began, for `bindDeviceGoToBack`. */
type BindingQuery = {
  brand: number
  authAccountId: string
  houseId?: string
  fullAddress?: string
  source?: string
  remark?: string
  /** The lock that the new one replaces. */
  originLockId?: string
}

declare module '@/core/navigation' {
  interface Screens {
    /** `listType` is a `LockFilter`. */
    'pages/smartDoorLock/index': { query: { listType?: number; threeDay?: number | string | boolean } }
    'pages/plugin/smartDoorLockDetail': { query: { id: string; houseId?: string } & FromMessage }
    'pages/smartDoorLock/doorLockSet': { query: { id: string } }
    'pages/smartDoorLock/editPassword': { query: { id: string } }
    'pages/smartDoorLock/modifyInfokjx': { query: { lockInfoId: string; custName: string } }
    /** With `type` "add" it sends nothing, and answers what was entered. */
    'pages/smartDoorLock/modifyInfoLeqi': {
      query: { authAccountId: string; lockInfoId?: string; type?: 'add' }
      input?: Partial<LeqiEntry>
      result: LeqiEntry
    }
    'pages/smartDoorLock/deviceList': { query: { authAccountId: string }; result: LeqiGateway }
    'pages/smartDoorLockSubcontract/EditAdminPwdLm': { query: { lockInfoId: string } }
    'pages/smartDoorLockSubcontract/configfrequency': { query: { id: string; hours?: number } }

    /** With `id` for that lock, else for the doors of the house; `roomName` tells which of them is the room's own. */
    'pages/smartDoorLock/addAuthorization': {
      query: {
        id?: string
        houseId: string
        housePid: string
        fullAddress: string
        houseType: number
        roomName?: string
      }
    }
    /** `id` is the house's. */
    'pages/smartDoorLock/occupantsManage': { query: { id: string; housePid: string }; result: Occupant }
    'pages/plugin/authorizationDetail': {
      query: { doorLockId: string; macId?: string }
      input: { auth: LockAuth; lock: DoorLockView }
    }
    'pages/smartDoorLockSubcontract/uploadPhoto': { query: { authId: string } }

    'pages/smartDoorLockSubcontract/equipmentTipZero': { input: NetworkSetup }
    'pages/smartDoorLockSubcontract/errorTipZero': { input: NetworkSetup }
    'pages/smartDoorLockSubcontract/networkConfigIOS': { input: NetworkSetup }
    'pages/smartDoorLockSubcontract/configWifiList': { input: NetworkSetup }
    'pages/smartDoorLockSubcontract/configLoading': { input: Required<NetworkSetup> & { password: string } }
    'pages/smartDoorLockSubcontract/errorConfigNetwork': { input: NetworkSetup }

    'pages/plugin/nearDoorLock': { query: BindingQuery }
    'pages/plugin/bindByInput': { query: BindingQuery; input: FoundLock }
  }
  interface Aliases {
    locks: typeof aliases
  }
}
