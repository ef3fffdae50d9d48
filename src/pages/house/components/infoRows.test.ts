import { expect, it } from 'vitest'
import type { HouseView } from '@/areas/houses/api/view'
import { HouseType } from '@/areas/houses/codes'
import { blankFiling } from '@/areas/houses/rules/records'
import { infoRows, type InfoRow } from './infoRows'

const textsIn = (rows: InfoRow[] | undefined) => rows?.flatMap(([, text]) => text || [])

it('shows whatever was filed of a house', () => {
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
