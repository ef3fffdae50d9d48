/*
 * Leads from the choice of a scope to the sharing page. Two scopes open it at once; the third
 * turns on choosing, and the page opens with the ticked rooms once the user confirms them.
 */
import { reactive, ref } from 'vue'
import type { HouseRow } from '@/areas/houses/api/board'
import { ShareScope } from '@/areas/maps/codes'
import { useSelection } from '@/components/list/useSelection'
import { useStepBack } from '@/components/overlay/useStepBack'
import { chooseRecord } from '@/components/pickers/chooseRecord'
import { toast } from '@/core/feedback'
import { open } from '@/core/navigation'

const scopes = [
  { value: ShareScope.chosen, title: '指定可租房源', lines: ['手动勾选单间/多间房源后进行分享'] },
  { value: ShareScope.mine, title: '我的可租房源', lines: ['分享当前账号我维护管理的全部房源'] },
  { value: ShareScope.all, title: '全部可租房源', lines: ['分享平台内当前账号权限可见的所有房源'] },
]

const openShare = (houseScope: ShareScope, houseIds?: string) =>
  open('pages/houseExd/sharingHouse', { type: 2, houseScope, houseIds })

/** Asks which rooms to share, and keeps those that the user ticks across filters and views. */
export function useSharing(rooms: () => readonly HouseRow[]) {
  const isChoosing = ref(false)
  const selection = useSelection({ rows: rooms, key: room => room.houseId })
  useStepBack(isChoosing)

  async function begin(): Promise<void> {
    const scope = await chooseRecord({ title: '选择分享范围', choices: scopes })
    if (!scope) return
    // Ticks from an earlier round must not slip into the new one.
    selection.clear()
    isChoosing.value = scope === ShareScope.chosen
    if (!isChoosing.value) await openShare(scope)
  }

  async function shareChosen(): Promise<void> {
    // Rooms h1 and h2 go out as 'h1,h2'. Neither the ticks nor the choosing state is reset here,
    // so the user can share the same rooms again.
    if (!selection.keys.length) return toast('请选择要分享的房源')
    await openShare(ShareScope.chosen, selection.keys.join())
  }

  // Reactive unwraps the ref, so users of the result read and set `isChoosing` without `.value`.
  return reactive({ isChoosing, selection, begin, shareChosen })
}
