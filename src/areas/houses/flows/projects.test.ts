/*
 * Checks against a faked, paged gateway that `listBuildings` fills in a building's missing
 * project.
 */
import { expect, it } from 'vitest'
import { connectEndpoints } from '@/core/endpoint'
import { listBuildings } from './projects'

it('finds the project of a building on any page, where the board leaves it out', async () => {
  connectEndpoints(async ({ url, data }) => {
    if (url.includes('diagram')) return { code: 200, data: { records: [{ buildigInfoId: 'b2' }], total: 1, pages: 1 } }
    const { current } = data as { current: number }
    // Page 1 holds project p1 with building b1, page 2 holds p2 with b2, so b2 is found only by
    // reading past the first page.
    const buildingInfoList = [{ id: `b${current}`, buildingNo: '1' }]
    return {
      code: 200,
      data: { records: [{ id: `p${current}`, name: '西溪店', buildingInfoList }], total: 2, pages: 2 },
    }
  })
  const { data } = await listBuildings({ current: 1, size: 10 })
  expect(data?.records).toMatchObject([{ buildingProjectId: 'p2' }])
})
