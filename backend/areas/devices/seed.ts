import { Edition, RuntimeMode } from '@/areas/devices/codes'
import { accountFields, DahuaVersion } from '@/areas/devices/rules/accounts'
import { Brand } from '@/areas/devices/rules/brands'
import { at, DAY } from '../../clock'
import { toCity } from '../../core/regions'
import type { Store } from '../../store'
import { BUSY_ROOM, MAIN_COMPANY, SECOND_COMPANY } from '../houses/seed/stage'
import { currentContract } from '../tenantContracts/actions'
import { addVendorAccount } from './accounts'

/** The main company has yet to open accounts with these. */
const withoutAccount: number[] = [
  Brand.plain,
  Brand.nation,
  Brand.chenyu,
  Brand.lifang,
  Brand.tuya,
  Brand.marstech,
  Brand.tkaio,
  Brand.lilin,
]

function seedVendorAccounts(store: Store): void {
  function add(tenantId: string, brand: number, comment = '', suffix = '', mode: number = Edition.customised) {
    const name = `halvik${tenantId.slice(-3)}${brand}${suffix}`
    const settings = {
      runtimeMode: RuntimeMode.device,
      ...(brand === Brand.yimaxinnuo && { mode }),
      ...(brand === Brand.lumio && { xOpenClientId: `client_${tenantId}` }),
      ...(brand === Brand.dahua && { oemVersion: DahuaVersion.current }),
    }
    const texts = accountFields({ brand, ...settings }).map(([, slot]) => {
      if (slot.startsWith('instanceCity')) return ['instanceCityId', toCity('杭州市').id]
      return [slot, slot === 'endPoint' ? `https://iot.example.com/${name}` : name]
    })
    addVendorAccount(at(store, store.now() - (500 - brand) * DAY), {
      ...Object.fromEntries(texts),
      ...{ id: `account_${tenantId}_${brand}${suffix}`, tenantId, brand, comment, creater: '系统管理员', ...settings },
    })
  }
  const { lumio, yunding, guojia, sciener, fengdian, chaoyi } = Brand
  for (const brand of new Set([lumio, ...Object.values(Brand)]))
    if (!withoutAccount.includes(brand)) add(MAIN_COMPANY, brand, '总部账号')
  add(MAIN_COMPANY, Brand.leqi, '滨江门店', 'b')
  add(MAIN_COMPANY, Brand.yimaxinnuo, '标准版，按编码绑定', 'b', Edition.standard)
  for (const brand of [lumio, yunding, guojia, sciener, fengdian, chaoyi]) add(SECOND_COMPANY, brand)
}

export function seedDevices(store: Store): void {
  seedVendorAccounts(store)
  for (const roomId of ['h2', BUSY_ROOM])
    store.contractAccounts.add({ id: currentContract(store, roomId)!.id, electric: 18_650, water: 4200 })
}
