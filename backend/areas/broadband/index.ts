// The broadband records stand with their houses; this is the list of them all.
import { countBroadband, listBroadband, type BroadbandCriteria, type BroadbandRow } from '@/areas/broadband/api'
import { Expiry, expiryStates } from '@/areas/broadband/codes'
import { isPersonal } from '@/areas/houses/rules/checks'
import { broadbandCycles, broadbandUnits, holderTypes, nameOf } from '@/areas/houses/rules/options'
import { blankBroadband, type Broadband } from '@/areas/houses/rules/records'
import { daysBetween, formatDate, parseDate } from '@/core/date'
import { maskNumber } from '@/core/text'
import type { Area } from '../../area'
import { withRight } from '../../checks'
import { addDays, addMonths, today } from '../../clock'
import { answer, type Context } from '../../context'
import { dictionaryEntries } from '../../core/dictionaries'
import { is, isWithinDays, page } from '../../queries'
import type { Store } from '../../store'
import { deviceMatcher } from '../devices/search'
import type { Room } from '../houses/model'
import { addressOf, isHome } from '../houses/rooms'
import { createStages, MAIN_COMPANY } from '../houses/seed/stage'

/**
 * In days, with the limit included: -1 is expired, 0 to 30 is due soon, 31 is normal.
 */
const DUE_WITHIN = 30
const providers = dictionaryEntries('broadbandProvider')

/**
 * Turns a stored line into a list row. The state is worked out from today's date at each request
 * and not stored, so a line moves from normal to due soon without any write.
 */
function toRow(store: Store, room: Room, line: Broadband): BroadbandRow {
  const statusDays = line.overdueTime ? daysBetween(today(store), line.overdueTime) : undefined
  // A line without an end date counts as infinitely far from it and so is normal, while statusDays
  // stays undefined.
  const left = statusDays ?? Infinity
  const overdueStatus = left < 0 ? Expiry.expired : left <= DUE_WITHIN ? Expiry.dueSoon : Expiry.normal
  // An empty account type becomes undefined instead of 0. The account number leaves only for a
  // personal holder, and then masked.
  return {
    ...{ houseId: room.id, fullAddress: addressOf(store, room), overdueStatus, statusDays, price: line.price },
    overdueStatusName: expiryStates[overdueStatus].text,
    accountType: Number(line.accountType) || undefined,
    accountTypeName: nameOf(holderTypes, line.accountType),
    accountName: line.accountName,
    accountNo: isPersonal(line) ? maskNumber(line.accountNo, 1) : undefined,
    ispTypeName: providers.find(({ id }) => id === line.ispTypeId)?.name,
    priceTypeName: nameOf(broadbandUnits, line.priceType),
    paymentModeName: nameOf(broadbandCycles, line.paymentMode),
    beginUseTime: parseDate(line.beginUseTime)?.getTime(),
    overdueTime: parseDate(line.overdueTime)?.getTime(),
  }
}

/**
 * Serves both the list and the counts. It leaves overdueStatus alone on purpose of its callers:
 * the list filters by it afterwards, while the counts need the rows of all three states.
 */
