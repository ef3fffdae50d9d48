import type { OfferedHouse } from '@/areas/clues/api'
import type { DateValue } from '@/core/date'
import { is, isAmong, isSet, isWithinDays } from '../../queries'
import type { Store } from '../../store'
import { departmentOfEmployee, departmentsBelow } from '../accounts/departments'
import type { Clue, Enquiry } from './model'

/** Reads a list's query, whose criteria come by name; a range is a name with "Begin" and "End". */
function reading(asked: object) {
  const query = asked as Record<string, string | number | undefined>
  const ends = (name: string) => [query[`${name}Begin`], query[`${name}End`]] as const
  const overlaps = (name: string, least: number | undefined, most = least) => {
    const [begin, end] = ends(name)
    return (!isSet(begin) || (most ?? -1) >= Number(begin)) && (!isSet(end) || (least ?? Infinity) <= Number(end))
  }
  return {
    query,
    overlaps,
    equals: <Row>(row: Row, ...keys: (keyof Row & string)[]) => keys.every(key => is(query[key], row[key])),
    during: (name: string, time: DateValue | undefined) => isWithinDays(time, ...ends(name)),
    mentions: (...texts: (string | undefined)[]) =>
      texts.some(text => text?.includes(String(query.fuzzyKeyword ?? ''))),
    fits: ({ room, area, price }: Partial<OfferedHouse>) =>
      (Number(query.room) === 9 ? (room ?? 0) >= 5 : is(query.room, room)) &&
      overlaps('area', area) &&
      overlaps('price', price),
  }
}

export function clueMatches(store: Store, asked: object, clue: Clue): boolean {
  const { query, equals, during, overlaps, mentions, fits } = reading(asked)
  const within = (wanted: unknown, deptId = '') =>
    isAmong(departmentsBelow(store, wanted as string | undefined), deptId)
  const houses = clue.houseList ?? []
  return (
    equals(clue, 'id', 'status', 'urgencyLevel', 'leasePeriod', 'sourceChannelId', 'followStatus', 'assigneeId') &&
    mentions(clue.name, clue.phone, clue.locationInfo, ...houses.map(({ address }) => address)) &&
    (['createTime', 'seeTime', 'predictCheckinTime'] as const).every(name => during(name, clue[name])) &&
    overlaps('money', clue.maxMoney && (clue.minMoney ?? 0), clue.maxMoney) &&
    (!query.demandHouseType || clue.demandHouseTypeIds.includes(String(query.demandHouseType))) &&
    within(query.assigneeDeptId, clue.deptId) &&
    is(query.dispatchUser, clue.dispatcherId) &&
    within(query.dispatchUserDeptId, departmentOfEmployee(store, clue.dispatcherId)) &&
    (clue.kind === 'renter' || houses.some(house => fits(house) && equals(house, 'decorationTypeId')))
  )
}

export function enquiryMatches(asked: object, enquiry: Enquiry): boolean {
  const { equals, during, mentions, fits } = reading(asked)
  return (
    equals(enquiry, 'id', 'status', 'houseType', 'sourceType', 'cityId', 'type', 'orientation') &&
    mentions(enquiry.name, enquiry.phone, enquiry.fullAddress) &&
    during('seeTime', enquiry.seeTime) &&
    during('createTime', enquiry.createTime) &&
    during('time', enquiry.createTime) &&
    fits(enquiry)
  )
}
