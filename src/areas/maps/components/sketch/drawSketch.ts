/*
 * Paints one square of a city map on a canvas, back to front: streets and parks, landmarks, subway
 * lines, then the landmarks' names on top. Shapes are worked out in degrees and turned into pixels
 * by the square itself, so squares painted apart fit at their edges. The painters share one pen,
 * whose path and colours outlive each call, so each starts its own path and sets its colours
 * first.
 */
import type { SubwayLine } from '@/core/api/regions'
import { update } from '@/core/copy'
import type { Position } from '@/platform/location'
import { landmarks, type Landmark } from './landmarks'

/** One square of the map. */
export interface Sheet {
  pen: CanvasRenderingContext2D
  zoom: number
  southWest: Position
  northEast: Position
  /** In pixels from the square's upper left corner. */
  toPixel(position: Position): [x: number, y: number]
  pixelsPerMetre: number
}

const colours = { green: '#d3e9cd', water: '#b3d6f2', road: '#fbe3a8', street: '#ffffff' }
const nameColours = { green: '#6d9464', water: '#5a8dbb', road: '', station: '#6b7785' }
const lineColours = ['#e0858a', '#eaa86a', '#6cbfcb', '#7fa3e0', '#a793d4']

/** The side of a block of houses, in degrees. */
const BLOCK = 0.0045
const MAIN_STREET_EVERY = 4

/** Between 0 and 1, and always the same for a block, so that neighbouring squares agree. */
const chance = (column: number, row: number, salt: number) =>
  Math.abs(Math.sin(column * 12.9898 + row * 78.233 + salt * 37.719) * 43758.5453) % 1

/**
 * Two waves bend the grid. They shift a crossing by at most 0.55 + 0.3 = 0.85 of a block, which
 * the margin of one block in `range` covers.
 */
const crossing = (column: number, row: number): Position => ({
  lat: (row + 0.55 * Math.sin(column / 7) + 0.3 * Math.sin(row * 1.9)) * BLOCK,
  lng: (column + 0.55 * Math.sin(row / 9) + 0.3 * Math.sin(column * 2.3)) * BLOCK,
})

/**
 * Only adds to the pen's current path, so the caller has to begin one.
 */
function trace({ pen, toPixel }: Sheet, points: readonly Position[]): void {
  points.forEach((point, index) => (index ? pen.lineTo(...toPixel(point)) : pen.moveTo(...toPixel(point))))
}

/** Rounds the corners off: the points become the handles of a curve. */
function traceRound({ pen, toPixel }: Sheet, points: readonly Position[], isOutline: boolean): void {
  const pixels = points.map(toPixel)
  const between = (index: number): [number, number] => {
    // An outline's last point pairs with the first, an open line's with itself, so that the line
    // ends exactly there. Index -1 gives the middle between last and first, where an outline
    // starts and closes.
    const [from, to] = [pixels.at(index)!, pixels[index + 1] ?? (isOutline ? pixels[0]! : pixels.at(-1)!)]
    return [(from[0] + to[0]) / 2, (from[1] + to[1]) / 2]
  }
  pen.moveTo(...(isOutline ? between(-1) : pixels[0]!))
  pixels.forEach((pixel, index) => pen.quadraticCurveTo(...pixel, ...between(index)))
}

function stroke({ pen }: Sheet, colour: string, width: number): void {
  update(pen, { strokeStyle: colour, lineWidth: width }).stroke()
}

