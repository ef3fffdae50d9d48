import { AuditScene } from '@/areas/approvals/codes'
import { lengthOf, lengthText } from '@/areas/billPlan/rules/dates'
import {
  checkInStat,
  listCheckedInByHouseId,
  listCheckInPeriods,
  listCheckInPersonsByHouse,
  listCheckIns,
  listStaysOfPerson,
  type CheckInCriteria,
  type CheckInPeriod,
  type PersonStay,
} from '@/areas/checkIns/api'
import { CheckInStatus, CheckInType } from '@/areas/checkIns/codes'
import { settlementText } from '@/areas/checkIns/rules/record'
import { ContractModel } from '@/areas/tenantContracts/codes'
import { listSigningPeriods } from '@/areas/tenantContracts/api/drafting'
import { rentTermsText } from '@/areas/billPlan/rules/payment'
import { formatDate } from '@/core/date'
import { withRight } from '../../checks'
import { answer, ownRecord, type Context } from '../../context'
import { is, isAmong, isWithinDays, newestFirst, page } from '../../queries'
import type { Store } from '../../store'
import { departmentOfEmployee, departmentsBelow } from '../accounts/departments'
import { mentions } from '../houses/keywords'
import { anyRoom, communityOf, findRoom, scopeOf } from '../houses/rooms'
import { placeOf } from '../houses/whereabouts'
import { contactOf, customerOf } from '../people/customers'
import { tenantStatus } from '../tenantContracts/actions'
import { contractsInForce } from '../tenantContracts/calculators'
import { addressOfContract } from '../tenantContracts/view'
import { checkInStatus, residents } from './actions'
import { signFlagOf } from './documents'
import { isTenantsOwn, isVisible } from './guards'
import type { CheckIn } from './model'
import { auditStatusIn, terminateTypeOf, toCheckIn } from './views'

const allOfCompany = ({ store, me }: Context): CheckIn[] =>
  store.checkIns.all().filter(stay => stay.tenantId === me.enterprise.tenantId && !stay.isDeleted)

function typeOf(store: Store, { contractId }: CheckIn): CheckInType {
  const contract = store.tenantContracts.get(contractId)
  if (!contract) return CheckInType.noContract
  return contract.modelType === ContractModel.oneHouse ? CheckInType.oneHouse : CheckInType.severalHouses
}

function isMentioned(store: Store, stay: CheckIn, keyword: string): boolean {
  const contract = store.tenantContracts.get(stay.contractId)
  const occupant = customerOf(store, stay)
  const people = [
    occupant,
    contactOf(occupant),
    ...stay.coResidents,
    ...(contract ? [customerOf(store, contract)] : []),
  ]
  return (
    people.some(({ name, phone }) => name.includes(keyword) || phone.includes(keyword)) ||
    !!contract?.number.includes(keyword) ||
    mentions(store, anyRoom(store, stay.roomId)!, keyword, 0)
  )
}

/** The stays that meet everything but the state. */
function staysFor(context: Context, query: CheckInCriteria & { id?: string }): CheckIn[] {
  const { store } = context
  const roomIds = query.houseId || query.housePid ? scopeOf(context, query) : undefined
  const keyword = query.fuzzyKeyword?.trim()
  const depts = departmentsBelow(store, query.deptId)
  const handlerDepts = departmentsBelow(store, query.checkInDeptId)
  const within = (name: 'beginTime' | 'endTime' | 'signTime' | 'actualEndTime', time: number | undefined) =>
    isWithinDays(time, query[`${name}Begin`], query[`${name}End`])
  return allOfCompany(context).filter(stay => {
    const { home } = anyRoom(store, stay.roomId)!
    return (
      is(query.id, () => stay.id) &&
      (roomIds?.includes(stay.roomId) ?? isVisible(context, stay)) &&
      is(query.contractId, () => stay.contractId) &&
      is(query.checkInType, () => typeOf(store, stay)) &&
      is(query.houseType, () => home.houseType) &&
      is(query.maintainerId, () => home.maintainerId) &&
      is(query.checkInEmpId, () => stay.signEmpId) &&
      isAmong(depts, home.deptId) &&
      isAmong(handlerDepts, departmentOfEmployee(store, stay.signEmpId)) &&
      is(query.signFlag, () => signFlagOf(store, stay)) &&
      is(query.terminateType, () => terminateTypeOf(store, stay)) &&
      is(query.quiteConfirmType, () => stay.ended?.how === 'left' && stay.quit?.awaits) &&
      is(query.auditStatus, () => auditStatusIn(store, stay, AuditScene.checkIn)) &&
      is(query.quitAuditStatus, () => auditStatusIn(store, stay, AuditScene.checkOut)) &&
      within('beginTime', stay.begin) &&
      within('endTime', stay.end) &&
      within('signTime', stay.signTime) &&
      within('actualEndTime', stay.ended?.how === 'left' ? stay.ended.time : undefined) &&
      (!keyword || isMentioned(store, stay, keyword))
    )
  })
}

