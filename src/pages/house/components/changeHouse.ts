/*
 * Carries out the changes that concern a house as a unit: opening, closing or deleting it, and
 * switching between letting it whole and by rooms. Each exported function asks the user first and
 * sends the request from the dialog's submit step, so nothing is sent before they agree. The main
 * difficulty is the target: depending on the house and the change, a request needs either the
 * house's own id or its `housePid`. Both functions resolve to whether the change went through.
 */
import { HouseType, OpenOrClose } from '@/areas/houses/codes'
import {
  houseDeleteHousePid,
  houseDeleteRoom,
  houseOpenClose,
  openCloseRoom,
  shareToWhole,
  wholeToShare,
} from '@/areas/houses/api/houses'
import { centralizedToShare, centralizedToWhole } from '@/areas/houses/api/projects'
import type { HouseView } from '@/areas/houses/api/view'
import { confirm } from '@/components/overlay/dialogs'
import { chooseRecord } from '@/components/pickers/chooseRecord'
import { toast } from '@/core/feedback'
import { okReply, type Envelope } from '@/core/request'
import { isCentralized, isLetByRoom, isOwnParent, isPublicPlace } from '@/areas/houses/rules/identity'

type Change = 'activate' | 'close' | 'delete'

interface ChangeText {
  title: string
  tips: string
  done: string
  danger: boolean
  /**
   * Takes the id of one room, while `house` below takes the `housePid`. Both are plain strings, so
   * the compiler won't notice if they are swapped.
   */
  room: (houseId: string) => Promise<Envelope>
  house: (housePid: string) => Promise<Envelope>
}

/**
 * As a Record over `Change`, this has to gain an entry whenever a change is added. Its texts serve
 * both the choice of extent and the plain confirmation.
 */
const changes: Record<Change, ChangeText> = {
  activate: {
    title: '激活房源',
    tips: '激活后，房源可以重新出租',
    done: '激活成功',
    danger: false,
    room: houseId => openCloseRoom({ houseId, op: OpenOrClose.open }),
    house: housePid => houseOpenClose({ housePid, op: OpenOrClose.open }),
  },
  close: {
    title: '关闭房源',
    tips: '关闭后，房源不再出租',
    done: '关闭成功',
    danger: true,
    room: houseId => openCloseRoom({ houseId, op: OpenOrClose.close }),
    house: housePid => houseOpenClose({ housePid, op: OpenOrClose.close }),
  },
  delete: {
    title: '删除房源',
    tips: '删除后不可恢复',
    done: '删除成功',
    danger: true,
    room: id => houseDeleteRoom({ id }),
    house: housePid => houseDeleteHousePid({ housePid }),
  },
}

/** What the change is about: this room, or the whole house that it belongs to. */
async function changeExtent(
  { id, housePid, fullAddress, pubFullAddress }: HouseView,
  { title, danger, tips }: ChangeText,
  submit: (extent: { isRoom: boolean; id: string }) => Promise<boolean>,
): Promise<boolean> {
  // The request is sent by `submit` with the chosen value, so each value pairs `isRoom` with the
  // id that fits it: the room's own id, or the `housePid` for the whole house.
  const extent = await chooseRecord({
    title,
    tips,
    danger,
    confirmText: title,
    submit,
    choices: [
      { value: { isRoom: true, id }, title: '仅当前房间', lines: [fullAddress] },
      {
        value: { isRoom: false, id: housePid },
        title: '整套房源',
        lines: [[pubFullAddress, '包含所有房间'].filter(Boolean).join('，')],
      },
    ],
  })
  // The values offered are objects and so truthy; only a dialog that ends without a choice gives
  // false.
  return !!extent
}

/** Opens, closes or deletes a house, or one room of it. True once that is done. */
export async function changeHouse(house: HouseView, change: Change): Promise<boolean> {
  const text = isPublicPlace(house) ? { ...changes[change], title: '删除公区' } : changes[change]
  const send = async ({ isRoom, id }: { isRoom: boolean; id: string }): Promise<boolean> => {
    // `isRoom` picks the call and `id` has to be the matching one. A failed request gives
    // undefined here, so no success message appears and the dialog is told false.
    const reply = await okReply((isRoom ? text.room : text.house)(id))
    if (reply) toast(isPublicPlace(house) ? '操作成功' : text.done)
    return reply !== undefined
  }
  // Only a house that has a parent, and isn't a public place, leaves open whether the room or the
  // whole is meant. The others go on to a plain confirmation.
  if (!isOwnParent(house) && !isPublicPlace(house)) return changeExtent(house, text, send)
  const { title, tips, danger } = text
  // A project's rooms are deleted one by one, also those that are let whole.
  const isRoom = change === 'delete' && house.houseType === HouseType.centralized && !isLetByRoom(house)
  return confirm({
    title: `确定要${title}吗？`,
    tips: `${house.fullAddress}\n${tips}`,
    danger: danger && title,
    confirmText: title,
    // Deleting a centralized house that isn't let by room sends `house.id` to the room call;
    // closing that same house sends its `housePid` to the house call.
    submit: () => send({ isRoom, id: isRoom ? house.id : house.housePid }),
  })
}

/** Between letting a house whole and letting its rooms. */
export function convertHouse(house: HouseView, to: 'whole' | 'shared'): Promise<boolean> {
  // The kind of house picks the pair of calls here and `to` picks one of the two at submit, which
  // makes four possible calls that all take a single `id`.
  const toWhole = isCentralized(house) ? centralizedToWhole : shareToWhole
  const toShared = isCentralized(house) ? centralizedToShare : wholeToShare
  return confirm({
    title: to === 'whole' ? '确定要切换为整租吗？' : '确定要切换为合租吗？',
    tips: `切换后按${to === 'whole' ? '整套' : '房间'}出租，请核对切换后的房源信息`,
    confirmText: '确认切换',
    async submit() {
      // A suite of a project is converted by its own id; any room of a shared house stands for it.
      const id = isCentralized(house) && !isOwnParent(house) ? house.housePid : house.id
      const reply = await okReply((to === 'whole' ? toWhole : toShared)({ id }))
      if (reply) toast('切换成功')
      return reply !== undefined
    },
  })
}
