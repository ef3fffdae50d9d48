import { onScopeDispose, reactive, ref, watch, type Ref } from 'vue'
import type { FileRecord } from '@/core/api/files'
import { update } from '@/core/copy'
import { toast } from '@/core/feedback'
import { isOk, isServiceFailure } from '@/core/request'
import { uploadFile, type UploadParams } from './uploadFile'

/** A file in the order of the list, from the moment it was chosen. */
export interface Upload {
  key: number
  state: 'running' | 'done' | 'failed'
  /** In per cent, where the way there tells of any. */
  progress?: number
  /** The back end's record, once the file is there. */
  record?: FileRecord
  source?: File
  /** Shows a fresh file without asking the back end for it. */
  localUrl?: string
  stop?: () => void
}

interface UploadOptions {
  onDone?: (file: FileRecord) => void
  /** The file's `orderIndex`, where that isn't its place in the list. */
  orderOf?: (upload: Upload) => number | undefined
  /** What a save is refused with while a file is under way. */
  waitText?: string
}

let counter = 0

/**
 * The files of a form: those that were there, and those being added. `files` only ever
 * holds what the back end has; `reason()` tells why the form must wait.
 */
export function useUploads(
  files: Ref<FileRecord[]>,
  place: () => UploadParams,
  { onDone, orderOf, waitText = '请等待上传完成后再操作' }: UploadOptions = {},
) {
  const uploads = ref<Upload[]>([])

  const done = () => uploads.value.filter(upload => upload.state === 'done')

  // The screen may load or change its list while files are under way.
  watch(
    () => [...files.value],
    records => {
      const known = done()
      if (known.map(upload => upload.record?.id).join() !== records.map(file => file.id).join())
        uploads.value = [
          ...records.map(record => known.find(upload => upload.record?.id === record.id) ?? kept(record)),
          ...uploads.value.filter(upload => upload.state !== 'done'),
        ]
      // A form that is filled anew has the same files in other records, and saves those.
      done().forEach((upload, index) => (upload.record = records[index]))
    },
    { immediate: true },
  )

  function publish() {
    files.value = uploads.value.flatMap(upload => (upload.state === 'done' && upload.record ? [upload.record] : []))
  }

  function add(sources: File[]) {
    const fresh = sources.map(source =>
      reactive<Upload>({
        key: counter++,
        state: 'running',
        source,
        localUrl: URL.createObjectURL(source),
      }),
    )
    uploads.value.push(...fresh)
    for (const upload of fresh) void send(upload)
  }

  async function send(upload: Upload) {
    if (!upload.source) return
    const control = new AbortController()
    update(upload, { state: 'running', progress: undefined, stop: () => control.abort() })
    const { orderIndex: first = 1, ...params } = place()
    const orderIndex = first - 1 + (orderOf?.(upload) ?? uploads.value.indexOf(upload) + 1)
    const reply = await uploadFile(
      upload.source,
      { ...params, orderIndex },
      {
        signal: control.signal,
        onProgress: percent => (upload.progress = percent),
      },
    )
    if (control.signal.aborted) return
    if (isOk(reply) && reply.data) {
      update(upload, { state: 'done', record: reply.data })
      publish()
      onDone?.(reply.data)
      return
    }
    toast(reply.msg || '上传失败，请重试')
    // Sending again helps against a bad connection or a failure of the service, not against a refusal.
    if (reply.code === undefined || isServiceFailure(reply)) upload.state = 'failed'
    else remove(upload)
  }

  function remove(upload: Upload) {
    upload.stop?.()
    uploads.value.splice(uploads.value.indexOf(upload), 1)
    if (upload.localUrl) URL.revokeObjectURL(upload.localUrl)
    if (upload.state === 'done') publish()
  }

  function reason(): string | undefined {
    if (uploads.value.some(upload => upload.state === 'running')) return waitText
    if (uploads.value.some(upload => upload.state === 'failed')) return '有文件上传失败，请重试或删除'
  }

  onScopeDispose(() => {
    for (const { localUrl, stop } of uploads.value) {
      stop?.()
      if (localUrl) URL.revokeObjectURL(localUrl)
    }
  })

  return { uploads, add, remove, retry: send, reason }
}

const kept = (record: FileRecord): Upload => ({ key: counter++, state: 'done', record })
