import type { Position } from '@/platform/location'

const average = (values: number[]) => Number((values.reduce((sum, value) => sum + value, 0) / values.length).toFixed(6))

/** Where the bubble of several places stands. */
export const middle = (places: Position[]): Position => ({
  lat: average(places.map(({ lat }) => lat)),
  lng: average(places.map(({ lng }) => lng)),
})
