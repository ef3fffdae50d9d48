/*
 * Decides whether a room matches what was typed into the search box. A list of functions collects
 * the texts to search for each kind, and mentions runs either the one chosen or all of them until
 * one matches. Tenants, occupants and owners are looked up through the store at that moment, so
 * the result follows the current contracts and check-ins.
 */
import type { Store } from '../../store'
import { residents } from '../checkIns/actions'
import { openContracts } from '../tenantContracts/actions'
import { customerOf } from '../people/customers'
import { latestOwnerContract } from '../ownerContracts/state'
import type { Room } from './model'
import { addressOf, communityOf, fullNameOf } from './rooms'

type Texts = (store: Store, room: Room) => string[]

const tenants = (store: Store, room: Room) => openContracts(store, room.id).map(contract => customerOf(store, contract))
const occupants = (store: Store, room: Room) => residents(store, room.id).map(resident => customerOf(store, resident))
/**
 * The contract belongs to the home, so its rooms share their owners. Without one, [[]].flat() is
 * empty and there is nobody to map.
 */
const owners = (store: Store, room: Room) =>
  [latestOwnerContract(store, room.home.id) ?? []].flat().map(contract => customerOf(store, contract))

/** What a house is looked for by, in the order of the search box's kinds from 1 on. */
const texts: Texts[] = [
  (_store, room) => [room.number],
  (store, room) => {
    // City, area and address are joined without spaces, so a keyword can run across their borders.
    const { cityName, areaName, name } = communityOf(store, room.home)
    return [`${cityName}${areaName}${addressOf(store, room)}`, `${name}${fullNameOf(room)}`, room.home.alias]
  },
  (_store, room) => [room.home.doorplate, fullNameOf(room)],
  (store, room) => tenants(store, room).flatMap(({ name, managerName }) => [name, managerName]),
  (store, room) => tenants(store, room).flatMap(({ phone, managerPhone }) => [phone, managerPhone]),
  (store, room) => owners(store, room).map(({ name }) => name),
  (store, room) => owners(store, room).map(({ phone }) => phone),
  (_store, room) => room.tags,
  (_store, room) => [room.comment],
  (store, room) => occupants(store, room).map(({ name }) => name),
  (store, room) => occupants(store, room).map(({ phone }) => phone),
]

/** Kind 0 looks everywhere. A keyword of several words, such as the title of a house's detail, asks for each of them. */
export function mentions(store: Store, room: Room, keyword: string, kind: number): boolean {
  // Kind 1 picks the first entry. Kind 0 reads index -1, which is undefined, so all entries are
  // tried, as for a number past the end.
  const wanted = texts[kind - 1]
  // An empty keyword becomes one empty word, which any text contains; a kind that yields no texts
  // still does not match.
  const words = keyword.split(/\s+/)
  return (wanted ? [wanted] : texts).some(textsOf => {
    const found = textsOf(store, room)
    // The words may sit in different texts, but one kind has to supply them all: a tenant's name
    // and a tag do not add up.
    return words.every(word => found.some(text => text.includes(word)))
  })
}
