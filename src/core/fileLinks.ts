import { getBatchOssUrl, getOssUrl } from '@/core/api/files'
import { viewDocument } from '@/platform/documents'
import { toast, whileWanted } from './feedback'
import { isOk } from './request'
import { parseWebAddress } from './text'

const signed = new Map<string, { url: string; expires: number }>()

/** Private files open only with a signed link, which is good for a while. */
const isPrivate = (link: string) => link.includes('ext=1_')

function knownLink(link: string): string | undefined {
  if (!isPrivate(link)) return link
  const entry = signed.get(link)
  return entry && entry.expires > Date.now() ? entry.url : undefined
}

/** Links that can be shown, played or opened. A private one that can't be signed stays as it is. */
export async function getOssUrls(link: string, validSeconds?: number): Promise<string>
export async function getOssUrls(links: string[], validSeconds?: number): Promise<string[]>
export async function getOssUrls(links: string | string[], validSeconds = 1800): Promise<string | string[]> {
  const all = typeof links === 'string' ? [links] : links
  const urlList = all.filter(link => knownLink(link) === undefined)
  const expires = Date.now() + validSeconds * 1000
  // A signed link is still private by its looks: it stands for itself.
  const keep = (link: string, url: string | undefined) =>
    url && signed.set(link, { url, expires }).set(url, { url, expires })
  if (urlList.length === 1) {
    const reply = await getOssUrl({ url: urlList[0]!, validSeconds }).catch(() => undefined)
    if (isOk(reply)) keep(urlList[0]!, reply?.data)
  } else if (urlList.length > 1) {
    const reply = await getBatchOssUrl({ urlList, validSeconds }).catch(() => undefined)
    if (isOk(reply)) for (const link of urlList) keep(link, reply?.data?.[link])
  }
  const open = all.map(link => knownLink(link) ?? link)
  return typeof links === 'string' ? open[0]! : open
}

/** Opens a document of any kind by its link, and by its file's ending where that is known. */
export async function openDocument(link: string | undefined, ending?: string): Promise<void> {
  if (!link) return
  const isOpen = await whileWanted(async signal => {
    const address = parseWebAddress(await getOssUrls(link), location.href)
    return !!address && (await viewDocument(address.href, signal, ending)).ok
  })
  if (isOpen === false) toast('文件打开失败，请稍后再试')
}
