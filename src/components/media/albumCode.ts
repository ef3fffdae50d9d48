import { toast } from '@/core/feedback'
import { loadCode } from '@/core/loadCode'
import { choosePictures } from '@/platform/files'
import { pictureExtensions } from './chooseUploads'

/** Lets the user choose a picture and reads the QR or bar code in it; where there is none, they know. */
export async function readAlbumCode(): Promise<string | undefined> {
  const chosen = await choosePictures({ count: 1, extensions: pictureExtensions })
  if (!chosen.ok || !chosen.value[0]) return undefined
  const scanner = await loadCode(() => import('@/platform/scanner'))
  const text = await scanner?.readCodeIn(chosen.value[0])
  if (scanner && !text) toast('图片中没有找到二维码')
  return text
}
