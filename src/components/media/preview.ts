import { lazy } from '../common/lazy'
import { getOssUrls } from '@/core/fileLinks'
import { open } from '@/core/navigation'
import { openPopup } from '../overlay/dialogs'
import { fileKind, type ShownFile } from './files'

const MediaPreview = lazy(() => import('./MediaPreview.vue'))

/** Shows pictures and videos over the whole screen, beginning with one of them; documents are left out. */
export async function previewFiles(
  files: readonly ShownFile[],
  start = 0,
  of: 'picture' | 'attachment' = 'picture',
): Promise<void> {
  const shown = files.filter(file => ['picture', 'video'].includes(fileKind(file)))
  const links = await getOssUrls(shown.map(file => file.origin || (file.small ?? '')))
  const items = shown.map((file, index) => ({ link: links[index]!, isVideo: fileKind(file) === 'video' }))
  await openPopup(MediaPreview, { items, of, start: Math.max(0, shown.indexOf(files[start]!)) })
}

/** Plays a video on a screen of its own, from where it can be saved. */
export const playVideo = (url: string) => open('pages/houseExd/videoOpen', { url })