function select(context: Context, { fuzzyKeyword = '', ...query }: BroadbandCriteria): BroadbandRow[] {
  const { store, me } = context
  // The matcher knows department and maintainer under other names, so the two are renamed and the
  // rest of the query is passed on with them.
  const { signDeptId: deptId, signEmpId: maintainerId, ...place } = query
  const matches = deviceMatcher(context, { ...place, deptId, maintainerId })
  // Every criterion must hold, but the keyword needs to occur in only one of the five texts. Its
  // default is the empty text, which they all contain. Unlike the other text searches of the
  // vendor lists, this one respects case.
  const suits = (room: Room, line: Broadband) =>
    is(query.houseId, room.id) &&
    matches({ roomId: room.id, sn: '' }) &&
    is(query.ispTypeId, line.ispTypeId) &&
    is(query.accountType, Number(line.accountType)) &&
    (['installTime', 'beginUseTime', 'overdueTime'] as const).every(day =>
      isWithinDays(line[day], query[`${day}Begin`], query[`${day}End`]),
    ) &&
    [room.number, addressOf(store, room), line.broadbandAccount, line.accountName, line.repairPhone].some(text =>
      text.includes(fuzzyKeyword),
    )
  // Rows are ordered by end date, the earliest first, so expired lines lead. A line without an end
  // date takes the largest number and goes last.
  return store.houses.rooms
    .by('tenant', me.enterprise.tenantId)
    .filter(isHome)
    .flatMap(room =>
      room.home.broadband && suits(room, room.home.broadband) ? toRow(store, room, room.home.broadband) : [],
    )
    .sort((one, other) => (one.overdueTime ?? Number.MAX_VALUE) - (other.overdueTime ?? Number.MAX_VALUE))
}

function seed(store: Store): void {
  const { stageOf } = createStages(store, MAIN_COMPANY)
  // Chosen around the limit of 30 days: -12 gives one expired line, 3 and 21 give two due soon,
  // and the other nine are normal.
  const daysLeft = [-12, 3, 21, 95, 140, 180, 210, 260, 300, 330, 345, 360]
  // The first home is skipped and keeps no broadband from this seed. At least twelve more must
  // follow, or the lookup below yields undefined and the assignment throws.
  const homes = store.houses.rooms.by('tenant', MAIN_COMPANY).filter(isHome).slice(1)
  daysLeft.forEach((days, number) => {
    const room = homes[number]!
    const end = addDays(today(store), days)
    // The term covers twelve months with both ends included: an end on 30 June 2026 gives a
    // beginning on 1 July 2025.
    const begin = formatDate(addDays(addMonths(end, -12), 1))
    // Three providers are used in turn, so the dictionary must hold at least that many.
    const { id: ispTypeId, name: ispName } = providers[number % 3]!
    // Even numbers pay by the year and odd ones do not. Numbers divisible by 4 are held by a
    // person, the others by the company, so the personal lines here are all yearly.
    const isYearly = number % 2 === 0
    room.home.broadband = {
      ...blankBroadband(),
      ...{
        ispTypeId,
        ispName,
        speedM: [100, 300, 500][number % 3],
        installTime: begin,
        beginUseTime: begin,
        overdueTime: formatDate(end),
      },
      ...(isYearly
        ? { price: 96_000, priceType: '2', paymentMode: '12' }
        : { price: 9950, priceType: '1', paymentMode: '3' }),
      ...(number % 4
        ? { accountType: '2', accountName: '杭州青禾公寓管理有限公司' }
        : { accountType: '1', accountName: stageOf(room).people.person().name }),
      ...{
        broadbandAccount: `0571${88_200_100 + number * 37}`,
        broadbandPassword: `kd${8200 + number}`,
        repairPhone: `1395700100${number % 3}`,
      },
      ...{ wifiAccount: `Halvik-${room.home.doorplate}`, wifiPassword: `welcome${room.home.doorplate}` },
    }
  })
}

export const broadband: Area = {
  seed,
  seedAfter: ['houses'],
  handlers: [
    withRight('mk_smartDevices', [
      answer(listBroadband, (query, context) =>
        page(
          select(context, query).filter(row => is(query.overdueStatus, row.overdueStatus)),
          query,
        ),
      ),
      answer(countBroadband, (query, context) => {
        // Selected once and counted three times, so the three figures come from the same rows.
        const rows = select(context, query)
        const count = (state: Expiry) => rows.filter(({ overdueStatus }) => overdueStatus === state).length
        return {
          normalCount: count(Expiry.normal),
          dueCount: count(Expiry.dueSoon),
          expiredCount: count(Expiry.expired),
        }
      }),
    ]),
  ],
}
