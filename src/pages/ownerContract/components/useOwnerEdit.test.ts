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
  record.data = withPhotos('a', 'b')
  await edit.submit()
  expect(sent.map(({ rmPicVideoIdList }) => rmPicVideoIdList)).toEqual([[]])
})
