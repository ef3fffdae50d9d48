/*
 * Answers the searches for houses and for the contracts on them. All start from the company's
 * rooms in the departments that the person sees, narrowed to the house asked for and then to the
 * keyword. The house search goes on to drop rooms that don't suit the purpose, while the contract
 * searches pair the rooms with their open contracts. Pairs are cut to the first page before they
 * are turned into entries, so customers and residents are looked up just for the rows sent. Owner
 * contracts without a house can't be reached through rooms and are matched by their own text.
 */
import { BillParty } from '@/areas/bills/codes'
import { searchHouse, type HouseSearch } from '@/areas/houses/api/houses'
import { searchContractHouses, searchContracts, type ContractHouseEntry } from '@/areas/houses/api/links'
import { RoomStatus, SearchPurpose } from '@/areas/houses/codes'
import { ownerStates } from '@/areas/ownerContracts/codes'
import { ContractModel, tenantStates } from '@/areas/tenantContracts/codes'
import { answer, type Context } from '../../context'
import { is, page } from '../../queries'
import { standingOf } from '../bills/targets'
import { residents, takesOccupants } from '../checkIns/actions'
import { ownerStatus } from '../ownerContracts/state'
import { contactOf, customerOf } from '../people/customers'
import { phoneFor } from '../people/phones'
import { openContracts, tenantStatus } from '../tenantContracts/actions'
import type { Terms } from '../tenantContracts/model'
import { toRow } from './cells'
import { mentions } from './keywords'
import type { Room } from './model'
import { lockedTypeOf } from './roomLock'
import { isHome, isLettable, isPublicPlace, visibleTo } from './rooms'

/**
 * True for the shared part of a house let by the room as well as for a house let whole, since both
 * carry the id of the house.
 */
const isWholeHouse = (room: Room) => isHome(room) && !isPublicPlace(room.home)
const anywhere = () => true

/** Nobody can be taken into a closed room. */
const isOpen = (room: Room) => isLettable(room) && room.setStatus !== RoomStatus.closed

/** Owners and lines belong to whole houses; work and goods also to public areas; everything else to what is let. */
const suits: Partial<Record<number, (room: Room) => boolean>> = {
  [SearchPurpose.reservation]: isOpen,
  [SearchPurpose.tenantContract]: isOpen,
  [SearchPurpose.ownerContract]: isWholeHouse,
  [SearchPurpose.broadband]: isWholeHouse,
  [SearchPurpose.bill]: anywhere,
  [SearchPurpose.goods]: anywhere,
  [SearchPurpose.workOrder]: anywhere,
}

/**
 * An id matches the room itself or its house: "h11" brings the house with all its rooms, "h11a"
 * just that room. Without an id nothing is narrowed here. `visibleTo` has to stay, since the later
 * steps don't check departments again.
 */
const roomsOf = ({ store, me }: Context, { houseId }: HouseSearch): Room[] =>
  store.houses.rooms
    .by('tenant', me.enterprise.tenantId)
    .filter(room => !houseId || room.id === houseId || room.home.id === houseId)
    .filter(visibleTo(store, me))

const isMeant = ({ store }: Context, room: Room, { fuzzyKeyword = '', fuzzyQueryType = 0 }: HouseSearch) =>
  mentions(store, room, fuzzyKeyword.trim(), fuzzyQueryType)

/**
 * Gives 20 rows when no size is asked for. Callers must filter beforehand, or a page would come
 * out short although more rows match.
 */
const firstPage = <Row>(rows: Row[], { current, size = 20 }: HouseSearch) => page(rows, { current, size }).records

/**
 * The part that tenant and owner entries have in common. `whose` chooses the rule by which
 * `phoneFor` shows the customer's phone.
 */
function toEntry(context: Context, room: Room, contract: Terms & { id: string }, whose: 'tenant' | 'owner') {
  const house = toRow(context, room)
  const customer = customerOf(context.store, contract)
  const phone = phoneFor(context.me, whose, contactOf(customer).phone)
  const { id, begin, end } = contract
  const status = standingOf(context.store, contract)
  // The row of the house comes first, so that the contract's `status` and `bizId` win over fields
  // of the same name in it.
  return {
    ...house,
    status,
    statusName: status > 1 ? '合同未审批通过' : '',
    viewAddress: house.fullAddress,
    bizId: id,
    name: customer.name,
    phone,
    beginTime: begin,
    endTime: end,
  }
}

