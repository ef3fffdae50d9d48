/*
 * Supplies the sample pictures as drawings made from rectangles instead of image files. A scene's
 * name ties everything together: it is the id of the stored file, and what a room's pictures refer
 * to. `pictureFiles` lists the files without drawing them; the bytes are made by `drawPng` on
 * first reading and then kept in a map for the whole process. The signs for vacant rooms take the
 * same path but are reached by link.
 */
import type { StoredFile } from '../../../core/files'
import type { Picture } from '../model'
import { CLEAR, drawPng, type Shape } from './png'

/**
 * Scenes are laid out on a grid of 120 by 80 and enlarged six times when drawn, to 720 by 480
 * pixels. All coordinates below are in grid units.
 */
const WIDTH = 120
const HEIGHT = 80

/** Wall, skirting and floor, and a window with the sky in it. */
const roomOf = (wall: string, floor: string, windowX: number): Shape[] => [
  [0, 0, WIDTH, HEIGHT, wall],
  [0, 56, WIDTH, 24, floor],
  [0, 55, WIDTH, 1, '#ffffff'],
  [windowX - 1, 9, 32, 28, '#ffffff'],
  [windowX, 10, 30, 26, '#b9dcf0'],
  [windowX, 28, 30, 8, '#cfe6c4'],
  [windowX + 14, 10, 2, 26, '#ffffff'],
]

/**
 * Later shapes cover earlier ones, so the order is from back to front. The window at 76 spans 30
 * units, and the curtains at 70 and 106 close it in on both sides. `cover` colours both the
 * blanket and the picture on the wall.
 */
const bedroom = (wall: string, cover: string): Shape[] => [
  ...roomOf(wall, '#c9a27a', 76),
  [70, 6, 6, 36, '#f4efe6'],
  [106, 6, 6, 36, '#f4efe6'],
  [10, 30, 52, 18, '#8a6546'],
  [12, 44, 48, 18, '#f7f4ee'],
  [12, 50, 48, 14, cover],
  [15, 40, 18, 8, '#ffffff'],
  [38, 40, 18, 8, '#ffffff'],
  [12, 64, 3, 4, '#6d4f37'],
  [57, 64, 3, 4, '#6d4f37'],
  [66, 50, 10, 14, '#a87d57'],
  [70, 42, 2, 8, '#d8d2c8'],
  [67, 36, 8, 7, '#f6d98b'],
  [26, 12, 18, 12, '#ffffff'],
  [28, 14, 14, 8, cover],
]

/**
 * The kind travels with the picture into the rooms, and `addFlat` filters by kind 3 to leave out
 * bedrooms. Shapes are functions, so listing the files builds none of them.
 */
