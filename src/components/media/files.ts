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

/** How a file is shown; whatever isn't known is a picture. */
export function fileKind({ fileExt, fileOriginName, origin }: Partial<FileRecord>): FileKind {
  const extension = fileExt || extensionOf(fileOriginName ?? '') || extensionOf((origin ?? '').split('?')[0]!)
  return kinds[extension.toLowerCase()] ?? 'picture'
}

/** What requests carry of a list of files. */
export const uploadedIds = (files: readonly FileRecord[]): string[] => files.map(file => file.id)

/** Pictures in their order and then the video, as requests that take both want them. */
export const picturesThenVideo = (files: readonly FileRecord[]): FileRecord[] =>
  files.toSorted((one, other) => Number(fileKind(one) === 'video') - Number(fileKind(other) === 'video'))
