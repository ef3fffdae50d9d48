import { flushPromises } from '@vue/test-utils'
import { effectScope, ref } from 'vue'
import { expect, it, vi } from 'vitest'
import type { FileRecord } from '@/core/api/files'
import type { Envelope } from '@/core/request'
import { uploadFile, type UploadParams } from './uploadFile'
import { useUploads } from './useUploads'

vi.mock('./uploadFile')

it('keeps the order of choice and hands over only what the back end has', async () => {
  const answers = new Map<string, (reply: Envelope<FileRecord>) => void>()
  const places: UploadParams[] = []
  vi.mocked(uploadFile).mockImplementation((file, params) => {
    places.push(params)
    return new Promise(resolve => answers.set(file.name, resolve))
  })
  const answer = async (
    name: string,
    reply: Envelope<FileRecord> = { code: '200', data: { id: name, origin: name } },
  ) => {
    answers.get(name)!(reply)
    await flushPromises()
  }
  const files = ref<FileRecord[]>([{ id: 'old', origin: 'old' }])
  const ids = () => files.value.map(file => file.id)
  const { uploads, add, remove, retry, reason } = effectScope().run(() =>
    useUploads(files, () => ({ bizType: 6, subBizType: 1, orderIndex: 3 })),
  )!

  add(['a', 'b', 'c', 'd', 'e'].map(name => new File([], name)))
  expect(places.map(place => place.orderIndex)).toEqual([4, 5, 6, 7, 8])
  await answer('c')
  await answer('a')
  expect(ids()).toEqual(['old', 'a', 'c'])
  remove(uploads.value[4]!)
  await answer('d')
  await answer('e', { code: '400', msg: '文件已损坏' })
  expect(reason()).toBe('请等待上传完成后再操作')
  await answer('b', { msg: '上传失败，请重试' })
  expect(uploads.value.map(upload => upload.state)).toEqual(['done', 'done', 'failed', 'done'])
  expect(reason()).toBe('有文件上传失败，请重试或删除')

  // The screen changes its list while a file is still to come.
  files.value = files.value.filter(file => file.id !== 'old')
  await flushPromises()
  void retry(uploads.value.find(upload => upload.state === 'failed')!)
  await answer('b')
  expect(ids().sort()).toEqual(['a', 'b', 'c'])
  expect(reason()).toBeUndefined()

  // The form is filled anew: what is said of a file from now on belongs to its new record.
  files.value = files.value.map(file => ({ ...file }))
  await flushPromises()
  uploads.value[0]!.record!.subBizType = 12
  expect(files.value[0]!.subBizType).toBe(12)
})
