import brush from 'lucide-static/icons/brush-cleaning.svg?raw'
import droplet from 'lucide-static/icons/droplet.svg?raw'
import lock from 'lucide-static/icons/lock.svg?raw'
import mars from 'lucide-static/icons/mars.svg?raw'
import box from 'lucide-static/icons/package.svg?raw'
import venus from 'lucide-static/icons/venus.svg?raw'
import wrench from 'lucide-static/icons/wrench.svg?raw'
import zap from 'lucide-static/icons/zap.svg?raw'

const drawings = { 'brush-cleaning': brush, droplet, lock, mars, package: box, venus, wrench, zap }

export interface Picture {
  name: keyof typeof drawings
  colour: string
}

const SIZE = 24
const STEP = 26
const look = 'fill="none" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"'

/** The lines of an icon without the frame around them. */
const linesOf = (svg: string) =>
  svg.slice(svg.indexOf('>', svg.indexOf('<svg')) + 1, svg.lastIndexOf('</svg>')).replace(/\s+/g, ' ')

/** The icons side by side. As a file of its own the browser reads it aside, and the page doesn't wait. */
function drawStrip(pictures: readonly Picture[]): string {
  const icons = pictures.map(
    ({ name, colour }, place) =>
      `<g stroke="${colour}" transform="translate(${place * STEP})">${linesOf(drawings[name])}</g>`,
  )
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${pictures.length * STEP}" height="${SIZE}" ${look}>${icons.join('')}</svg>`
  return URL.createObjectURL(new Blob([svg], { type: 'image/svg+xml' }))
}

/** Held, so that no picture is read again after the last cell with it has left the page. */
const strips = new Map<string, HTMLImageElement>()

/**
 * A background of these icons. Boards show thousands of them in a few dozen
 * combinations; as drawings of their own they would make the page stutter.
 */
export function backgroundOf(pictures: readonly Picture[]): string {
  if (pictures.length === 0) return 'none'
  const key = pictures.map(({ name, colour }) => name + colour).join()
  let strip = strips.get(key)
  if (!strip) {
    strip = new Image()
    strip.src = drawStrip(pictures)
    strips.set(key, strip)
  }
  return `url(${strip.src})`
}
