import brush from 'lucide-static/icons/brush-cleaning.svg?raw'
import droplet from 'lucide-static/icons/droplet.svg?raw'
import lock from 'lucide-static/icons/lock.svg?raw'
import mars from 'lucide-static/icons/mars.svg?raw'
import box from 'lucide-static/icons/package.svg?raw'
import venus from 'lucide-static/icons/venus.svg?raw'
import wrench from 'lucide-static/icons/wrench.svg?raw'
import zap from 'lucide-static/icons/zap.svg?raw'

const drawings = { 'brush-cleaning': brush, droplet, lock, mars, package: box, venus, wrench, zap }
const classes = new Map<string, string>()
let sheet: CSSStyleSheet | undefined

export interface Picture {
  name: keyof typeof drawings
  colour: string
}

const STEP = 30

/** The icons side by side as one picture, each in a square of 24. */
function drawStrip(pictures: readonly Picture[]): string {
  const icons = pictures.map(({ name, colour }, place) =>
    drawings[name].replace('currentColor', colour).replace('<svg', `<svg x="${place * STEP}"`))
  const width = pictures.length * STEP
  const strip = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="24" viewBox="0 0 ${width} 24">${icons.join('')}</svg>`
  return `url("data:image/svg+xml,${encodeURIComponent(strip)}")`
}

/**
 * The class that draws these strips of icons as the background. Boards show thousands
 * of icons in a few dozen combinations; drawn one by one they would make them stutter.
 */
export function classOfPictures(...strips: readonly Picture[][]): string {
  const key = JSON.stringify(strips)
  const known = classes.get(key)
  if (known) return known
  if (!sheet) document.adoptedStyleSheets.push((sheet = new CSSStyleSheet()))
  const name = `pictures-${classes.size}`
  classes.set(key, name)
  sheet.insertRule(`.${name}{background-image:${strips.map(strip => (strip.length ? drawStrip(strip) : 'none')).join()}}`)
  return name
}
