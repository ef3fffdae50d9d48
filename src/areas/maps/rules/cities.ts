import type { IdName } from '@/core/endpoint'

/**
 * What a map does once it knows the device's city: it goes there, offers to go there, or says that the company
 * doesn't work there. `chosenId` is the city that the user was shown last, if any.
 */
export function afterLocating(
  locatedId: string,
  chosenId: string | undefined,
  openCities: readonly IdName[],
): 'go' | 'offer' | 'closed' {
  if (locatedId === chosenId) return 'go'
  if (!openCities.some(({ id }) => id === locatedId)) return 'closed'
  return chosenId ? 'offer' : 'go'
}

/** The map and the platform end a district's name differently ("区", "县", "市"). Of several that fit, the last counts. */
export function matchDistrict<District extends IdName>(
  districts: readonly District[],
  mapName: string,
): District | undefined {
  const stem = mapName.length > 2 ? mapName.slice(0, -1) : mapName
  if (!stem || !districts.some(({ name }) => name.includes(stem))) return undefined
  return districts.findLast(({ name }) => name.startsWith(stem) || stem.startsWith(name))
}

/** A map's address without its city and district, which stand before it wherever it is shown. */
export function streetOf(address: string, districts: readonly IdName[]): string {
  const names = districts.map(({ name }) => name).join('|')
  return address.replace(new RegExp(`^(.{2,20}?[省市州盟区])?(${names})`), '') || address
}