function tenantEntries(context: Context, query: HouseSearch, rooms: Room[]): ContractHouseEntry[] {
  const { store, me } = context
  // One pair for each open contract, so a room with two of them appears twice. The model type is
  // checked here, before paging.
  const found = rooms.flatMap(room =>
    openContracts(store, room.id)
      .filter(({ modelType }) => is(query.modelType, modelType))
      .map(contract => ({ room, contract })),
  )
  return firstPage(found, query).map(({ room, contract }) => {
    const contractStatus = tenantStatus(store, contract)
    const { type, managerName, managerPhone } = customerOf(store, contract)
    // Several contracts may have residents in the same room, so they are narrowed to this one.
    // Their phones follow the rule for check-ins, not the one for tenants.
    const together = residents(store, room.id)
      .filter(({ contractId }) => contractId === contract.id)
      .map(resident => contactOf(customerOf(store, resident)))
      .map(({ name, phone }) => ({ name, phone: phoneFor(me, 'checkIn', phone) }))
    // `together` is sent as JSON text that the receiver has to parse, "[]" when nobody lives there
    // under this contract. A missing manager's phone is passed on as it is, without asking
    // `phoneFor`.
    return {
      ...toEntry(context, room, contract, 'tenant'),
      contractMainId: contract.id,
      contractNo: contract.number,
      customerType: type,
      managerName,
      managerPhone: managerPhone && phoneFor(me, 'tenant', managerPhone),
      feeBearer: contract.details.feeBearer,
      disabled: !takesOccupants(store, contract),
      constituteType: contract.modelType === ContractModel.oneHouse ? 1 : 2,
      contractStatus,
      contractStatusName: tenantStates[contractStatus].text,
      together: JSON.stringify(together),
    }
  })
}

function ownerEntries(context: Context, query: HouseSearch, rooms: Room[]): ContractHouseEntry[] {
  const { store } = context
  // Contracts are looked up by house, so of a shared house it is the shared part, which carries
  // the house's id, that finds them and not its single rooms.
  const found = rooms.flatMap(room =>
    store.ownerContracts
      .by('home', room.id)
      .filter(({ ended }) => !ended)
      .map(contract => ({ room, contract })),
  )
  return firstPage(found, query).map(({ room, contract }) => {
    const contractStatus = ownerStatus(store, contract)
    return {
      ...toEntry(context, room, contract, 'owner'),
      contractStatus,
      contractStatusName: ownerStates[contractStatus].text,
    }
  })
}

/** Contracts with a typed address, which are still to be tied to their house. */
function untiedOwnerEntries({ store, me }: Context, { fuzzyKeyword = '', houseId }: HouseSearch): ContractHouseEntry[] {
  const keyword = fuzzyKeyword.trim()
  // These contracts have no house that an id could match, and without a keyword all the untied
  // ones would be listed.
  if (houseId || !keyword) return []
  // This starts from the contracts of all companies, so the check of `tenantId` is what keeps the
  // others' out.
  return store.ownerContracts
    .all()
    .filter(({ tenantId, homeIds, ended }) => tenantId === me.enterprise.tenantId && !homeIds.length && !ended)
    .map(contract => {
      const { name, phone } = contactOf(customerOf(store, contract))
      const contractStatus = ownerStatus(store, contract)
      // The keyword is compared with these finished entries, so a phone is found by what
      // `phoneFor` lets the person see of it. The ids stay empty because there is no house yet;
      // the typed address stands in for both addresses.
      return {
        houseId: '',
        housePid: '',
        fullAddress: contract.details.fullAddress,
        viewAddress: contract.details.fullAddress,
        bizId: contract.id,
        name,
        phone: phoneFor(me, 'owner', phone),
        beginTime: contract.begin,
        endTime: contract.end,
        contractStatus,
        contractStatusName: ownerStates[contractStatus].text,
      }
    })
    .filter(({ name, phone, fullAddress }) => [name, phone, fullAddress].some(text => text.includes(keyword)))
}

const meantRooms = (context: Context, query: HouseSearch) =>
  roomsOf(context, query).filter(room => isMeant(context, room, query))

/**
 * A missing or unlisted `useBiz` finds nothing in `suits`, as `Number(undefined)` is NaN, and
 * falls back to `isLettable`. The purpose is applied before paging, so unsuitable rooms take no
 * places on the page.
 */
export const searchHandlers = [
  answer(searchHouse, (query, context) =>
    firstPage(meantRooms(context, query).filter(suits[Number(query.useBiz)] ?? isLettable), query).map(room => ({
      ...toRow(context, room),
      bizId: room.id,
      preferentialPrice: room.preferentialPrice,
      lockedType: lockedTypeOf(context.store, room),
    })),
  ),
  answer(searchContracts, (query, context) => {
    const rooms = meantRooms(context, query)
    // Whatever isn't the owner's side counts as the tenant's, a missing type included. There the
    // contract's id moves to `contractId` and `bizId` is emptied, while owner entries keep it in
    // `bizId`.
    if (query.relationType !== BillParty.owner)
      return tenantEntries(context, query, rooms).map(row => ({ ...row, bizId: '', contractId: row.bizId }))
    return [...ownerEntries(context, query, rooms), ...untiedOwnerEntries(context, query)]
  }),
  answer(searchContractHouses, (query, context) => tenantEntries(context, query, meantRooms(context, query))),
]
