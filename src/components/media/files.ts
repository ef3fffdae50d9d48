import type { FileRecord } from '@/core/api/files'
import { extensionOf } from '@/platform/files'

export type FileKind = 'picture' | 'video' | 'audio' | 'sheet' | 'text' | 'pdf' | 'slides'

/** What it takes to show a file. */
export type ShownFile = Omit<FileRecord, 'id'>

const kinds: Record<string, FileKind> = {
  mp4: 'video',
  avi: 'video',
  mov: 'video',
  aac: 'audio',
  mp3: 'audio',
  m4a: 'audio',
  xls: 'sheet',
  xlsx: 'sheet',
  doc: 'text',
  docx: 'text',
  pdf: 'pdf',
  ppt: 'slides',
  pptx: 'slides',
}

/** "pdf"; empty where nothing tells. */
export const endingOf = ({ fileExt, fileOriginName, origin }: Partial<FileRecord>): string =>
  fileExt?.toLowerCase() || extensionOf(fileOriginName ?? '') || extensionOf((origin ?? '').split('?')[0]!)

/** How a file is shown; whatever isn't known is a picture. */
export const fileKind = (file: Partial<FileRecord>): FileKind => kinds[endingOf(file)] ?? 'picture'

/** What requests carry of a list of files. */
export const uploadedIds = (files: readonly FileRecord[]): string[] => files.map(file => file.id)

/** Pictures in their order and then the video, as requests that take both want them. */
export const picturesThenVideo = (files: readonly FileRecord[]): FileRecord[] =>
  files.toSorted((one, other) => Number(fileKind(one) === 'video') - Number(fileKind(other) === 'video'))
