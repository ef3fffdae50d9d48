/*
 * Draws map tiles on canvases instead of loading them. Leaflet asks for each tile by column, row
 * and zoom, and gets back a finished canvas with the subway lines held at that moment.
 */
import { CRS, GridLayer, latLng, point, type Coords } from 'leaflet'
import type { SubwayLine } from '@/core/api/regions'
import { drawSketch } from './drawSketch'

const SIZE = 256
const EQUATOR = 40_075_000

/** The ground of a map that has no tiles, drawn on the device. */
export class SketchLayer extends GridLayer {
  /**
   * Assigning this redraws nothing; set it before the layer is added to the map.
   */
  lines: readonly SubwayLine[] = []

  protected override createTile({ x, y, z: zoom }: Coords): HTMLElement {
    const canvas = document.createElement('canvas')
    const sharpness = Math.min(devicePixelRatio, 2)
    canvas.width = canvas.height = SIZE * sharpness
    const pen = canvas.getContext('2d')
    if (!pen) return canvas
    pen.scale(sharpness, sharpness)

    const cornerAt = (column: number, row: number) => CRS.EPSG3857.pointToLatLng(point(column * SIZE, row * SIZE), zoom)
    // Rows count southwards, so the lower edge is the next row's corner.
    const southWest = cornerAt(x, y + 1)
    drawSketch(
      {
        pen,
        zoom,
        southWest,
        northEast: cornerAt(x + 1, y),
        toPixel(position) {
          const pixel = CRS.EPSG3857.latLngToPoint(latLng(position), zoom)
          return [pixel.x - x * SIZE, pixel.y - y * SIZE]
        },
        pixelsPerMetre: (SIZE * 2 ** zoom) / (EQUATOR * Math.cos((southWest.lat * Math.PI) / 180)),
      },
      this.lines,
    )
    return canvas
  }
}
