import type { FileRecord } from '@/core/api/files'
import { request, TIMEOUT, type Envelope, type HttpReply } from '@/core/request'
import { sendableForm } from '@/platform/network'
import { isPhone } from '@/platform/result'

/** Where a file belongs; every field goes along with it. */
export interface UploadParams {
  /** The kind of record. */
  bizType: number
  /** The place within it: front or back of a card, pictures or receipts. Empty where the file may show anything. */
  subBizType: number | ''
  /** Of the first file, where the record counts the files of several places through. */
  orderIndex?: number
  /** The record, where there is one already. */
  bizId?: string
  /** 1: opens only with a signed link. */
  isPrivate?: 0 | 1
  /** 1: the same file may be sent only once. */
  isRepeatCheck?: 1
  /** 0: the picture stays as it is. */
  isImgCompress?: 0 | 1
  /** 1: the reply carries a signed link. */
  isGenPresignedUrl?: 0 | 1
  /** The picture is to be read. */
  identifyOcrFlag?: true
  /** It shows a business licence, not an identity card. */
  isEnterpriseOcrFlag?: true
}

export interface Transfer {
  onProgress?: (percent: number) => void
  signal?: AbortSignal
}

/** The slowest line that is worth the wait, in bytes a millisecond. */
const SLOWEST = 50

/** Sends one file to the file store. A broken transfer is a reply without a code. */
export function uploadFile(file: File, params: UploadParams, transfer: Transfer = {}): Promise<Envelope<FileRecord>> {
  const form = new FormData()
  for (const [name, value] of Object.entries(params)) if (value !== undefined) form.append(name, String(value))
  form.append('file', file, file.name)

  // The phones' bridge tells of the end only, so the whole transfer gets its time at once.
  const patience = TIMEOUT + (isPhone ? file.size / SLOWEST : 0)
  const inTurn = file.size > LARGE ? inLargeTurn : inSmallTurn
  const carry = (url: string, token: () => string) => inTurn(() => sendForm(url, token(), form, patience, transfer))
  return request<FileRecord>({ url: '/oss/file_upload', method: 'post', fresh: true, silent: true, carry }).catch(
    () => ({ msg: '上传失败，请重试' }),
  )
}

function createTurns(turns: number) {
  const waiting: (() => void)[] = []
  return async <Reply>(send: () => Promise<Reply>): Promise<Reply> => {
    if (turns > 0) turns--
    else await new Promise<void>(resolve => waiting.push(resolve))
    try {
      return await send()
    } finally {
      const next = waiting.shift()
      if (next) next()
      else turns++
    }
  }
}

/** In bytes: more than a photo has. */
const LARGE = 10 * 1024 * 1024

// On its way a file stands in a phone's memory several times over, and a chosen album page may hold dozens. Videos can take
// minutes, and no photo waits for them.
const inLargeTurn = createTurns(1)
const inSmallTurn = createTurns(2)

/** A video may take minutes, so the time-out counts from the last progress; `patience` is the wait for the first. */
function sendForm(
  url: string,
  token: string,
  form: FormData,
  patience: number,
  { onProgress, signal }: Transfer,
): Promise<HttpReply> {
  return new Promise((resolve, reject) => {
    // It may have been taken back while others were under way.
    if (signal?.aborted) return reject(new Error('The upload was stopped'))
    const transfer = new XMLHttpRequest()
    let timer: ReturnType<typeof setTimeout> | undefined
    const keepWaiting = (time: number) => {
      clearTimeout(timer)
      timer = setTimeout(() => transfer.abort(), time)
    }
    transfer.open('POST', url)
    if (token) transfer.setRequestHeader('Authorization', `Bearer ${token}`)
    transfer.upload.onprogress = ({ loaded, total }) => {
      keepWaiting(TIMEOUT)
      onProgress?.(Math.round((loaded / total) * 100))
    }
    transfer.onerror = transfer.onabort = reject
    transfer.onload = () =>
      resolve({
        status: transfer.status,
        header: name => transfer.getResponseHeader(name),
        text: transfer.responseText,
      })
    transfer.onloadend = () => clearTimeout(timer)
    signal?.addEventListener('abort', () => transfer.abort())
    keepWaiting(patience)
    transfer.send(sendableForm(form))
  })
}
