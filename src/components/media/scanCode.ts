import { defineAsyncComponent } from 'vue'
import { openPopup } from '../overlay/dialogs'

const CodeScanner = defineAsyncComponent(() => import('./CodeScanner.vue'))

/**
 * Reads a QR or bar code with the camera, or, unless `cameraOnly`, from a picture.
 * Without a camera its text can be typed. Undefined when the user closed it.
 */
export function scanCode({ cameraOnly = false } = {}): Promise<string | undefined> {
  return openPopup(CodeScanner, { cameraOnly })
}
