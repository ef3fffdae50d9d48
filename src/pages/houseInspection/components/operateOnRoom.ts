/*
 * Turns the choice from a room's menu into a popup or a page. Marking and history need nothing but
 * the room, while an inspection first asks for the building's configuration and starts only when
 * that holds at least one item.
 */
import { getHouseInspectionConfig, type BoardRoom } from '@/areas/inspections/api'
import { openPopup } from '@/components/overlay/dialogs'
import { chooseRecord } from '@/components/pickers/chooseRecord'
import { toast } from '@/core/feedback'
import { open } from '@/core/navigation'
import { okReply } from '@/core/request'
import MarkPopup from './MarkPopup.vue'

/** Offers what can be done with a room of the board, and ends when the user is back. */
export async function operateOnRoom(room: BoardRoom, buildingInfoId: string): Promise<unknown> {
  const { houseId, fullAddress } = room
  const choice = await chooseRecord({
    title: fullAddress,
    choices: [
      { value: 'inspect', title: '开始巡检' },
      { value: 'mark', title: '标记房间' },
      { value: 'history', title: '巡检历史' },
    ] as const,
  })
  if (choice === 'mark') return openPopup(MarkPopup, { room })
  if (choice === 'history') return open('pages/houseInspection/historyList', { houseId, fullAddress })
  // Without a choice nothing is requested, and the falsy value leaves by the same return as a
  // failed reply.
  const reply = choice && (await okReply(getHouseInspectionConfig({ buildingInfoId })))
  if (!reply) return undefined
  // A missing list counts like an empty one.
  if (!reply.data?.inspectionItemList?.length) return toast('请先配置巡检单')
  return open('pages/houseInspection/add', { houseId, fullAddress, buildingInfoId })
}
