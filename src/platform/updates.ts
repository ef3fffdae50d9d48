import { Capacitor } from '@capacitor/core'
import { downloadToCache } from './files'
import { attempt, phoneSystem, refused, type PlatformResult } from './result'

/** Only Android phones take packages from outside a store; the app needs the right "REQUEST_INSTALL_PACKAGES" there. */
export const canInstallPackages = phoneSystem === 'android'

async function hashOf(path: string): Promise<string> {
  const content = await (await fetch(Capacitor.convertFileSrc(path))).arrayBuffer()
  const hash = await crypto.subtle.digest('SHA-256', content)
  return Array.from(new Uint8Array(hash), byte => byte.toString(16).padStart(2, '0')).join('')
}

/** Brings the package's place on the phone, and refuses one that isn't what was announced. `onProgress` hears the percentage. */
export async function downloadPackage(
  url: string,
  hash: string,
  onProgress: (percent: number) => void,
): Promise<PlatformResult<string>> {
  if (!canInstallPackages) return refused('unavailable')
  const { Filesystem } = await import('@capacitor/filesystem')
  const listener = await Filesystem.addListener('progress', ({ bytes, contentLength }) => {
    if (contentLength) onProgress(Math.floor((bytes / contentLength) * 100))
  })
  const result = await attempt(async () => {
    const path = await downloadToCache(url, 'update.apk')
    if ((await hashOf(path)) !== hash.toLowerCase()) throw new Error('The package is not the announced one')
    return path
  })
  void listener.remove()
  return result
}

/** Hands the package to the system, which asks the user and starts the new version. */
export const installPackage = (path: string): Promise<PlatformResult> =>
  attempt(async () => (await import('@capacitor/file-viewer')).FileViewer.openDocumentFromLocalPath({ path }))
