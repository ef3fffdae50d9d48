/** On which side of its position a bubble stands. */
export type Side = 'over' | 'under' | 'right' | 'left'

/** A bubble's position and size on the screen, in pixels. */
export interface Box {
  x: number
  y: number
  width: number
  height: number
}

const TAIL = 6
/** In the order of preference; the steps lead from the position to the bubble's middle. */
const sides: [side: Side, right: number, down: number][] = [
  ['over', 0, -1],
  ['under', 0, 1],
  ['right', 1, 0],
  ['left', -1, 0],
]

const shared = (apart: number, one: number, other: number) => Math.max(0, (one + other) / 2 - Math.abs(apart))
const overlap = (one: Box, other: Box) =>
  shared(one.x - other.x, one.width, other.width) * shared(one.y - other.y, one.height, other.height)

/** One after the other, each bubble takes the side on which it covers the least of those before it. */
export function chooseSides(boxes: readonly Box[]): Side[] {
  const placed: Box[] = []
  return boxes.map(({ x, y, width, height }) => {
    const options = sides.map(([side, right, down]) => {
      const box = { x: x + right * (width / 2 + TAIL), y: y + down * (height / 2 + TAIL), width, height }
      return { side, box, covered: placed.reduce((sum, other) => sum + overlap(box, other), 0) }
    })
    const best = options.reduce((least, option) => (option.covered < least.covered ? option : least))
    placed.push(best.box)
    return best.side
  })
}