/** A pattern of streets and small parks that stands for built-up land. */
function drawBlocks(sheet: Sheet): void {
  const { pen, zoom, southWest, northEast } = sheet
  // From zoom 13 on it draws each block, at 12 and 11 each 4th, at 10 each 8th. Steps that are
  // multiples of 4 leave only main streets.
  const step = zoom >= 13 ? 1 : MAIN_STREET_EVERY * 2 ** Math.max(11 - zoom, 0)
  const range = (from: number, to: number) => {
    // Rounding down to a multiple of `step` gives neighbouring squares the same columns and rows.
    // From 10.5 to 13.2 blocks, step 1 yields 9 to 14, and step 4 yields 8 and 12.
    const first = Math.floor((from / BLOCK - 1) / step) * step
    return Array.from({ length: Math.ceil((to / BLOCK + 1 - first) / step) }, (_, index) => first + index * step)
  }
  const [main, side, parks] = [new Path2D(), new Path2D(), new Path2D()]
  for (const column of range(southWest.lng, northEast.lng)) {
    for (const row of range(southWest.lat, northEast.lat)) {
      const corner = (east: number, north: number) => sheet.toPixel(crossing(column + east * step, row + north * step))
      const street = (index: number, end: [number, number], salt: number) => {
        const isMain = index % MAIN_STREET_EVERY === 0
        // Drops about a quarter of the side streets' pieces; the salt differs by direction, so
        // gaps don't come in pairs.
        if (!isMain && chance(column, row, salt) < 0.25) return
        const path = isMain ? main : side
        path.moveTo(...corner(0, 0))
        path.lineTo(...end)
      }
      street(row, corner(1, 0), 1)
      street(column, corner(0, 1), 2)
      if (step > 1 || chance(column, row, 3) > 0.04) continue
      parks.moveTo(...corner(0, 0))
      for (const next of [corner(1, 0), corner(1, 1), corner(0, 1)]) parks.lineTo(...next)
    }
  }
  update(pen, { fillStyle: colours.green, strokeStyle: colours.street }).fill(parks)
  update(pen, { lineWidth: Math.max(1.2, 20 * sheet.pixelsPerMetre) }).stroke(side)
  update(pen, { lineWidth: Math.max(1.5, 44 * sheet.pixelsPerMetre) }).stroke(main)
}

function drawLandmark(sheet: Sheet, { kind, points, width }: Landmark): void {
  sheet.pen.beginPath()
  traceRound(sheet, points, !width)
  if (width) stroke(sheet, colours[kind], Math.max(2, width * sheet.pixelsPerMetre))
  else update(sheet.pen, { fillStyle: colours[kind] }).fill()
}

function write({ pen, toPixel }: Sheet, text: string, position: Position, colour: string, below = 0): void {
  const [x, y] = toPixel(position)
  // Text is centred on its position, so a name may reach into the square from outside. Hence x
  // from -62 to 318 and y from -32 to 288 still pass.
  if (Math.abs(x - 128) > 190 || Math.abs(y - 128) > 160) return
  update(pen, { strokeStyle: 'rgb(255 255 255 / 80%)', lineWidth: 2.5 }).strokeText(text, x, y + below)
  update(pen, { fillStyle: colour }).fillText(text, x, y + below)
}

function namePlace({ points, width }: Landmark): Position {
  if (width) return points[Math.floor(points.length / 2)]!
  const average = (key: keyof Position) => points.reduce((sum, point) => sum + point[key], 0) / points.length
  return { lat: average('lat'), lng: average('lng') }
}

function drawSubway(sheet: Sheet, { stationList }: SubwayLine, colour: string): void {
  const { pen, zoom } = sheet
  pen.beginPath()
  trace(sheet, stationList)
  stroke(sheet, colour, zoom >= 13 ? 2.5 : 1.5)
  if (zoom < 13) return
  for (const station of stationList) {
    pen.beginPath()
    pen.arc(...sheet.toPixel(station), 3.5, 0, 2 * Math.PI)
    update(pen, { fillStyle: '#ffffff' }).fill()
    stroke(sheet, colour, 1.5)
    write(sheet, station.name, station, nameColours.station, 13)
  }
}

/** Only the subway is true to scale; the rest helps to find one's way around the city. */
export function drawSketch(sheet: Sheet, lines: readonly SubwayLine[]): void {
  const { pen, southWest } = sheet
  update(pen, { lineCap: 'round', lineJoin: 'round', textAlign: 'center', textBaseline: 'middle' })
  pen.font = '11px sans-serif'
  // Only the longitude of the first point counts: it must lie within 1.2 degrees of the square's
  // western edge.
  const near = landmarks.filter(({ points: [first] }) => Math.abs(first!.lng - southWest.lng) < 1.2)
  drawBlocks(sheet)
  for (const landmark of near) drawLandmark(sheet, landmark)
  // Colours go by place in the list, and the sixth line gets the first colour again, so
  // neighbouring squares need the lines in the same order.
  lines.forEach((line, index) => drawSubway(sheet, line, lineColours[index % lineColours.length]!))
  for (const landmark of near)
    if (landmark.name) write(sheet, landmark.name, namePlace(landmark), nameColours[landmark.kind])
}
