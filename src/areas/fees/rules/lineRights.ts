import { FeeDirection } from '@/areas/bills/codes'
import type { Decision } from '@/core/api/configuration'
import { jsonOr, unlessOff } from '@/core/decision'

/** What may be done with the lines of a settlement. */
export interface LineRights {
  /** Lines that the system has made may be changed. */
  edit: boolean
  /** The directions in which lines may be added. */
  addList: FeeDirection[]
  delete: boolean
}

const { receive, pay } = FeeDirection
const addable: Partial<Record<string, FeeDirection[]>> = { 0: [], 2: [receive], 3: [pay] }

/** Reads any of the decisions about editing lines; all is allowed where nothing was decided. */
export function lineRights(decided: Decision | undefined): LineRights {
  const { feeAdd, feeDelete } = jsonOr<{ feeAdd?: string | number; feeDelete?: string | number }>({})(decided)
  return {
    edit: unlessOff(decided),
    addList: addable[String(feeAdd)] ?? [receive, pay],
    delete: String(feeDelete) !== '0',
  }
}

export const allRights = lineRights(undefined)
