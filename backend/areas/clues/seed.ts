/*
 * Fills the store with sample leads and enquiries. The present ones come from fixed lists of
 * names, and the position in the list decides times, prices and other details. The past ones are
 * drawn from a chance source, one lead a week. Leads go through the same addClue and closeClue as
 * real ones, under a store set to an earlier moment, while enquiries are written straight into
 * their table. Rooms must exist beforehand.
 */
import { ClueStatus, EnquiryStatus, Pool, PriceUnit, SCATTERED } from '@/areas/clues/codes'
import { Sex } from '@/areas/people/codes'
import { addDays, at, HOUR, today } from '../../clock'
import { entryId } from '../../core/dictionaries'
import { toCity } from '../../core/regions'
import type { Store } from '../../store'
import { sampleEmployee } from '../approvals/seed'
import { addressOf, isLettable } from '../houses/rooms'
import { vacantDays } from '../houses/state'
import { createChance } from '../houses/seed/chance'
import { inventName } from '../houses/seed/people'
import { addClue, closeClue } from './actions'

const { open, won, lost } = ClueStatus
/** One lead of each state in each kind: pool, state, a renter's name and an owner's. */
const stories = [
  [Pool.private, open, '沈知意', '孟广德'],
  [Pool.private, open, '陆明轩', '范秀兰'],
  [Pool.public, open, '苏晚晴', '邵国平'],
  [Pool.public, open, '江一舟', '柳文华'],
  [Pool.private, won, '温书宁', '任建新'],
  [Pool.private, lost, '贺子安', '戴美芳'],
  [Pool.private, ClueStatus.void, '唐雨桐', '龚志强'],
] as const
/**
 * The enquiries below read this list by position without wrapping round, so it needs at least as
 * many entries as there are askers.
 */
const places = ['文三路', '滨江龙湖天街', '未来科技城', '城西银泰']
const { id: cityId, name: cityName } = toCity('杭州市')

