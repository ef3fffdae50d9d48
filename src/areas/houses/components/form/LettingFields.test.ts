/*
 * Mounts the letting fields on a room whose tag is absent from the dictionary that the faked
 * endpoint returns.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { reactive } from 'vue'
import { connectEndpoints } from '@/core/endpoint'
import { blankRoom } from '../../rules/records'
import LettingFields from './LettingFields.vue'

it('lets a tag be taken off that the company no longer has', async () => {
  connectEndpoints(async () => ({ code: 200, data: [{ id: '1', name: '近地铁' }] }))
  const model = reactive({ ...blankRoom(), tagList: ['带阳台'] })
  const fields = mount(LettingFields, { props: { model } })
  await flushPromises()
  const chip = fields.findAll('button').find(one => one.text() === '带阳台')!
  await chip.trigger('click')
  expect(model.tagList).toEqual([])
  // The same button is pressed again, so the chip has to stay on screen after its tag has left the
  // model.
  await chip.trigger('click')
  expect(model.tagList).toEqual(['带阳台'])
})
