import { rewritePdfViewHost } from '@/core/edition'
import { toast } from '@/core/feedback'
import { getOssUrls } from '@/core/fileLinks'
import { buildSettings } from '@/core/settings'
import { maySaveToAlbum, saveToAlbum } from '@/platform/album'
import { visitAppSettings } from '@/platform/app'
import { setClipboardData } from '@/platform/clipboard'
import type { PlatformResult } from '@/platform/result'
import { wechat, type SharedPage } from '@/platform/wechat'
import { confirm, openPopup } from '../overlay/dialogs'
import FileShare from './FileShare.vue'
import { fileKind, type ShownFile } from './files'

// The ways by which a link or a file leaves the app. Each tells the user how it went.

export async function copyLink(link: string, done = '链接地址复制成功'): Promise<void> {
  toast((await setClipboardData(link)).ok ? done : '复制失败，请稍后再试')
}

export const copyText = (text: string): Promise<void> => copyLink(text, '复制成功')

/** Keeps a picture in the album, and leads to the settings where the app isn't allowed to. */
export async function saveImage(link: string | undefined): Promise<void> {
  if (!link) return toast('暂无图片')
  const result = await saveToAlbum(link)
  if (result.ok) toast('保存成功')
  else if (result.reason === 'unavailable') toast('暂无图片')
  else if (result.reason !== 'denied') toast('保存失败，请检查是否开启了媒体文件访问权限')
  else if (await confirm({ title: '授权提示', tips: '是否允许获取保存相册权限' })) await allowAlbum()
}

async function allowAlbum(): Promise<void> {
  await visitAppSettings()
  toast((await maySaveToAlbum()) ? '授权成功，请重试哦~' : '请确定已打开保存权限')
}

function tell(result: PlatformResult): void {
  if (result.ok || result.reason !== 'cancelled') toast(result.ok ? '发送成功' : '发送失败')
}

/** A browser can't hand anything to WeChat, so there the user gets the link to paste. */
const copyForChat = (link: string) => copyLink(link, '链接已复制，请粘贴发送给微信好友')

export async function sharePage(page: SharedPage): Promise<void> {
  if (wechat.canShare) tell(await wechat.sharePage(page))
  else await copyForChat(page.url)
}

/** A file's link as it opens outside the app: signed, and with its host. */
export const openLink = async (link: string): Promise<string> => new URL(await getOssUrls(link), location.href).href

export async function sharePicture(link: string): Promise<void> {
  const url = await openLink(link)
  if (wechat.canShare) tell(await wechat.shareImage(url))
  else await copyForChat(url)
}

/** The page on which any browser shows the document; the document itself where the build names no viewer. */
export async function viewerLink(link: string, kind: 'pdf' | 'office' = 'pdf'): Promise<string> {
  const url = await openLink(link)
  const { pdfViewer, officeViewer } = buildSettings
  const host = (kind === 'pdf' ? pdfViewer : officeViewer).replace(/\/$/, '')
  if (!host) return url
  const viewer =
    kind === 'pdf' ? rewritePdfViewHost(`${host}/pdf-view/pdfjs-2/web/viewer.html?file=`) : `${host}/op/embed.aspx?src=`
  return viewer + encodeURIComponent(url)
}

/** Sends a PDF itself: whoever gets it can still read it when its signed link has lapsed. */
export async function sharePdf(link: string, name: string): Promise<void> {
  if (wechat.canShare) tell(await wechat.shareFile(await openLink(link), `${name}.pdf`))
  else await copyForChat(await viewerLink(link))
}

/** Sends a picture to a chat at once, and a document after asking. Sounds and videos aren't shared. */
export async function shareFile(file: ShownFile): Promise<void> {
  const kind = fileKind(file)
  if (kind === 'picture') return sharePicture(file.origin)
  if (kind === 'video' || kind === 'audio' || !(await openPopup(FileShare, {}))) return
  const url = await viewerLink(file.origin, kind === 'pdf' ? 'pdf' : 'office')
  await sharePage({ url, title: '查看文件', description: file.fileOriginName })
}
