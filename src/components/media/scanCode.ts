import { lazy } from '../common/lazy'
import { toast } from '@/core/feedback'
import { isPhone } from '@/platform/result'
import { scanOnPhone } from '@/platform/scanner'
import { openPopup } from '../overlay/dialogs'
import ActionList from './ActionList.vue'
import { readAlbumCode } from './albumCode'

const CodeScanner = lazy(() => import('./CodeScanner.vue'))

const CAMERA = '扫码'
const ALBUM = '从相册选择'

/**
 * Reads a QR or bar code with the camera, or, unless `cameraOnly`, from a picture.
 * Without a camera its text can be typed. Undefined when the user closed it.
 */
export async function scanCode({ cameraOnly = false } = {}): Promise<string | undefined> {
  if (!isPhone) return openPopup(CodeScanner, { cameraOnly })
  const source = cameraOnly ? CAMERA : await openPopup(ActionList, { actions: [CAMERA, ALBUM] })
  if (source === ALBUM) return readAlbumCode()
  if (!source) return undefined
  const result = await scanOnPhone()
  if (result.ok) return result.value || undefined
  if (result.reason !== 'cancelled') toast('无法扫码，请检查相机权限')
}
