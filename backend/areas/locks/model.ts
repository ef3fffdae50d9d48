export interface DoorLock {
  id: string
  roomId: string
  brand: number
  brandName: string
  sn: string
  isOnline: boolean
  power: number
}
