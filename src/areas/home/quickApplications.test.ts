import { expect, it } from 'vitest'
import { companyStorage } from '@/core/storage'
import { loadQuickApplications, quickApplications } from './quickApplications'

it('knows the applications that another edition of the app has saved', () => {
  companyStorage.set('jingan_applyData', [
    { key: 'features3', url: '/pages/todoShare/list' },
    { key: 'knowledge', url: '/pages/gone' },
    { key: 'features9', url: '/pages/gone' },
  ])
  void loadQuickApplications()
  expect(quickApplications.value.map(({ id }) => id)).toEqual(['todos', 'knowledge'])
})
