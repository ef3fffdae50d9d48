import { lazy } from '@/components/common/lazy'
import { commentEdit, roomRemindContentEdit } from '../api/houses'
import type { Fen } from '@/core/money'
import type { Envelope } from '@/core/request'
import { hasMark } from '@/core/session'
import { isPublicPlace, type HouseIdentity } from '../rules/identity'
import { houseMark } from '../rules/rights'
import { openPopup } from '@/components/overlay/dialogs'

export type NoteKind = 'remark' | 'reminder'

interface Note {
  name: string
  short: string
  hint: string
  removalTip: string
  clean: (text: string) => string
  save: (houseId: string, text: string) => Promise<Envelope>
}

/** The two texts that staff keep with a house or room. */
export const notes: Record<NoteKind, Note> = {
  remark: {
    name: '房间备注',
    short: '备注',
    hint: '仅员工可见',
    removalTip: '删除后，不再恢复',
    clean: text => text.trim(),
    save: (houseId, comment) => commentEdit({ houseId, comment }),
  },
  reminder: {
    name: '房间提醒',
    short: '提醒',
    hint: '输入内容后，每次进入房间都会自动弹窗提醒；内容为空则不弹',
    removalTip: '删除后，再次进入房间将不再提醒',
    clean: text => text.replace(/\s+/g, ''),
    save: (houseId, remindContent) => roomRemindContentEdit({ houseId, remindContent }),
  },
}

/** "房间提醒", and "公区提醒" where nobody lives. */
export const noteName = (kind: NoteKind, house: Pick<HouseIdentity, 'houseType'>): string =>
  isPublicPlace(house) ? `公区${notes[kind].short}` : notes[kind].name

const NotePopup = lazy(() => import('../components/NotePopup.vue'))
const PricePopup = lazy(() => import('../components/PricePopup.vue'))

interface NotedHouse {
  id: string
  houseType: number
  /** 1: a partner's house, which is only looked at. */
  isCooperation?: number
}

const mayEditNote = (kind: NoteKind, { houseType, isCooperation }: NotedHouse): boolean =>
  !isCooperation && hasMark(houseMark(kind, { houseType }))

/** Shows a note, and lets those who may change it. Answers the text that was saved; empty when it was removed. */
export const openNote = (
  kind: NoteKind,
  house: NotedHouse,
  text: string,
  startEditing = false,
): Promise<string | undefined> => {
  const canEdit = mayEditNote(kind, house)
  const { id: houseId, houseType } = house
  return openPopup(NotePopup, { kind, houseId, houseType, text, canEdit, startEditing: startEditing && canEdit })
}

/** Asks for a new rent by the month. Answers it once it is saved. */
export const changePrice = (house: { houseId: string; actualPrice: Fen; basePrice: Fen }): Promise<Fen | undefined> =>
  openPopup(PricePopup, house)
