/*
 * Checks what an edit of a contract's owner sends and what it keeps, with the composable mounted
 * in a component that renders nothing. The record is a plain reactive object, so a test can
 * replace its data between begin and submit, and the fake endpoints note what they are asked. Each
 * test calls begin first, because there is no party before it.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { reactive } from 'vue'
import { editOwnerSigner, type OwnerEdit } from '@/areas/ownerContracts/api/operations'
import type { OwnerContract } from '@/areas/ownerContracts/flows/record'
import { usualOwnerFields } from '@/areas/ownerContracts/rules/fields'
import { emptyOwner } from '@/areas/ownerContracts/rules/record'
import type { RecordState } from '@/components/frame/useRecord'
import { connectEndpoints } from '@/core/endpoint'
import { useOwnerEdit } from './useOwnerEdit'

it('takes away no photo that a colleague has added meanwhile', async () => {
  const sent: OwnerEdit[] = []
  connectEndpoints(({ url, data }) => {
    if (url === editOwnerSigner.path) sent.push(data as OwnerEdit)
    return Promise.resolve({ code: 200, msg: '' })
  })
  const photo = (id: string) => ({ id, bizType: 2, subBizType: 4, origin: '' })
  const withPhotos = (...ids: string[]) =>
    ({ id: 'c', owner: { ...emptyOwner(), name: '李明', fileDTOList: ids.map(photo) } }) as unknown as OwnerContract
  const record = reactive({ data: withPhotos('a'), reload: async () => {} })
  let edit!: ReturnType<typeof useOwnerEdit>
  mount({
    setup: () => void (edit = useOwnerEdit(record as unknown as RecordState<OwnerContract>, usualOwnerFields)),
    render: () => null,
  })
  edit.begin()
  // The newer record comes in the middle of the edit. The form knows only photo a and still has
  // it, so nothing was removed; measured against the newer record, b would look like a removal.
  record.data = withPhotos('a', 'b')
  await edit.submit()
  expect(sent.map(({ rmPicVideoIdList }) => rmPicVideoIdList)).toEqual([[]])
})

it('saves an owner whose identity number came masked', async () => {
  const asked: string[] = []
  connectEndpoints(({ url }) => {
    asked.push(url)
    return Promise.resolve({ code: 200, msg: '', data: { isTrue: 0 } })
  })
  const fields = usualOwnerFields()
  Object.assign(fields.customerInfo.personal.certificateType, { required: 1 })
  // The number carries stars and is left untouched. Neither the check of the form nor a
  // verification may hold such an owner back, which shows when the path of the edit is among those
  // asked.
  const owner = {
    ...emptyOwner(),
    name: '李明',
    certificateType: 1,
    certificateNo: '330102********3045',
    fileDTOList: [],
  }
  const record = reactive({ data: { id: 'c', owner }, reload: async () => {} })
  let edit!: ReturnType<typeof useOwnerEdit>
  mount({
    setup: () => void (edit = useOwnerEdit(record as unknown as RecordState<OwnerContract>, () => fields)),
    render: () => null,
  })
  edit.begin()
  await edit.submit()
  expect(asked).toContain(editOwnerSigner.path)
})

it('goes on with what a draft puts back, and with whom it was typed about', () => {
  const owner = { ...emptyOwner(), name: '李明', phone: '13700001234', paymentNo: '6222', fileDTOList: [] }
  const record = reactive({ data: { id: 'c', owner }, reload: async () => {} })
  let edit!: ReturnType<typeof useOwnerEdit>
  mount({
    setup: () => void (edit = useOwnerEdit(record as unknown as RecordState<OwnerContract>, usualOwnerFields)),
    render: () => null,
  })
  edit.begin()
  const next = { name: '王芳', phone: '13900005678', paymentNo: '6333' }
  // Sources are applied in order: paymentNo becomes 6444 first, then name and phone change, and
  // paymentNo ends as 6333.
  Object.assign(edit.party.value!.form, { paymentNo: '6444' }, next)
  // The way through JSON leaves plain data with no tie to the first edit, as a stored draft would
  // be.
  const kept = JSON.parse(JSON.stringify(edit.party.value!.held)) as object
  // A second begin starts with nothing typed, so the names and numbers expected below can only
  // come from the draft put back on the next line.
  edit.begin()
  Object.assign(edit.party.value!.held, kept)
  expect(edit.party.value!.form).toMatchObject(next)
})
