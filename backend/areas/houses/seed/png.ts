import { crc32, deflateSync } from 'node:zlib'

/** A filled rectangle: left, top, width, height, and the colour as "#rrggbb". */
export type Shape = readonly [x: number, y: number, width: number, height: number, colour: string]

const SIGNATURE = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a])
const PALETTE = 3

function chunk(type: string, data: Buffer): Buffer {
  const body = Buffer.concat([Buffer.from(type), data])
  const frame = Buffer.alloc(body.length + 8)
  frame.writeUInt32BE(data.length, 0)
  body.copy(frame, 4)
  frame.writeUInt32BE(crc32(body), body.length + 4)
  return frame
}

/** Nothing is drawn where this colour stands. */
export const CLEAR = '#clear'

/** A PNG picture of the shapes, later ones on top, each pixel of theirs drawn `scale` wide. */
export function drawPng(width: number, height: number, shapes: readonly Shape[], scale = 1): Buffer {
  const colours = [...new Set(shapes.map(([, , , , colour]) => colour))]
  const rowLength = width * scale + 1
  const rows = Buffer.alloc(rowLength * height * scale)
  for (const [x, y, shapeWidth, shapeHeight, colour] of shapes) {
    for (let row = y * scale; row < (y + shapeHeight) * scale; row++) {
      const start = row * rowLength + 1 + x * scale
      rows.fill(colours.indexOf(colour), start, start + shapeWidth * scale)
    }
  }
  const header = Buffer.alloc(13)
  header.writeUInt32BE(width * scale, 0)
  header.writeUInt32BE(height * scale, 4)
  header.set([8, PALETTE], 8)
  return Buffer.concat([
    SIGNATURE,
    chunk('IHDR', header),
    chunk('PLTE', Buffer.from(colours.map(colour => (colour === CLEAR ? 'ffffff' : colour.slice(1))).join(''), 'hex')),
    chunk('tRNS', Buffer.from(colours.map(colour => (colour === CLEAR ? 0 : 255)))),
    chunk('IDAT', deflateSync(rows)),
    chunk('IEND', Buffer.alloc(0)),
  ])
}