const scenes: Record<string, { kind: number; shapes: () => Shape[] }> = {
  'bedroom-sand': { kind: 3, shapes: () => bedroom('#efe4d3', '#7fa3b8') },
  'bedroom-mint': { kind: 3, shapes: () => bedroom('#dfeae2', '#d98f6c') },
  'bedroom-grey': { kind: 3, shapes: () => bedroom('#e6e8ec', '#5f7f95') },
  'living-room': {
    kind: 4,
    // The window sits far left and its frame ends at 39, which leaves the wall from 46 onwards
    // free for the sofa and the picture above it.
    shapes: () => [
      ...roomOf('#f1ebe0', '#b98f66', 8),
      [48, 38, 56, 8, '#5d7f86'],
      [46, 42, 60, 14, '#6f959c'],
      [52, 44, 22, 8, '#87abb1'],
      [78, 44, 22, 8, '#87abb1'],
      [48, 56, 3, 4, '#4a3a2c'],
      [101, 56, 3, 4, '#4a3a2c'],
      [30, 66, 60, 10, '#ece3d4'],
      [46, 62, 28, 4, '#8a6546'],
      [48, 66, 2, 6, '#6d4f37'],
      [70, 66, 2, 6, '#6d4f37'],
      [62, 12, 26, 16, '#ffffff'],
      [64, 14, 22, 12, '#e3b07a'],
      [64, 20, 22, 6, '#7fa08a'],
      [110, 30, 2, 28, '#8b8478'],
      [106, 22, 10, 9, '#f6d98b'],
    ],
  },
  kitchen: {
    kind: 5,
    // Starts with a rectangle over the whole grid, as the other scenes do. Points left uncovered
    // would take the first colour of the palette.
    shapes: () => [
      [0, 0, WIDTH, HEIGHT, '#eef0ee'],
      [0, 60, WIDTH, 20, '#c5c3bd'],
      [6, 4, 66, 18, '#ffffff'],
      [27, 4, 1, 18, '#d5d7d6'],
      [49, 4, 1, 18, '#d5d7d6'],
      [6, 26, 108, 12, '#dce5e2'],
      [6, 38, 108, 3, '#6f6a63'],
      [6, 41, 108, 22, '#9cb3a6'],
      [33, 41, 1, 22, '#86a092'],
      [60, 41, 1, 22, '#86a092'],
      [87, 41, 1, 22, '#86a092'],
      [78, 6, 30, 8, '#b8bcbf'],
      [86, 14, 14, 8, '#a4a9ad'],
      [82, 36, 22, 2, '#33373b'],
      [18, 36, 20, 2, '#cfd6d9'],
      [27, 28, 2, 8, '#9aa3a8'],
      [27, 28, 8, 2, '#9aa3a8'],
    ],
  },
  bathroom: {
    kind: 6,
    // The glass of the shower comes near the end, since it has to cover the tile lines behind it;
    // its fittings follow so that they stay visible.
    shapes: () => [
      [0, 0, WIDTH, HEIGHT, '#dfe9ec'],
      [0, 58, WIDTH, 22, '#a9b7bb'],
      [30, 0, 1, 58, '#cfdcdf'],
      [60, 0, 1, 58, '#cfdcdf'],
      [90, 0, 1, 58, '#cfdcdf'],
      [0, 20, WIDTH, 1, '#cfdcdf'],
      [0, 40, WIDTH, 1, '#cfdcdf'],
      [12, 10, 28, 24, '#f6fbfc'],
      [10, 40, 32, 5, '#ffffff'],
      [12, 45, 28, 15, '#b08a63'],
      [25, 35, 2, 5, '#8f989c'],
      [54, 42, 18, 8, '#ffffff'],
      [56, 50, 14, 12, '#f4f6f6'],
      [56, 30, 14, 12, '#ffffff'],
      [84, 4, 1, 60, '#9fb9c1'],
      [85, 4, 33, 60, '#cfe4ea'],
      [100, 10, 2, 20, '#8f989c'],
      [96, 8, 10, 3, '#8f989c'],
    ],
  },
  'floor-plan': {
    kind: 2,
    // The dark block is laid first and the rooms are set into it with gaps of 3 units, which
    // remain as walls. The small white pieces then cut the doors: the one at 57 fills exactly the
    // gap between 57 and 60.
    shapes: () => [
      [0, 0, WIDTH, HEIGHT, '#ffffff'],
      [14, 8, 92, 64, '#4b5563'],
      [17, 11, 40, 30, '#f3e7d3'],
      [60, 11, 43, 22, '#dbe9f4'],
      [60, 36, 20, 33, '#e4efe2'],
      [83, 36, 20, 33, '#f4e1dc'],
      [17, 44, 40, 25, '#efeff3'],
      [46, 41, 9, 3, '#ffffff'],
      [64, 33, 9, 3, '#ffffff'],
      [57, 50, 3, 9, '#ffffff'],
      [80, 50, 3, 9, '#ffffff'],
      [22, 16, 16, 20, '#d9b98f'],
      [64, 14, 12, 14, '#a9c4da'],
    ],
  },
  building: {
    kind: 10,
    // Windows form a grid of four by four. The lowest row starts at 15 + 3 × 11 = 48 and ends at
    // 55, just above the door at 57.
    shapes: () => [
      [0, 0, WIDTH, HEIGHT, '#bfdcee'],
      [0, 62, WIDTH, 18, '#9fbf8d'],
      [30, 10, 60, 56, '#ead9c4'],
      [30, 8, 60, 3, '#b98f66'],
      ...[0, 1, 2, 3].flatMap(floor =>
        [0, 1, 2, 3].map((column): Shape => [36 + column * 13, 15 + floor * 11, 8, 7, '#6f98b3']),
      ),
      [55, 57, 10, 9, '#7a5a41'],
      [8, 40, 16, 18, '#7ea36c'],
      [15, 58, 2, 8, '#7a5a41'],
      [97, 36, 16, 22, '#8bb077'],
      [104, 58, 2, 8, '#7a5a41'],
    ],
  },
}

