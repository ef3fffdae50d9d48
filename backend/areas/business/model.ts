import type { Fen } from '../../../src/core/money'
import { Table } from '../../table'

/** Somebody the company deals with: a tenant, an owner, an occupant. */
export interface Customer {
  id: string
  tenantId: string
  /** 1 person, 2 enterprise. */
  type: 1 | 2
  name: string
  phone: string
  gender: 1 | 2
  certificateType: number
  certificateNo: string
  /** Who speaks for an enterprise. */
  managerName: string
  managerPhone: string
}

/** The approval that a record went through or waits for. */
export interface Approval {
  instanceId: string
  scene: number
  /** 1 running, 5 rejected, 6 withdrawn, 9 passed. */
  status: 1 | 5 | 6 | 9
  submitterId: string
  approverIds: string[]
}

/** How a contract came to its end; each has a status of its own. */
export type TenantEnd = 'quit' | 'breach' | 'void' | 'renewed' | 'changed' | 'extended' | 'sublet'
export type OwnerEnd = 'quit' | 'breach' | 'void' | 'renewed'

interface Terms {
  customerId: string
  begin: number
  end: number
  /** A month's rent. */
  price: Fen
  deposit: Fen
  /** 90: the deposit is an amount of its own. */
  depositMonth: number
  periodMonth: number
  createTime: number
  signEmpId: string
  /** False while somebody still has to sign. */
  isSigned: boolean
  approval?: Approval
}

export interface TenantContract extends Terms {
  id: string
  tenantId: string
  number: string
  roomIds: string[]
  /** 1 one house, 2 several, 3 framework. */
  modelType: 1 | 2 | 3
  /** 1 closed, 2 and 3 open-ended. */
  contractType: 1 | 2 | 3
  /** The tenant still has to confirm it. */
  awaitsConfirmation: boolean
  ended?: { how: TenantEnd; time: number; reason: string }
}

export interface OwnerContract extends Terms {
  id: string
  tenantId: string
  number: string
  homeId: string
  /** 2: the rent is shared with the owner. */
  mode: 1 | 2
  ended?: { how: OwnerEnd; time: number; reason: string }
}

export interface Reservation {
  id: string
  tenantId: string
  /** Missing until it is linked to a house. */
  roomId?: string
  customerId: string
  money: Fen
  signDate: number
  createTime: number
  signEmpId: string
  comment: string
  approval?: Approval
  /** Used by a contract or a check-in, cancelled or declared void. */
  ended?: { how: 'used' | 'cancelled' | 'void'; time: number; reason: string }
}

export interface CheckIn {
  id: string
  tenantId: string
  roomId: string
  customerId: string
  /** Of whoever rents the room; somebody may also live there without a contract. */
  contractId?: string
  begin: number
  end?: number
  price: Fen
  periodMonth: number
  createTime: number
  signEmpId: string
  approval?: Approval
  ended?: { how: 'left' | 'void'; time: number; reason: string }
}

/** What a bill is about. */
export type BillSource = 'house' | 'tenantContract' | 'ownerContract' | 'reservation' | 'checkIn'

export interface BillLine {
  id: string
  subjectId: string
  subjectName: string
  /** 1 to receive, 2 to pay. */
  direction: 1 | 2
  money: Fen
  exempt: Fen
  coupon: Fen
}

/** Whether it is settled or overdue follows from its flows and the day. */
export interface Bill {
  id: string
  tenantId: string
  number: string
  name: string
  source: BillSource
  sourceId: string
  roomIds: string[]
  customerId: string
  begin: number
  end: number
  due: number
  createTime: number
  lines: BillLine[]
  isLocked: boolean
  closed?: 'void' | 'badDebt'
  approval?: Approval
}

/** Money received or paid for a bill; without sign, as the bill has one. */
export interface Flow {
  id: string
  billId: string
  money: Fen
  methodId: string
  practicalTime: number
  createTime: number
  empId: string
  /** 0 waits to be entered, 1 entered, 2 void. */
  status: 0 | 1 | 2
  approval?: Approval
}

export type ApplicationKind = 'quit' | 'change' | 'extend' | 'sublet'

export interface Application {
  id: string
  tenantId: string
  kind: ApplicationKind
  contractId: string
  roomId: string
  /** 1 waits, 2 passed, 3 rejected, 9 void. */
  status: 1 | 2 | 3 | 9
  createTime: number
  /** When the tenant leaves or hands over. */
  time?: number
  targetRoomId?: string
  months?: number
  changeReasonId?: string
}

/** Somebody who would like to move in between two hours. */
export interface Appointment {
  id: string
  tenantId: string
  roomId: string
  customerId: string
  status: 1 | 2 | 3 | 9
  begin: number
  end: number
}

export type WorkOrderKind = 'repair' | 'clean' | 'distribution' | 'universal' | 'complaint'

export interface WorkOrder {
  id: string
  tenantId: string
  kind: WorkOrderKind
  roomId: string
  applyName: string
  applyPhone: string
  content: string
  /** 1 new, 2 under way, 3 to accept, 4 done, 5 void. */
  status: 1 | 2 | 3 | 4 | 5
  createTime: number
  visitDate: number
  visitTimePart: string
}

export interface DoorLock {
  id: string
  roomId: string
  brand: number
  brandName: string
  sn: string
  isOnline: boolean
  power: number
}

/** `water` 1 cold, 2 hot, 3 reclaimed; none for electricity. */
export interface Meter {
  id: string
  roomId: string
  water?: 1 | 2 | 3
  isOnline: boolean
  isCutOff: boolean
  reading: number
}

export interface EntranceGuard {
  id: string
  tenantId: string
  /** 1 community, 2 building, 3 unit. */
  locationType: 1 | 2 | 3
  communityId: string
  buildingNo: string
  unit: string
  brand: number
  brandName: string
  sn: string
  uuid: string
}

export const createBusinessData = () => ({
  customers: new Table<Customer>({}),
  contracts: new Table<TenantContract, 'room'>({ room: contract => contract.roomIds }),
  ownerContracts: new Table<OwnerContract, 'home'>({ home: contract => contract.homeId }),
  reservations: new Table<Reservation, 'room'>({ room: reservation => reservation.roomId }),
  checkIns: new Table<CheckIn, 'room'>({ room: checkIn => checkIn.roomId }),
  bills: new Table<Bill, 'room' | 'source'>({ room: bill => bill.roomIds, source: bill => bill.sourceId }),
  flows: new Table<Flow, 'bill'>({ bill: flow => flow.billId }),
  applications: new Table<Application, 'room'>({ room: application => application.roomId }),
  appointments: new Table<Appointment, 'room'>({ room: appointment => appointment.roomId }),
  workOrders: new Table<WorkOrder, 'room'>({ room: order => order.roomId }),
  doorLocks: new Table<DoorLock, 'room'>({ room: lock => lock.roomId }),
  meters: new Table<Meter, 'room'>({ room: meter => meter.roomId }),
  entranceGuards: new Table<EntranceGuard, 'community'>({ community: guard => guard.communityId }),
})

export type BusinessData = ReturnType<typeof createBusinessData>