export function seedClues(store: Store): void {
  const agent = sampleEmployee(store, 'agent')
  stories.forEach(([clueType, status, renter, owner], index) => {
    // The stories lie 20 hours apart, going back from two hours ago: index 3 gives 62 hours.
    // Adding and closing both use this moment.
    const then = at(store, store.now() - (index * 20 + 2) * HOUR)
    const place = places[index % places.length]
    // Money is in hundredths, so the first renter offers 2,000 to 2,500 a month and the next 2,600
    // to 3,100.
    const price = 250_000 + index * 60_000
    const shared = {
      clueType,
      gender: index % 2 ? Sex.female : Sex.male,
      urgencyLevel: (index % 4) + 1,
      sourceChannelId: entryId('customerSource', index % 2 ? '小红书' : '门店上门'),
      seeTime: addDays(today(store), index),
    }
    const wish = {
      cityId,
      locationInfo: `${place}附近`,
      minMoney: price - 50_000,
      maxMoney: price,
      leasePeriod: 4,
      predictCheckinTime: addDays(today(store), index + 5),
      demandHouseTypeIds: [entryId('demandHouseType', index % 2 ? '一居' : '单间')!],
    }
    const house = {
      id: store.newId(),
      cityId,
      cityName,
      address: `${place}${index + 3}幢`,
      room: (index % 3) + 1,
      livingRoom: 1,
      kitchen: 1,
      toilet: 1,
      area: 48 + index * 12,
      price: price * 2,
      unit: PriceUnit.yuan,
      leasePeriod: 2,
      decorationTypeId: entryId('decoration', '精装'),
    }
    // The index is the eleventh digit of the phone number, so more than ten stories would make
    // numbers that are too long.
    const leads = [
      addClue(then, 'renter', agent, { ...shared, ...wish, name: renter, phone: `1377701000${index}` }),
      addClue(then, 'owner', agent, {
        ...shared,
        name: owner,
        phone: `1377702000${index}`,
        clueHouseType: SCATTERED,
        houseList: [house],
      }),
    ]
    // A lead is added open and then closed, so that closing runs its usual course. A reason is
    // given just for the void ones.
    if (status !== open)
      for (const lead of leads)
        closeClue(then, lead, agent.empId, status, status === ClueStatus.void ? '多次联系不上' : '')
  })

  const { tenantId, deptId } = agent
  // Rooms that can be let and have stood empty for more than three days.
  const vacant = store.houses.rooms
    .by('tenant', tenantId)
    .filter(room => isLettable(room) && vacantDays(store, room) > 3)
  const askers = [
    ['许清越', '常立民'],
    ['白若溪', '严桂英'],
    ['程以航', '汪海涛'],
    ['叶思远', '姚淑珍'],
  ] as const
  askers.forEach(([renter, owner], index) => {
    // There must be as many such rooms as askers. With fewer, room is undefined and reading its id
    // below throws.
    const room = vacant[index]!
    // Both enquiries of a pair share these values. The last pair, index 3, is the cancelled one.
    const shared = {
      tenantId,
      deptId,
      sourceType: index + 1,
      createTime: store.now() - (index * 15 + 1) * HOUR,
      status: index === 3 ? EnquiryStatus.cancelled : EnquiryStatus.pending,
    }
    store.enquiries.add({
      ...shared,
      id: store.newId(),
      kind: 'online',
      name: renter,
      phone: `1377703000${index}`,
      houseId: room.id,
      houseType: room.home.houseType,
      fullAddress: addressOf(store, room),
      seeTime: addDays(today(store), index),
      seeHour: 9 + index * 2,
    })
    // The list of pictures is copied, so adding to the enquiry's list leaves the room's own list
    // alone.
    store.enquiries.add({
      ...shared,
      id: store.newId(),
      kind: 'delegate',
      name: owner,
      phone: `1377704000${index}`,
      type: 1,
      cityId,
      cityName,
      fullAddress: `${places[index]}${index + 8}幢502室`,
      room: index + 1,
      livingRoom: 1,
      kitchen: 1,
      toilet: 1,
      orientation: 2,
      area: 45 + index * 22,
      price: 380_000 + index * 120_000,
      pictures: [...room.pictures],
    })
  })
}

/** A lead every week, all of them closed by now. */
export function seedPastClues(store: Store): void {
  const agent = sampleEmployee(store, 'agent')
  const chance = createChance(51)
  // Runs from 52 weeks ago to two weeks ago, which makes 51 leads. Closing takes six days at most,
  // so even the latest one ended about a week ago.
  for (let week = 52; week > 1; week--) {
    const time = addDays(today(store), -7 * week) + chance.between(9, 18) * HOUR
    const gender = chance.pick([1, 2] as const)
    // Weeks that divide by four bring an owner, the others a renter: 13 owners and 38 renters.
    const kind = week % 4 ? 'renter' : 'owner'
    const place = chance.pick(places)
    const house = { id: store.newId(), cityId, cityName, address: `${place}${week}幢`, room: 2, unit: PriceUnit.yuan }
    const lead = addClue(at(store, time), kind, agent, {
      clueType: Pool.private,
      name: inventName(chance, gender),
      phone: String(13777050000 + week),
      gender,
      urgencyLevel: chance.between(1, 4),
      sourceChannelId: entryId('customerSource', chance.pick(['门店上门', '小红书', '贝壳找房', '老客户推荐'])),
      ...(kind === 'renter'
        ? { cityId, locationInfo: `${place}附近` }
        : { clueHouseType: SCATTERED, houseList: [house] }),
    })
    // The lead is closed under a later store time than it was added. Won stands twice in the list
    // to tip the pick towards it.
    closeClue(at(store, addDays(time, chance.between(1, 6))), lead, agent.empId, chance.pick([won, won, lost]), '')
  }
}
