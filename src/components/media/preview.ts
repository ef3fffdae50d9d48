import { defineAsyncComponent } from 'vue'
import type { FileRecord } from '@/core/api/files'
import { getOssUrls } from '@/core/fileLinks'
import { openPopup } from '../overlay/dialogs'
import { fileKind } from './files'

const MediaPreview = defineAsyncComponent(() => import('./MediaPreview.vue'))

/** Shows pictures and videos over the whole screen, beginning with one of them; documents are left out. */
export async function previewFiles(files: readonly Pick<FileRecord, 'origin' | 'fileExt'>[], start = 0): Promise<void> {
  const shown = files.filter(file => ['picture', 'video'].includes(fileKind(file)))
  const links = await getOssUrls(shown.map(file => file.origin))
  const items = shown.map((file, index) => ({ link: links[index]!, isVideo: fileKind(file) === 'video' }))
  await openPopup(MediaPreview, { items, start: Math.max(0, shown.indexOf(files[start]!)) })
}
