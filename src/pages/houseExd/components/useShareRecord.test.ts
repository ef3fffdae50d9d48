/*
 * Drives a share record through a save, a lost change and further saves against a fake endpoint
 * that notes the scope of each request.
 */
import { expect, it } from 'vitest'
import { ShareScope, ShareTarget } from '@/areas/maps/codes'
import type { ShareSettings } from '@/areas/marketing/api/promotion'
import { connectEndpoints } from '@/core/endpoint'
import { useShareRecord } from './useShareRecord'

const { mine, all } = ShareScope

it('saves the former scope again where nobody knows whether the new one was taken', async () => {
  const scopes: ShareScope[] = []
  let isLost = false
  const share = useShareRecord<ShareSettings>({
    title: '看房',
    visibleScope: mine,
    selectHouseIdList: [],
    shareTarget: ShareTarget.tenants,
    empId: 'e1',
  })
  // The scope is noted before the answer is decided, so a lost request leaves its entry too.
  connectEndpoints(({ data }) => {
    scopes.push((data as ShareSettings).visibleScope)
    return isLost ? Promise.reject(new Error('lost')) : Promise.resolve({ code: 200, data: 's1' })
  })
  await share.save()
  isLost = true
  await share.change({ visibleScope: all })
  isLost = false
  // The rejected request makes the save end in false, and change then puts the former scope back.
  expect(share.form.visibleScope).toBe(mine)
  await share.save()
  await share.save()
  expect(scopes).toEqual([mine, all, mine])
})
