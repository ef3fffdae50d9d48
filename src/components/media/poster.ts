import { shallowRef, watch, type Ref } from 'vue'
import { update } from '@/core/copy'
import { toast } from '@/core/feedback'

export type Box = readonly [x: number, y: number, width: number, height: number]

export interface Wrapping {
  /** A line is closed once it has reached this width. */
  width: number
  lines?: number
  /** Where there are more lines, the last is cut to this width and ends in "...". */
  cut?: number
}

export interface PosterText {
  text: string
  /** The first baseline; texts stand centred, by default on the poster's middle. */
  y: number
  x?: number
  size: number
  bold?: boolean
  color?: string
  wrap?: Wrapping
  lineHeight?: number
}

/** A picture to pass on: a background, a QR code and some words. Its measures are px; it is drawn three times as fine. */
export interface Poster {
  width: number
  height: number
  /** Rounds its corners. */
  radius?: number
  background: readonly [top: string, bottom: string]
  /** The link of one that covers the background. */
  picture?: string
  /** Draws what lies between the background, with its picture, and the code. */
  paint?: (context: CanvasRenderingContext2D) => void
  /** `margin` counts modules; `logo` is a picture's link. */
  qr?: { text: string; box: Box; margin?: number; logo?: string }
  texts?: readonly PosterText[]
}

const SCALE = 3
const FONT = 'PingFangSC-Medium, "PingFang SC", "Noto Sans CJK SC", sans-serif'

export function wrapText(
  text: string,
  measure: (text: string) => number,
  { width, lines = Infinity, cut = width }: Wrapping,
): string[] {
  const all = ['']
  for (const character of text) {
    if (measure(all.at(-1)!) < width) all[all.length - 1] += character
    else all.push(character)
  }
  if (all.length <= lines) return all
  const [last] = wrapText(all[lines - 1]!, measure, { width: cut })
  return [...all.slice(0, lines - 1), `${last}...`]
}

export async function loadPicture(link: string): Promise<HTMLImageElement> {
  // A canvas that holds another host's picture can be exported only when that host agrees.
  const picture = update(new Image(), { crossOrigin: 'anonymous', src: link })
  await picture.decode()
  return picture
}

/** Nothing where it can't be loaded: a poster leads on without its pictures too. */
const pictureIfAny = async (link: string | undefined) => (link ? loadPicture(link).catch(() => undefined) : undefined)

async function drawBackground(context: CanvasRenderingContext2D, { width, height, background, picture }: Poster) {
  const shade = context.createLinearGradient(0, 0, 0, height)
  background.forEach((color, index) => shade.addColorStop(index, color))
  context.fillStyle = shade
  context.fillRect(0, 0, width, height)
  const cover = await pictureIfAny(picture)
  if (cover) context.drawImage(cover, 0, 0, width, height)
}

export function fillRounded(context: CanvasRenderingContext2D, box: Box, radius: number, color: string): void {
  context.beginPath()
  context.roundRect(...box, radius)
  context.fillStyle = color
  context.fill()
}

async function drawCode(context: CanvasRenderingContext2D, { text, box, margin = 3, logo }: NonNullable<Poster['qr']>) {
  const { toCanvas } = await import('qrcode')
  const [x, y, size] = box
  const code = await toCanvas(text, { errorCorrectionLevel: 'H', margin, width: size * SCALE })
  context.save()
  fillRounded(context, box, size / 24, '#ffffff')
  context.clip()
  context.drawImage(code, ...box)
  context.restore()
  const sign = await pictureIfAny(logo)
  if (!sign) return
  const middle = (share: number): Box => [
    x + (size * (1 - share)) / 2,
    y + (size * (1 - share)) / 2,
    size * share,
    size * share,
  ]
  fillRounded(context, middle(0.3), size / 15, '#ffffff')
  context.drawImage(sign, ...middle(0.23))
}

function drawText(context: CanvasRenderingContext2D, { width }: Poster, line: PosterText): void {
  const { text, x = width / 2, y, size, bold, color = '#ffffff', wrap, lineHeight = 20 } = line
  update(context, { font: `${bold ? 'bold ' : ''}${size}px ${FONT}`, fillStyle: color, textAlign: 'center' })
  const lines = wrap ? wrapText(text, part => context.measureText(part).width, wrap) : [text]
  lines.forEach((part, index) => context.fillText(part, x, y + index * lineHeight, width - 16))
}

/** The poster as a picture's link, to show, save or share. */
export async function drawPoster(poster: Poster): Promise<string> {
  const canvas = update(document.createElement('canvas'), {
    width: poster.width * SCALE,
    height: poster.height * SCALE,
  })
  const context = canvas.getContext('2d')!
  context.scale(SCALE, SCALE)
  context.roundRect(0, 0, poster.width, poster.height, poster.radius ?? 0)
  context.clip()
  await drawBackground(context, poster)
  poster.paint?.(context)
  if (poster.qr) await drawCode(context, poster.qr)
  for (const text of poster.texts ?? []) drawText(context, poster, text)
  return canvas.toDataURL('image/png')
}

/** The picture of the present poster; empty while that is being drawn, so that an old code is never passed on. */
export function usePoster(poster: () => Poster | undefined, failure = () => '生成二维码失败'): Readonly<Ref<string>> {
  const picture = shallowRef('')
  watch(
    poster,
    async (wanted, _before, onCleanup) => {
      let isCurrent = true
      onCleanup(() => (isCurrent = false))
      picture.value = ''
      if (!wanted) return
      const drawn = await drawPoster(wanted).catch(() => '')
      if (!isCurrent) return
      picture.value = drawn
      if (!drawn) toast(failure(), 1500)
    },
    { immediate: true },
  )
  return picture
}
