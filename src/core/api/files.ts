import { change, get, post, type ById } from '@/core/endpoint'

export interface FileRecord {
  id: string
  /** The link; private files need a signed one. */
  origin: string
  /** A small copy of a picture. */
  small?: string
  /** A ready picture of a video. */
  videoOrigin?: string
  /** The signed link, when the upload asked for one. */
  presignedOrigin?: string
  fileExt?: string
  fileOriginName?: string
  bizId?: string
  bizType?: number
  subBizType?: number
  orderIndex?: number
}

/** A file as it is sent with the slot that it fills. */
export type Annex = Required<Pick<FileRecord, 'id' | 'bizType' | 'subBizType'>>

export const getOssUrl = post<{ url: string; validSeconds: number }, string>('/oss/get_oss_url')
/** Signed links by the links asked for. */
export const getBatchOssUrl = post<{ urlList: string[]; validSeconds: number }, Record<string, string>>(
  '/oss/get_batch_oss_url',
)
export const removePic = get<ById>('/oss/file_remove?id', { change: true })
export const updatePic = change<Partial<FileRecord> & { id: string }>('/oss/file_update', { repeatable: true })
