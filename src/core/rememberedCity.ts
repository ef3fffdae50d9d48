import type { City } from './api/regions'
import { companyStorage } from './storage'

// Lists and maps open on the city that the user worked in last.

interface StoredCity {
  cityId: string
  cityName: string
  lat?: number
  lng?: number
}

export function rememberedCity(): City | undefined {
  const stored = companyStorage.get<StoredCity>('cityObj')
  return stored?.cityId ? { id: stored.cityId, name: stored.cityName, lat: stored.lat, lng: stored.lng } : undefined
}

/** The position may be any place in the city. Without a city, none is remembered. */
export function rememberCity(city: City | undefined): void {
  const stored: StoredCity | undefined = city && { cityId: city.id, cityName: city.name, lat: city.lat, lng: city.lng }
  companyStorage.set('cityObj', stored)
}
