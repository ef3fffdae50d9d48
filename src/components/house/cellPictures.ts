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

const imageOf = ({ name, colour }: Picture) =>
  `url("data:image/svg+xml,${encodeURIComponent(drawings[name].replace('currentColor', colour))}")`

/**
 * The class that draws these icons side by side as one background. Boards show
 * thousands of them in a few dozen combinations, and drawings of their own would
 * make them stutter.
 */
export function classOfPictures(pictures: readonly (Picture | undefined)[]): string {
  const key = pictures.map(picture => picture && picture.name + picture.colour).join()
  const known = classes.get(key)
  if (known) return known
  if (!sheet) document.adoptedStyleSheets.push((sheet = new CSSStyleSheet()))
  const name = `pictures-${classes.size}`
  classes.set(key, name)
  sheet.insertRule(`.${name}{background-image:${pictures.map(picture => (picture ? imageOf(picture) : 'none')).join()}}`)
  return name
}
