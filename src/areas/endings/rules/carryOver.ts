import type { MeterPair, MeterTransfer, QuitLine } from '../api'
import { isCarried } from './settlement'

/** The balances that can move with somebody to another room. */
const balanceKinds = [
  { id: 1, key: 'electricMeter', name: '剩余电费' },
  { id: 2, key: 'coldWaterMeter', name: '剩余冷水费' },
  { id: 3, key: 'recycledWaterMeter', name: '剩余中水费' },
  { id: 4, key: 'hotWaterMeter', name: '剩余热水费' },
] as const

export const kindsIn = (transfer: MeterTransfer) => balanceKinds.filter(({ key }) => transfer[key])

const meterLeft = ({ pDeviceAllow, originPDeviceId, deviceAllow, originDeviceId }: MeterPair): string | undefined =>
  pDeviceAllow ? originPDeviceId : deviceAllow ? originDeviceId : undefined

/** Those that moved along in a settlement `before`; of a balance that it didn't have, the company's `usual` ones tell. */
export const kindsMoved = (transfer: MeterTransfer, before: readonly QuitLine[], usual: readonly number[]): number[] =>
  kindsIn(transfer).flatMap(({ id, key }) => {
    const meter = meterLeft(transfer[key]!)
    const line = meter && before.find(({ belongingMeterId }) => belongingMeterId === meter)
    return (line ? isCarried(line) : usual.includes(id)) ? [id] : []
  })

/** The lines, with the meter that each balance of a chosen kind moves to. */
export function withCarryOver(
  lines: readonly QuitLine[],
  transfer: MeterTransfer,
  chosen: readonly number[],
  newHouseId: string,
): QuitLine[] {
  const moves = kindsIn(transfer)
    .filter(({ id }) => chosen.includes(id))
    .map(({ key }) => {
      const pair = transfer[key]!
      const { newPDeviceId, newDeviceId, newDeviceHouseId, virtualDevice } = pair
      const to = pair.pDeviceAllow
        ? { changeRoomMeterId: newPDeviceId, changeRoomId: newHouseId, virtualDevice }
        : { changeRoomMeterId: newDeviceId, changeRoomId: newDeviceHouseId, virtualDevice: false }
      return { from: meterLeft(pair), to }
    })
  const stays = { changeRoomMeterId: undefined, changeRoomId: undefined, virtualDevice: undefined }
  return lines.map(line =>
    line.belongingMeterId
      ? { ...line, ...(moves.find(({ from }) => from === line.belongingMeterId)?.to ?? stays) }
      : line,
  )
}
