import { shallowRef } from 'vue'
import brush from 'lucide-static/icons/brush-cleaning.svg?raw'
import droplet from 'lucide-static/icons/droplet.svg?raw'
import lock from 'lucide-static/icons/lock.svg?raw'
import mars from 'lucide-static/icons/mars.svg?raw'
import box from 'lucide-static/icons/package.svg?raw'
import venus from 'lucide-static/icons/venus.svg?raw'
import wrench from 'lucide-static/icons/wrench.svg?raw'
import zap from 'lucide-static/icons/zap.svg?raw'
import { cellIcons, deviceColours } from '../rules/roomCell'

const drawings = { 'brush-cleaning': brush, droplet, lock, mars, package: box, venus, wrench, zap }
const colours = { ...deviceColours, pink: '#f5619c' }

export interface Picture {
  /** Its name and colour. */
  icon: string
  /** In px, as is its place from the cell's top. */
  size: number
  /** Its place from the cell's left or right edge, as CSS. */
  across: `${'left' | 'right'} ${string}`
  down: number
}

const icons = Object.entries({ ...cellIcons, mars: ['blue'], venus: ['pink'] } as const).flatMap(([name, tones]) =>
  tones.map(tone => ({ name, tone }) as { name: keyof typeof drawings; tone: keyof typeof colours }),
)
const rowOf = new Map(icons.map(({ name, tone }, row) => [`${name} ${tone}`, row]))

const SIZE = 24
/** More than a cell is high, so that it shows one icon of the sheet and no other. */
const STEP = 96
/** Dots for each unit, enough for the sharpest phones. */
const DOTS = 2

/** The lines of an icon without the frame around them. */
const linesOf = (svg: string) =>
  svg.slice(svg.indexOf('>', svg.indexOf('<svg')) + 1, svg.lastIndexOf('</svg>')).replace(/\s+/g, ' ')

/** All icons, one below the other. */
function drawIcons(): string {
  const column = icons.map(
    ({ name, tone }, row) =>
      `<g stroke="${colours[tone]}" transform="translate(0 ${row * STEP})">${linesOf(drawings[name])}</g>`,
  )
  const [width, height] = [SIZE * DOTS, icons.length * STEP * DOTS]
  const frame = `width="${width}" height="${height}" viewBox="0 0 ${SIZE} ${icons.length * STEP}"`
  const look = 'fill="none" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"'
  return `<svg xmlns="http://www.w3.org/2000/svg" ${frame} ${look}>${column.join('')}</svg>`
}

function load(image: HTMLImageElement, address: string): Promise<unknown> {
  const loaded = new Promise(done => image.addEventListener('load', done))
  image.src = address
  return loaded
}

/**
 * Boards show thousands of these icons. As drawings they would make the page stutter, and as files of their own keep it
 * waiting, so they come from one sheet of dots. It is held, or it would be read again after the last cell has gone.
 */
const held = new Image()
const sheet = shallowRef('none')

async function drawSheet(): Promise<void> {
  const drawing = new Image()
  await load(drawing, `data:image/svg+xml,${encodeURIComponent(drawIcons())}`)
  const canvas = Object.assign(document.createElement('canvas'), { width: drawing.width, height: drawing.height })
  canvas.getContext('2d')!.drawImage(drawing, 0, 0)
  const bytes = Uint8Array.from(atob(canvas.toDataURL().split(',')[1]!), character => character.charCodeAt(0))
  await load(held, URL.createObjectURL(new Blob([bytes], { type: 'image/png' })))
  sheet.value = `url(${held.src})`
}
void drawSheet()

export const backgroundOf = (pictures: readonly Picture[]) => ({
  backgroundImage: pictures.map(() => sheet.value).join(),
  backgroundSize: pictures.map(({ size }) => `${size}px`).join(),
  backgroundPosition: pictures
    .map(({ icon, size, across, down }) => `${across} top ${down - (rowOf.get(icon)! * STEP * size) / SIZE}px`)
    .join(),
})