/**
 * The clear square comes first, so whatever the triangle doesn't cover stays transparent. It
 * widens by two units every second row: rows 0 and 1 are 2 wide, row 12 is 14 wide and starts at
 * 1. The white bar and dot on top make the exclamation mark.
 */
const triangle = (colour: string): Shape[] => [
  [0, 0, 16, 16, CLEAR],
  ...Array.from({ length: 13 }, (_, row): Shape => [
    8 - Math.ceil((row + 1) / 2),
    row + 1,
    2 * Math.ceil((row + 1) / 2),
    1,
    colour,
  ]),
  [7, 5, 2, 5, '#ffffff'],
  [7, 11, 2, 2, '#ffffff'],
]

/**
 * Shown from 16 days of vacancy up to and including 30; from 31 days on the alarm takes its place.
 */
const WARNING = 'vacancy-warning'
const ALARM = 'vacancy-alarm'

/** Drawn when somebody looks at it, and once for all servers. */
const drawn = new Map<string, Buffer>()
/**
 * Everyone who asks for a name gets the same buffer, so it must not be written to. The name alone
 * is the key: a second `paint` under a known name is never run.
 */
function draw(name: string, paint: () => Buffer): Buffer {
  const bytes = drawn.get(name) ?? paint()
  drawn.set(name, bytes)
  return bytes
}

const toFile = (name: string, kind: number, paint: () => Buffer): StoredFile => ({
  id: name,
  fileExt: 'png',
  fileOriginName: `${name}.png`,
  bizId: '',
  bizType: 1,
  subBizType: kind,
  orderIndex: 1,
  isPrivate: false,
  tenantId: '',
  // A getter puts the drawing off until the bytes are read. Copying the file with a spread reads
  // it too, and so draws the picture at once.
  get bytes() {
    return draw(name, paint)
  },
})

/**
 * Scenes are enlarged six times, signs only twice, from 16 to 32 pixels. Signs have kind 0 and
 * stay out of `scenes`, so `pictureOf` can't be used for them.
 */
export const pictureFiles = (): StoredFile[] => [
  ...Object.entries(scenes).map(([name, { kind, shapes }]) =>
    toFile(name, kind, () => drawPng(WIDTH, HEIGHT, shapes(), 6)),
  ),
  toFile(WARNING, 0, () => drawPng(16, 16, triangle('#ffa036'), 2)),
  toFile(ALARM, 0, () => drawPng(16, 16, triangle('#fb4246'), 2)),
]

const linkTo = (name: string) => `/gateway/oss/isc/file/${name}.png`

/** The sign on a room that has stood empty for longer than the company likes. */
export const vacancySign = (days: number): string | undefined =>
  days > 30 ? linkTo(ALARM) : days > 15 ? linkTo(WARNING) : undefined

/**
 * The name has to be a key of `scenes`; any other fails here on reading `kind`.
 */
const pictureOf = (name: string): Picture => ({ fileId: name, kind: scenes[name]!.kind })
const bedrooms = ['bedroom-sand', 'bedroom-mint', 'bedroom-grey']

/**
 * Any whole number from 0 up will do, as the remainder wraps it round: 4 gives `bedroom-mint`. A
 * negative one finds no name and fails in `pictureOf`.
 */
export const bedroomPictures = (number: number): Picture[] => [
  pictureOf(bedrooms[number % bedrooms.length]!),
  pictureOf('bathroom'),
]
/**
 * Uses the same rotation as `bedroomPictures`, so equal numbers show the same bedroom.
 */
export const flatPictures = (number: number): Picture[] => [
  pictureOf('living-room'),
  pictureOf(bedrooms[number % bedrooms.length]!),
  pictureOf('kitchen'),
  pictureOf('bathroom'),
  pictureOf('floor-plan'),
]
export const projectPictures = (): Picture[] => [pictureOf('building'), pictureOf('living-room')]
