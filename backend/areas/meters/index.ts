import type { Area } from '../../area'
import { today } from '../../clock'
import { Table } from '../../table'
import { accountHandlers } from './account'
import { bluetoothHandlers } from './bluetooth'
import { configuration } from './configuration'
import { dayUsageHandlers } from './dayUsage'
import { meterListHandlers } from './lists'
import type { AccountFlow, Meter, MeterDevice, MeterLog, MeterRecharge, Reading, UsageDay } from './model'
import { operationHandlers } from './operations'
import { endDueOrders } from './orders'
import { readingHandlers } from './readings'
import { readRecordHandlers } from './readRecords'
import { rechargeHandlers, settleAwaitedRecharges } from './recharges'
import { meterSearchHandlers } from './search'
import { seedMeters } from './seed'
import { subMeterHandlers } from './subMeters'
import { countPastDays } from './usage'
import { meterViewHandlers } from './views'

declare module '../../store' {
  interface Records {
    meters: Table<Meter, 'room'>
    /** In a vendor's account, and in no house. */
    unboundMeters: Table<MeterDevice>
    meterLogs: Table<MeterLog, 'meter' | 'pending'>
    meterRecharges: Table<MeterRecharge, 'meter' | 'status'>
    meterReadings: Table<Reading, 'meter'>
    meterDays: Table<UsageDay, 'meter'>
    accountFlows: Table<AccountFlow, 'contract'>
    /** The midnight up to which the meters have counted. */
    meterClock: { countedTo: number }
    /** By meter: the frame that a phone is to write next. */
    meterFrames: Table<{ id: string; cmd: string }>
  }
}

const meter = ({ meterId }: { meterId: string }) => meterId

export const meters: Area = {
  records: base => ({
    meters: new Table({ room: ({ roomId }) => roomId }),
    unboundMeters: new Table({}),
    meterLogs: new Table<MeterLog, 'meter' | 'pending'>({ meter, pending: ({ pending }) => pending && 'yes' }),
    meterRecharges: new Table<MeterRecharge, 'meter' | 'status'>({ meter, status: ({ status }) => String(status) }),
    meterReadings: new Table<Reading, 'meter'>({ meter }),
    meterDays: new Table<UsageDay, 'meter'>({ meter }),
    accountFlows: new Table({ contract: flow => flow.contractId }),
    meterClock: { countedTo: today(base) },
    meterFrames: new Table({}),
  }),
  configuration,
  seed: seedMeters,
  seedAfter: ['houses', 'devices'],
  handlers: [
    ...[meterListHandlers, readingHandlers, meterSearchHandlers, meterViewHandlers, operationHandlers],
    ...[bluetoothHandlers, rechargeHandlers, readRecordHandlers, subMeterHandlers, accountHandlers],
    dayUsageHandlers,
  ],
  catchUp(store) {
    endDueOrders(store)
    settleAwaitedRecharges(store)
    countPastDays(store)
  },
}
