import type { MeterKind } from '../codes'

/** Electric and water meters have the same endpoints, each under its own prefix. */
export const forBothKinds = <Endpoint>(
  declare: (prefix: string, kind: MeterKind) => Endpoint,
): Record<MeterKind, Endpoint> => ({
  electric: declare('/app2b/sd/electric_meter', 'electric'),
  water: declare('/app2b/sd/water_meter', 'water'),
})

export interface OfMeter {
  electricMeterId?: string
  waterMeterId?: string
}

export const ofMeter = (kind: MeterKind, id: string): OfMeter => ({ [`${kind}MeterId`]: id })
