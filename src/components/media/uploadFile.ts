import type { FileRecord } from '@/core/api/files'
import type { Envelope } from '@/core/request'
import { session } from '@/core/session'
import { buildSettings } from '@/core/settings'

/** Where a file belongs; every field goes along with it. */
export interface UploadParams {
  /** The kind of record. */
  bizType: number
  /** The place within it: front or back of a card, pictures or receipts. */
  subBizType: number
  orderIndex?: number
  /** The record, where there is one already. */
  bizId?: string
  /** 1: opens only with a signed link. */
  isPrivate?: 0 | 1
  /** 0: the picture stays as it is. */
  isImgCompress?: 0 | 1
  /** 1: the reply carries a signed link. */
  isGenPresignedUrl?: 0 | 1
}

export interface Transfer {
  onProgress?: (percent: number) => void
  signal?: AbortSignal
}

/** Sends one file to the file store. A broken transfer is a reply without a code. */
export function uploadFile(
  file: File,
  params: UploadParams,
  { onProgress, signal }: Transfer = {},
): Promise<Envelope<FileRecord>> {
  const form = new FormData()
  for (const [name, value] of Object.entries(params)) if (value !== undefined) form.append(name, String(value))
  form.append('file', file, file.name)

  return new Promise(resolve => {
    const request = new XMLHttpRequest()
    const broken = () => resolve({ msg: '上传失败，请重试' })
    request.open('POST', `${buildSettings.gatewayBaseUrl}/oss/file_upload`)
    if (session.token.value) request.setRequestHeader('Authorization', `Bearer ${session.token.value}`)
    request.upload.onprogress = ({ loaded, total }) => onProgress?.(Math.round((loaded / total) * 100))
    request.onerror = request.onabort = broken
    request.onload = () => {
      if (request.status !== 200) return broken()
      try {
        resolve(JSON.parse(request.responseText) as Envelope<FileRecord>)
      } catch {
        broken()
      }
    }
    signal?.addEventListener('abort', () => request.abort())
    request.send(form)
  })
}
