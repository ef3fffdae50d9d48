import type { MeterTransfer, QuitLine } from '../api'

/** The balances that can move with somebody to another room. */
const balanceKinds = [
  { id: 1, key: 'electricMeter', name: '剩余电费' },
  { id: 2, key: 'coldWaterMeter', name: '剩余冷水费' },
  { id: 3, key: 'recycledWaterMeter', name: '剩余中水费' },
  { id: 4, key: 'hotWaterMeter', name: '剩余热水费' },
] as const

export const kindsIn = (transfer: MeterTransfer) => balanceKinds.filter(({ key }) => transfer[key])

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
      if (pair.pDeviceAllow) {
        const { originPDeviceId: from, newPDeviceId: changeRoomMeterId, virtualDevice } = pair
        return { from, to: { changeRoomMeterId, changeRoomId: newHouseId, virtualDevice } }
      }
      const to = { changeRoomMeterId: pair.newDeviceId, changeRoomId: pair.newDeviceHouseId, virtualDevice: false }
      return { from: pair.deviceAllow ? pair.originDeviceId : undefined, to }
    })
  const stays = { changeRoomMeterId: undefined, changeRoomId: undefined, virtualDevice: undefined }
  return lines.map(line =>
    line.belongingMeterId
      ? { ...line, ...(moves.find(({ from }) => from === line.belongingMeterId)?.to ?? stays) }
      : line,
  )
}
