import { fillRounded, type Box, type Poster, type PosterText } from '@/components/media/poster'
import { buildSettings } from '@/core/settings'
import { themeColor } from '@/core/theme'

const [WIDTH, HEIGHT] = [340, 400]
const CODE: Box = [232, 104, 80, 80]

/** Left edge, width and height of the houses that stand in for a background picture. */
const skyline = [
  [16, 62, 190],
  [86, 78, 270],
  [172, 46, 130],
  [228, 94, 150],
] as const

function paintSkyline(context: CanvasRenderingContext2D): void {
  for (const [left, width, height] of skyline) {
    context.globalAlpha = 0.25 + height / 600
    fillRounded(context, [left, HEIGHT - height, width, height + 8], 6, themeColor.value)
    context.globalAlpha = 0.8
    for (let y = HEIGHT - height + 16; y < HEIGHT - 20; y += 24)
      for (let x = left + 10; x < left + width - 16; x += 16) fillRounded(context, [x, y, 10, 12], 2, '#ffffff')
  }
  context.globalAlpha = 1
}

/** The poster of a share. Without a link it shows where the code will stand; only the saved one carries the title. */
export function sharePoster(link: string, title = ''): Poster {
  const { background: picture, logo } = buildSettings.sharing
  const missing: PosterText[] = link ? [] : [{ text: '未生成', x: 272, y: 148, size: 12, color: '#c8c9cc' }]
  return {
    width: WIDTH,
    height: HEIGHT,
    radius: 12,
    background: ['#f4f8ff', '#d6e4ff'],
    picture,
    paint(context) {
      if (!picture) paintSkyline(context)
      fillRounded(context, [226, 100, 92, 112], 4, '#ffffff')
      if (!link) fillRounded(context, CODE, 0, '#f2f3f5')
    },
    qr: link ? { text: link, box: CODE, margin: 2, logo: logo || undefined } : undefined,
    texts: [
      { text: title, y: 38, size: 18, bold: true, color: themeColor.value, wrap: { width: 220 }, lineHeight: 22 },
      { text: '扫码关注看房', x: 272, y: 201, size: 14, bold: true, color: '#777777' },
      ...missing,
    ],
  }
}
