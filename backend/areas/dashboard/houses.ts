import { Nature } from '@/areas/analysis/codes'
import type { HouseFigures } from '@/areas/houses/api/board'
import { daysOf } from '@/areas/dashboard/rules/links'
import { HouseType } from '@/areas/houses/codes'
import { SigningKind } from '@/areas/tenantContracts/codes'
import { daysBetween } from '@/core/date'
import { filterRate } from '@/core/money'
import type { Store } from '../../store'
import { rankSignings, signingsOf } from '../analysis/signings'
import { closedQuantity } from '@/areas/houses/rules/figures'
import { monthOf, percent } from '../analysis/spans'
import { targetOf } from '../analysis/targets'
import { anyRoom } from '../houses/rooms'
import type { TenantContract } from '../tenantContracts/model'
import { selectTenantContracts } from '../tenantContracts/search'
import { houseFigures } from './lists'
import type { Figures, Question } from './question'

/** The rate of the house list, with what it is made of: closed rooms are not to be had. */
function rateOf(...inventories: HouseFigures[]) {
  const sum = (figureOf: (figures: HouseFigures) => number | undefined) =>
    inventories.reduce((total, one) => total + (figureOf(one) ?? 0), 0)
  const roomTotal = sum(one => one.totalRoomQuantity)
  const [rentAlready, closed] = [sum(one => one.rentAlreadyQuantity), sum(closedQuantity)]
  return {
    rentRateRule: 2,
    houseTotal: sum(one => one.totalHouseQuantity),
    roomTotal,
    rentAlready,
    lockedQuantity: closed,
    rentRatePercent: filterRate(percent(rentAlready, roomTotal - closed)),
    realTimeVacantRatePercent: filterRate(
      percent(
        sum(one => one.vacantQuantity),
        roomTotal - closed,
      ),
    ),
  }
}

const overview = (question: Question) =>
  rateOf(houseFigures(question, question.placeOf(question.card.titleParams!).query))

const BY_SIGNING_DAY = 2

const ranking =
  (nature: Nature) =>
  ({ context, deptId, type }: Question) => {
    const signTimeType = type === BY_SIGNING_DAY ? BY_SIGNING_DAY : 1
    const signings = signingsOf(context, nature, monthOf(context.store.now()), { deptId, signTimeType })
    const maySee = context.me.marks.has(
      nature === Nature.letOut ? 'mk_house_houseRanking_ckqys' : 'mk_house_harvestRanking_ckqys',
    )
    // The first five, and the person's own place.
    const top = (by: 'emp' | 'dept') =>
      rankSignings(context, signings, by)
        .filter((row, index) => index < 5 || row.isMySelf)
        .map(row => (maySee ? row : { rank: row.rank, name: row.name, isMySelf: row.isMySelf }))
    return { type: signTimeType, processEmpRankList: top('emp'), processDeptRankList: top('dept') }
  }

/** How long its room stood empty before it. */
function daysToLet(store: Store, { id, roomIds: [roomId], begin }: TenantContract): number {
  const ends = store.tenantContracts
    .by('room', roomId)
    .flatMap(other =>
      other.id !== id && other.begin < begin && other.ended?.how !== 'void' ? (other.ended?.time ?? other.end) : [],
    )
  const readySince = anyRoom(store, roomId)?.readySince ?? begin
  return Math.max(daysBetween(ends.length ? Math.max(...ends) : readySince, begin), 0)
}

const targetScopes = { all: 0, share: HouseType.shared, whole: HouseType.whole, centralized: HouseType.centralized }

export const houseCardFigures: Figures = {
  HOUSE_OVERVIEW: overview,
  HOUSE_OVERVIEW_DECENTRALIZED: overview,
  HOUSE_OVERVIEW_CENTRALIZED: overview,
  HOUSE_REAL_TIME_VACANT_RATE: question =>
    rateOf(houseFigures(question, {}), houseFigures(question, { houseType: String(HouseType.centralized) })),
  HOUSE_RENT_RANK({ context, deptId, button }) {
    const sign = button!.sign as keyof typeof targetScopes
    const { goal, realize, diff } = targetOf(context, Nature.letOut, { deptId, houseType: targetScopes[sign] })
    return { [`${sign}Realize`]: realize, [`${sign}Goal`]: goal, [`${sign}Diff`]: diff }
  },
  HOUSE_RENTER_RANK: ranking(Nature.letOut),
  HOUSE_OWNER_RANK: ranking(Nature.takeIn),
  HOUSE_AVG_RENT_DAYS({ context, deptId, today }) {
    const averages = (['thisMonth', 'prevMonth', 'thisYear'] as const).map(period => {
      const { beginTime: signTimeStart, endTime: signTimeEnd } = daysOf(period, today)!
      const days = selectTenantContracts(context, {
        deptId,
        signTypeList: [SigningKind.fresh],
        signTimeStart,
        signTimeEnd,
      })
        .filter(({ roomIds }) => roomIds.length)
        .map(contract => daysToLet(context.store, contract))
      return [period, Math.round(days.reduce((sum, one) => sum + one, 0) / (days.length || 1))] as const
    })
    return Object.fromEntries(averages)
  },
}
