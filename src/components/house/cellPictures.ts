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

const STEP = 30

/** Kept, so that the browser doesn't read a picture again whenever the last cell with it has left the page. */
const images = new Map<string, HTMLImageElement>()

/** The icons side by side as one picture, each in a square of 24. */
function drawStrip(pictures: readonly Picture[]): string {
  const icons = pictures.map(({ name, colour }, place) =>
    drawings[name].replace('currentColor', colour).replace('<svg', `<svg x="${place * STEP}"`))
  const width = pictures.length * STEP
  const strip = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="24" viewBox="0 0 ${width} 24">${icons.join('')}</svg>`
  return URL.createObjectURL(new Blob([strip], { type: 'image/svg+xml' }))
}

/**
 * A background of these icons. Boards show thousands of them in a few dozen
 * combinations; drawn one by one they would make the page stutter.
 */
export function backgroundOf(pictures: readonly Picture[]): string {
  if (pictures.length === 0) return 'none'
  const key = pictures.map(({ name, colour }) => name + colour).join()
  let image = images.get(key)
  if (!image) {
    image = new Image()
    image.src = drawStrip(pictures)
    images.set(key, image)
  }
  return `url(${image.src})`
}
