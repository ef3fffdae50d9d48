import { attempt, type PlatformResult } from './result'

interface Detector {
  detect(picture: CanvasImageSource | Blob): Promise<{ rawValue: string }[]>
}

/** Not every browser has it, and the types of none. */
type DetectorClass = { new (): Detector; getSupportedFormats(): Promise<string[]> }

/** Finds the text of a QR or bar code in a picture; undefined when there is none. */
export type CodeReader = (picture: CanvasImageSource | Blob) => Promise<string | undefined>

/** Undefined where the device can't read codes. */
export async function createCodeReader(): Promise<CodeReader | undefined> {
  const { BarcodeDetector } = globalThis as { BarcodeDetector?: DetectorClass }
  const formats = await BarcodeDetector?.getSupportedFormats().catch(() => [])
  if (!BarcodeDetector || !formats?.length) return undefined
  const detector = new BarcodeDetector()
  return async picture => (await detector.detect(picture).catch(() => []))[0]?.rawValue
}

/** The text of a code in a picture of the album; undefined when there is none. */
export async function readCodeIn(picture: File): Promise<string | undefined> {
  const { Html5Qrcode } = await import('html5-qrcode')
  // The reader draws into an element of the page.
  const stage = Object.assign(document.createElement('div'), { id: 'code-in-picture', hidden: true })
  document.body.append(stage)
  const reading = new Html5Qrcode(stage.id, false).scanFile(picture, false)
  return reading.catch(() => undefined).finally(() => stage.remove())
}

/** The camera at the back, or undefined when there is none or the user doesn't allow it. */
export async function openCamera(): Promise<MediaStream | undefined> {
  return navigator.mediaDevices?.getUserMedia({ video: { facingMode: 'environment' } }).catch(() => undefined)
}

/** The phone's own scanner, over the whole screen. */
export const scanOnPhone = (): Promise<PlatformResult<string>> =>
  attempt(
    async () => {
      const { CapacitorBarcodeScanner, CapacitorBarcodeScannerTypeHint } = await import('@capacitor/barcode-scanner')
      return (await CapacitorBarcodeScanner.scanBarcode({ hint: CapacitorBarcodeScannerTypeHint.ALL })).ScanResult
    },
    ({ code }) => (code === 'OS-PLUG-BARC-0006' ? 'cancelled' : undefined),
  )
