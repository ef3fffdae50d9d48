/*
 * Checks the rows that describe a house or a room type, looking at their texts rather than their
 * labels, so that a value left out of the rows or decoded wrongly is noticed.
 */
import { expect, it } from 'vitest'
import type { RoomType } from '@/areas/houses/api/projects'
import type { HouseView } from '@/areas/houses/api/view'
import { HouseType } from '@/areas/houses/codes'
import { blankFiling } from '@/areas/houses/rules/records'
import { infoRows, roomTypeRows, type InfoRow } from './infoRows'

/**
 * Drops empty texts together with undefined ones, so a row without a value doesn't count.
 */
const textsIn = (rows: InfoRow[] | undefined) => rows?.flatMap(([, text]) => text || [])

it('shows whatever was filed of a house', () => {
  // Fills each blank field with a date, which passes both as plain text and where a row formats a
  // day.
  const entered = Object.entries(blankFiling()).map(([name, value]) => [name, value || '2024-03-05'])
  const filed = { ...(Object.fromEntries(entered) as HouseView), checkPlatform: '1' }
  // The region stands there by its name alone.
  expect(textsIn(infoRows.filing?.(filed, () => undefined))).toHaveLength(entered.length - 1)
})

it('shows the texts of a room that is let by itself', () => {
  const room = {
    houseType: HouseType.shared,
    title: '朝南主卧',
    promotionDesc: '近地铁',
    tagList: [],
    receptionRequireIdList: [],
  }
  const texts = textsIn(infoRows.room?.(room as unknown as HouseView, () => undefined))
  expect(texts).toEqual(expect.arrayContaining(['朝南主卧', '近地铁']))
})

it('names the choices of a room type, which counts them from 0', () => {
  // The 0 has to become 1 before the lookup, and the 1 has to become 2.
  const rows = roomTypeRows({ waterType: 0, electricityType: 1 } as RoomType, () => undefined)
  expect(textsIn(rows)).toEqual(expect.arrayContaining(['民水', '商业用电']))
})
