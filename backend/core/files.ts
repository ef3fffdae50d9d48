import { createHmac, randomUUID } from 'node:crypto'
import { extname } from 'node:path'
import { getBatchOssUrl, getOssUrl, removePic, updatePic, type FileRecord } from '@/core/api/files'
import { answer, answerLink, FileReply, fail, ownRecord, type Context } from '../context'
import type { UploadedFile } from '../http/multipart'
import type { Store } from '../store'

export interface StoredFile extends Omit<FileRecord, 'origin'> {
  fileExt: string
  bytes: Buffer
  isPrivate: boolean
  /** Empty for what comes with the system: everybody sees it, nobody changes it. */
  tenantId: string
  /** Who uploaded it. */
  empId?: string
}

/** Links to private files carry this mark and open nothing until they are signed. */
const PRIVATE = 'ext=1_'

const types: Record<string, string> = {
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  png: 'image/png',
  gif: 'image/gif',
  webp: 'image/webp',
  mp4: 'video/mp4',
  mp3: 'audio/mpeg',
  m4a: 'audio/mp4',
  aac: 'audio/aac',
  pdf: 'application/pdf',
}

const linkTo = ({ id, fileExt, isPrivate }: StoredFile) =>
  `/gateway/oss/isc/file/${id}.${fileExt}${isPrivate ? `?${PRIVATE}${id}` : ''}`

function toFileRecord(file: StoredFile): FileRecord {
  const { bytes: _bytes, isPrivate: _isPrivate, tenantId: _tenantId, empId: _empId, ...record } = file
  return { ...record, origin: linkTo(file) }
}

/** The files as details show them, in the order of their ids. */
export const filesByIds = (store: Store, ids: string[] = []): FileRecord[] =>
  ids.flatMap(id => store.common.files.get(id) ?? []).map(toFileRecord)

const signatureOf = (store: Store, link: string, expires: number) =>
  createHmac('sha256', store.common.signingKey).update(`${link}|${expires}`).digest('hex')

/** A file that the person may change: one of their own, or any for an administrator. */
function findFile(context: Context, id: string): StoredFile {
  const file = ownRecord(context, context.store.common.files.get(id), '文件不存在')
  const { employee } = context.me
  return employee.isAdmin || file.empId === employee.empId ? file : fail('只能修改或删除本人上传的文件')
}

/** Other links stay as they are: public ones, and those to files of another company. */
function signLink({ store, me }: Context, url: string, validSeconds: number): string {
  const file = store.common.files.get(url.split(PRIVATE)[1]?.split('&')[0] ?? '')
  if (file?.tenantId !== me.enterprise.tenantId) return url
  const link = linkTo(file)
  const expires = store.now() + Number(validSeconds) * 1000
  return `${link}&expires=${expires}&signature=${signatureOf(store, link, expires)}`
}

interface UploadForm {
  file?: UploadedFile
  bizId?: string
  bizType?: string
  subBizType?: string
  orderIndex?: string
  isPrivate?: string
  isGenPresignedUrl?: string
}

export const fileHandlers = [
  answerLink('/oss/file_upload', ({ file, bizId = '', isPrivate, isGenPresignedUrl, ...form }: UploadForm, context) => {
    if (!file?.bytes?.length) fail('请选择文件')
    const stored: StoredFile = {
      id: randomUUID(),
      fileExt:
        extname(file.name)
          .slice(1)
          .toLowerCase()
          .replace(/[^a-z0-9]/g, '') || 'bin',
      fileOriginName: file.name,
      bizId,
      bizType: Number(form.bizType ?? 1),
      subBizType: Number(form.subBizType ?? 1),
      orderIndex: Number(form.orderIndex ?? 1),
      bytes: file.bytes,
      isPrivate: isPrivate === '1',
      tenantId: context.me.enterprise.tenantId,
      empId: context.me.employee.empId,
    }
    context.store.common.files.set(stored.id, stored)
    const record = toFileRecord(stored)
    return isGenPresignedUrl === '1' ? { ...record, presignedOrigin: signLink(context, record.origin, 1800) } : record
  }),

  answerLink(
    '/oss/isc/file/:name',
    ({ name, expires, signature }: { name: string; expires?: string; signature?: string }, { store }) => {
      const file = store.common.files.get(name.split('.')[0]!)
      if (!file) return new FileReply(Buffer.from('文件不存在'), 'text/plain; charset=utf-8', 404)
      const isSigned = Number(expires) > store.now() && signature === signatureOf(store, linkTo(file), Number(expires))
      if (file.isPrivate && !isSigned) return new FileReply(Buffer.from('链接已失效'), 'text/plain; charset=utf-8', 403)
      return new FileReply(file.bytes, types[file.fileExt] ?? 'application/octet-stream')
    },
    { isChange: false },
  ),

  answer(getOssUrl, ({ url, validSeconds }, context) => signLink(context, url, validSeconds)),
  answer(getBatchOssUrl, ({ urlList, validSeconds }, context) =>
    Object.fromEntries(urlList.map(url => [url, signLink(context, url, validSeconds)])),
  ),

  answer(removePic, ({ id }, context) => void context.store.common.files.delete(findFile(context, id).id)),
  answer(updatePic, ({ id, bizId, bizType, subBizType, orderIndex }, context) => {
    const file = findFile(context, id)
    const changes = Object.entries({ bizId, bizType, subBizType, orderIndex }).filter(
      ([, value]) => value !== undefined,
    )
    Object.assign(file, Object.fromEntries(changes))
  }),
]
