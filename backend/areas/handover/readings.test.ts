/*
 * Follows one plain electricity meter through a tenant contract: moving in, a reading, a refused
 * correction, removal of that reading, the correction again, and finally a renewal. The steps
 * share one store, so each expectation depends on what the requests before it left behind. The
 * figures turn on the reading of 2010: the sheets with 1990 and 2000 both lie below it.
 */
import { expect, it } from 'vitest'
import { Brand } from '@/areas/devices/rules/brands'
import { addContractDelivery, editContractDelivery } from '@/areas/handover/api'
import { HandoverScene, MeterName, ValueType } from '@/areas/handover/codes'
import { readMeter } from '@/areas/meters/api/operations'
import { removeReadRecord } from '@/areas/meters/api/records'
import { PaymentMode } from '@/areas/meters/codes'
import { addDays } from '../../clock'
import { vacantRooms } from '../houses/testRooms'
import { bindMeter, unbindMeter } from '../meters/actions'
import { openMeter } from '../meters/holders'
import { signTenantContract } from '../tenantContracts/actions'
import { startLetting } from '../tenantContracts/testSetup'

// The first value may be zero, left out, or wrong in earnest: 2005 where 2000 is put in later.
it.each([0, undefined, 2005])('corrects the reading %s of a moving in only while it can count', async slip => {
  const { store, post, token, terms } = await startLetting()
  const [room] = vacantRooms(store)
  for (const other of store.meters.by('room', room!.id)) unbindMeter(store, other)
  // The device starts at the figure that goes on the sheet, or at 0 when the sheet has none.
  const device = { ...store.meters.get('electric_h2')!, id: 'plain', brand: Brand.plain, reading: slip ?? 0 }
  const meter = bindMeter(store, room!.id, { ...device, paymentMode: PaymentMode.postpaid }, { unitPrice: 1.2 })
  const { id: bizId } = signTenantContract(store, { ...terms, roomIds: [room!.id] })
  openMeter(store, meter)
  const sheet = (value?: number) => ({
    bizId,
    scene: HandoverScene.moveIn,
    roomEnergyDeliveryList: [
      { name: MeterName.electric, meterId: meter.id, brand: Brand.plain, valueType: ValueType.reading, value },
    ],
  })
  const ask = async (path: string, body: object) => (await post(path, body, token)).msg
  const read = () => ask(readMeter.electric.path, { electricMeterId: meter.id, readValue: 2010 })
  const readings = () => store.meterReadings.by('meter', meter.id)
  await ask(addContractDelivery.path, sheet(slip))
  await read()

  // Nor does a first sheet for the moving out count any more.
  expect(await ask(addContractDelivery.path, { ...sheet(1990), scene: HandoverScene.moveOut })).toContain(
    '已抄表至2010',
  )
  // The refused moving out must not have left a second handover beside the one of the moving in.
  const [{ id } = { id: '' }, ...others] = store.handovers.by('record', bizId)
  expect(others).toEqual([])
  const correct = () => ask(editContractDelivery.path, { ...sheet(2000), id })
  expect(await correct()).toContain('已抄表至2010，请核对底数，或先删除该抄表记录')
  expect(store.handovers.get(id)!.lists.roomEnergyDeliveryList[0]!.value).toBe(slip)

  await ask(removeReadRecord.electric.path, { id: readings().at(-1)!.id })
  await correct()
  await read()
  // Usage counts from the corrected value: 2010 - 2000 = 10.
  expect([store.handovers.get(id)!.lists.roomEnergyDeliveryList[0]!.value, readings().at(-1)!.usage]).toEqual([
    2000, 10,
  ])
  const nextYear = { begin: addDays(terms.end, 1), end: addDays(terms.end, 365) }
  const renewal = signTenantContract(store, { ...terms, ...nextYear, roomIds: [room!.id] })
  // The renewal has a moving in of its own, so 2000 is accepted although the meter was last read
  // at 2010.
  expect(await ask(addContractDelivery.path, { ...sheet(2000), bizId: renewal.id })).toBe('操作成功')
})
