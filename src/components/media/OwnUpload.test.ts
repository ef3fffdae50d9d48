/*
 * Mounts OwnUpload with choosing, uploading and recognition mocked, so that the test decides when
 * each card counts as read. A file's name becomes its record's id, and by that id the test finds
 * the function that ends the reading.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import type { FileRecord } from '@/core/api/files'
import { chooseUploads } from './chooseUploads'
import OwnUpload from './OwnUpload.vue'
import { readIdentityCard, type IdentityCard } from './recognise'
import { uploadFile } from './uploadFile'

vi.mock('./chooseUploads')
vi.mock('./recognise')
vi.mock('./uploadFile')

it('takes nothing from the photo of a card that was removed before it was read', async () => {
  URL.createObjectURL = URL.revokeObjectURL = () => ''
  const read = new Map<string, () => void>()
  vi.mocked(uploadFile).mockImplementation(async ({ name }) => ({ code: '200', data: { id: name, origin: name } }))
  // Each reading stays pending until its entry in the map is called, which lets the two answers
  // come in any order.
  vi.mocked(readIdentityCard).mockImplementation(
    ({ id }) => new Promise(resolve => read.set(id, () => resolve({ name: id } as IdentityCard))),
  )
  const names: string[] = []
  const upload = mount(OwnUpload, {
    props: {
      modelValue: [] as FileRecord[],
      'onUpdate:modelValue': (modelValue: FileRecord[]) => upload.setProps({ modelValue }),
      params: { bizType: 2, subBizType: 1 },
      maxLength: 1,
      onIdentityCard: ({ name }) => names.push(name),
    },
  })
  const add = async (name: string) => {
    vi.mocked(chooseUploads).mockResolvedValue([new File([], name)])
    await upload.get('.add').trigger('click')
    await flushPromises()
  }

  await add('wrong')
  await upload.get('.remove').trigger('click')
  await add('right')
  // The card still there is read first and the removed one after it, so a late answer that still
  // counted would add a second name.
  read.get('right')!()
  await flushPromises()
  read.get('wrong')!()
  await flushPromises()
  expect(names).toEqual(['right'])
})
