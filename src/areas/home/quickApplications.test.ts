/*
 * Checks that saved entries are matched by key or else by screen, and that one matching neither is
 * dropped.
 */
import { expect, it } from 'vitest'
import { session } from '@/core/session'
import { companyStorage } from '@/core/storage'
import { loadQuickApplications, quickApplications } from './quickApplications'

it('knows the applications that another edition of the app has saved', () => {
  session.marks.value = new Set(['mk_house_vacantSearch'])
  companyStorage.set('jingan_applyData', [
    { key: 'features3', url: '/pages/todoShare/list' },
    { key: 'features4', url: '/pages/houseSubcontract/houseMap/index' },
    { key: 'knowledge', url: '/pages/gone' },
    { key: 'features9', url: '/pages/gone' },
  ])
  // Not awaited: the kept list is in place before the first `await`, so the expectation needs no
  // reply.
  void loadQuickApplications()
  expect(quickApplications.value.map(({ id }) => id)).toEqual(['todos', 'houseMap', 'knowledge'])
})
