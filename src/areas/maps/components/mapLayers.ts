import { circle, divIcon, layerGroup, marker, tileLayer, type Map as LeafletMap, type Marker } from 'leaflet'
import { ref, watchEffect, type Ref } from 'vue'
import { afterDrawing } from '@/core/afterDrawing'
import { getSubwayListByCityId } from '@/core/api/regions'
import { update } from '@/core/copy'
import { okReply } from '@/core/request'
import { buildSettings } from '@/core/settings'
import type { Position } from '@/platform/location'
import type { Bubble } from '../rules/bubbles'
import { chooseSides, type Box, type Side } from '../rules/placement'
import { SketchLayer } from './sketch/SketchLayer'

// What lies on the map. Each function keeps its layer in step with what it is given.

/** The tiles, or a sketch of the city where there are none or they don't load. True while it is the sketch. */
export function showGround(map: LeafletMap, cityId: () => string | undefined): Ref<boolean> {
  const isSketch = ref(!buildSettings.mapTilesUrl)
  if (!isSketch.value) {
    let hasTiles = false
    tileLayer(buildSettings.mapTilesUrl, { zIndex: 2 })
      .on('tileload', () => ([hasTiles, isSketch.value] = [true, false]))
      .on('tileerror', () => (isSketch.value = !hasTiles))
      .addTo(map)
  }
  const sketch = new SketchLayer({ updateWhenIdle: false, updateWhenZooming: false })
  // The sketch waits for the subway, so that it is drawn once and doesn't hold up the bubbles.
  watchEffect(async onCleanup => {
    let isCurrent = true
    onCleanup(() => (isCurrent = false))
    sketch.remove()
    if (!isSketch.value) return
    const id = cityId()
    const subway = id ? await okReply(getSubwayListByCityId({ cityId: id }, { silent: true })) : undefined
    await afterDrawing()
    if (!isCurrent) return
    sketch.lines = subway?.data ?? []
    sketch.addTo(map)
  })
  return isSketch
}

/** About as large as it is drawn: a Chinese character is as wide as two digits. */
function boxOf(map: LeafletMap, { position, lines }: Bubble, zoom: number): Box {
  const halves = lines.join('').replace(/[^\x20-\x7e]/g, '  ').length
  return { ...map.project(position, zoom), width: halves * 6.2 + 20, height: 30 }
}

function bubbleIcon({ lines, look }: Bubble, side: Side) {
  const className = look === 'district' ? 'bubble district' : `bubble ${look} ${side}`
  const button = update(document.createElement('button'), { type: 'button', className })
  button.textContent = lines.join('\n')
  return divIcon({ html: button, className: '', iconSize: [0, 0] })
}

/** Bubbles that haven't changed stay on the page, so that new answers don't make the map flicker. */
export function showBubbles(map: LeafletMap, bubbles: () => readonly Bubble[], onTap: (id: string) => void): void {
  let drawn = new Map<string, Marker>()
  const zoom = ref(map.getZoom())
  map.on('zoomend', () => (zoom.value = map.getZoom()))
  watchEffect(() => {
    const before = drawn
    drawn = new Map()
    const sides = chooseSides(bubbles().map(bubble => boxOf(map, bubble, zoom.value)))
    for (const [index, bubble] of bubbles().entries()) {
      const side = sides[index]!
      const key = JSON.stringify([bubble, side])
      const zIndexOffset = bubble.look === 'selected' ? 100_000 : 1000 + Math.min(bubble.count, 900) * 100
      const add = () =>
        marker(bubble.position, { icon: bubbleIcon(bubble, side), keyboard: false, zIndexOffset })
          .on('click', () => onTap(bubble.id))
          .addTo(map)
      drawn.set(key, before.get(key) ?? add())
      before.delete(key)
    }
    for (const gone of before.values()) gone.remove()
  })
}

/** A dot of the given class, with a circle of so many metres around it. */
export function showSpot(map: LeafletMap, look: string, position: () => Position | undefined, radius?: number): void {
  const group = layerGroup().addTo(map)
  const icon = divIcon({ className: look, iconSize: [24, 24] })
  watchEffect(() => {
    const at = position()
    group.clearLayers()
    if (!at) return
    marker(at, { icon, interactive: false, keyboard: false }).addTo(group)
    if (radius) circle(at, { radius, className: 'around', weight: 1, interactive: false }).addTo(group)
  })
}
