/** What a work order or an inspection tells of the locks on the way to it. */
export interface OpenLockDoorTarget {
  /** The room has no lock of its own. */
  isSameDoorLock?: 0 | 1
  /** The room's lock, and that of the house's public area. */
  doorLockId?: string
  lockBrand?: number | null
  doorLockPid?: string
  parentLockBrand?: number | null
  houseId: string
  housePid: string
  /** Of an inspection: the room that is inspected. */
  roomId?: string
  cityName?: string
  areaName?: string
  fullAddress: string
}

export interface Door {
  name: string
  houseId: string
  doorLockId: string | undefined
  brand: number | undefined
}

/** The doors to choose from, the outer one first. */
export function doorsOf(target: OpenLockDoorTarget, isInspection: boolean): Door[] {
  const { doorLockId, doorLockPid, housePid } = target
  const [lockBrand, parentLockBrand] = [target.lockBrand ?? undefined, target.parentLockBrand ?? undefined]
  const houseId = (isInspection && target.roomId) || target.houseId
  if (target.isSameDoorLock)
    return [{ name: '', houseId, doorLockId: doorLockPid || doorLockId, brand: parentLockBrand ?? lockBrand }]
  return [
    { name: '公区', houseId: housePid, doorLockId: doorLockPid, brand: parentLockBrand },
    { name: '子间', houseId, doorLockId, brand: lockBrand },
  ]
}
