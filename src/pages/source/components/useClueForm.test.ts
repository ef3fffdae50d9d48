import { flushPromises, mount } from '@vue/test-utils'
import { h } from 'vue'
import { expect, it } from 'vitest'
import { connectEndpoints } from '@/core/endpoint'
import { provideScreen } from '@/core/navigation/screen'
import { useClueForm } from './useClueForm'

it('begins a lead with the company’s usual city and gender, though its settings only come with a later tap', async () => {
  const replies: Record<string, unknown> = {
    '/bizconfig/module_field_config/get': { fieldsObj: { cityId: { default: 'b' }, gender: { default: 2 } } },
    '/basic/tenant_city/list': [{ id: 'a' }, { id: 'b' }],
  }
  let isOnline = false
  connectEndpoints(async ({ url }) => {
    if (!isOnline && url.includes('config')) throw new Error('offline')
    return { code: '200', msg: '', data: replies[url] }
  })
  let clue!: ReturnType<typeof useClueForm>
  const form = {
    setup: () => void (clue = useClueForm('renter', () => (clue.form.cityId ??= clue.cities.value[0]?.id))),
    render: () => null,
  }
  const entry = { id: 'screen', route: 'pages/source/addsource/index', query: {}, forms: new Set() }
  mount({ setup: () => (provideScreen(entry as never), () => h(form)) })
  await flushPromises()
  isOnline = true
  dispatchEvent(new Event('pointerdown'))
  await flushPromises()
  expect(clue.form).toMatchObject({ cityId: 'b', gender: 2 })
})