const staysOfPhone = (context: Context, phone: string) =>
  newestFirst(allOfCompany(context).filter(stay => customerOf(context.store, stay).phone === phone))

const periodsOfPhone = (context: Context, phone: string): CheckInPeriod[] =>
  staysOfPhone(context, phone)
    .filter(({ ended }) => !ended)
    .map(({ id, roomId, begin, end }) => {
      const { store } = context
      const { cityName, areaName } = communityOf(store, anyRoom(store, roomId)!.home)
      return {
        id,
        cityName,
        areaName,
        fullAddress: placeOf(store, roomId).fullAddress,
        beginTime: begin,
        endTime: end,
      }
    })

function toPersonStay(context: Context, stay: CheckIn): PersonStay {
  const { store } = context
  const { id, fullAddress, status, modelType, contractId, periodMonth, beginTime, endTime } = toCheckIn(context, stay)
  const contract = isTenantsOwn(store, stay) ? store.tenantContracts.get(contractId) : undefined
  return {
    ...{ id, fullAddress, status, modelType, contractId, periodMonth, beginTime, endTime },
    checkInType: typeOf(store, stay),
    contractStatus: contract && tenantStatus(store, contract),
    price: contract?.price ?? stay.price,
    payInfo: contract ? rentTermsText(contract) : settlementText(stay),
    signPeriod: endTime ? lengthText(lengthOf(formatDate(beginTime), formatDate(endTime))) : undefined,
  }
}

export const checkInListHandlers = [
  ...withRight('mk_contract_renter', [
    answer(listSigningPeriods, ({ phone }, context) => ({
      renterContractSignPeriodDTOList: contractsInForce(context)
        .filter(contract => contactOf(customerOf(context.store, contract)).phone === phone)
        .map(contract => ({
          id: contract.id,
          fullAddress: addressOfContract(context.store, contract),
          beginTime: contract.begin,
          endTime: contract.end,
        })),
      houseCheckInPeriodDTOList: context.me.marks.has('mk_house_check_in') ? periodsOfPhone(context, phone) : [],
    })),
  ]),
  ...withRight('mk_house_check_in', [
    answer(listCheckIns, (query, context) => {
      const stays = staysFor(context, query).filter(
        stay => !query.status || checkInStatus(stay) === Number(query.status),
      )
      const found = page(newestFirst(stays), query)
      return { ...found, records: found.records.map(stay => toCheckIn(context, stay)) }
    }),
    answer(checkInStat, (query, context) => {
      const states = staysFor(context, query).map(checkInStatus)
      const count = (wanted: CheckInStatus) => states.filter(status => status === wanted).length
      return {
        totalQuantity: states.length,
        checkedInQuantity: count(CheckInStatus.checkedIn),
        checkedOutQuantity: count(CheckInStatus.checkedOut),
        invalidQuantity: count(CheckInStatus.void),
      }
    }),
    answer(listCheckInPeriods, ({ phone }, context) => periodsOfPhone(context, phone)),
  ]),
  ...withRight(
    ['mk_house_check_in', 'mk_contract_tenant_ck'],
    [
      answer(listStaysOfPerson, ({ phone, checkInId, contractId }, context) => {
        const { store } = context
        const origin = () =>
          ownRecord(context, store.checkIns.get(checkInId) ?? store.tenantContracts.get(contractId), '入住信息不存在')
        const whole = phone.includes('*') ? contactOf(customerOf(store, origin())).phone : phone
        return staysOfPhone(context, whole).map(stay => toPersonStay(context, stay))
      }),
    ],
  ),
  answer(listCheckedInByHouseId, ({ id }, context) =>
    residents(context.store, findRoom(context, id).id).map(resident => ({
      id: resident.id,
      name: customerOf(context.store, resident).name,
    })),
  ),
  answer(listCheckInPersonsByHouse, ({ id }, context) =>
    residents(context.store, findRoom(context, id).id).map(resident => {
      const { name, phone } = toCheckIn(context, resident)
      return { id: resident.id, name, phone }
    }),
  ),
]
