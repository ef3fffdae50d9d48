/*
 * Gives some rooms a past: follow-up notes, a logged change of rent and a few reminders.
 * `seedNotes` walks over the rooms through their stages and hands the chosen ones to `addNotes`.
 * The rooms must exist beforehand, among them `BUSY_ROOM`, `h2` and `h5`.
 */
import { at, HOUR } from '../../../clock'
import type { Store } from '../../../store'
import { addFollowUp } from '../../followUps/actions'
import { logChange } from '../log'
import { BUSY_ROOM, inEveryRoom, inRoom, type Stage } from './stage'

const notes = [
  '电话沟通，客户周末来看房',
  '已带看，客户对采光满意',
  '提醒租客按时交租',
  '房间窗帘已更换',
  '客户嫌价格偏高，可谈',
]

function addNotes({ store, chance, room, signEmpId }: Stage, count: number): void {
  // Counts down so that the oldest note is added first. With a count of 2, the notes lie a few
  // hours more than six and three days back.
  for (let index = count; index > 0; index--) {
    const createTime = store.now() - index * 3 * 24 * HOUR - chance.between(1, 9) * HOUR
    addFollowUp(store, {
      tenantId: room.home.tenantId,
      family: 'houseWhole',
      bizId: room.id,
      content: chance.pick(notes),
      createTime,
      empId: signEmpId,
      isManual: true,
    })
  }
  // Only the log entry is written; the price stays as it is. A room at 165000 is logged as going
  // from 1750 to 1650 yuan.
  logChange(
    at(store, store.now() - 60 * 24 * HOUR),
    room,
    1,
    `租金由${room.price / 100 + 100}元/月调整为${room.price / 100}元/月`,
    signEmpId,
  )
}

export function seedNotes(store: Store): void {
  inEveryRoom(store, (stage, index) => {
    // Takes the rooms at index 6, 17, 28 and so on, which spreads the notes thinly.
    if (index % 11 === 6) addNotes(stage, 2)
  })
  addNotes(inRoom(store, BUSY_ROOM), 12)
  inRoom(store, 'h2').room.reminder = '租客养了一只猫，上门前请先电话联系'
  // These texts go on the home, so every room that shares it shows them.
  const { home } = inRoom(store, 'h5').room
  home.reminder = '公共区域每周三保洁'
  home.alias = '翠苑小筑'
}
