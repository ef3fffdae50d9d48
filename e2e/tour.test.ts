/*
 * Generates one browser test per area that lists reachable screens, and walks a signed-in app
 * through those screens in turn. A screen's directions are either a ready walk or just a query;
 * both become a list of steps, taken one after another. Once there, the page is checked at two
 * widths for refused requests and visual faults.
 */
import { existsSync, readFileSync, readdirSync } from 'node:fs'
import { expect, test } from './app'
import { blemishes, take, watchRequests } from './tour/look'
import { at, type Query, type Stop, type Walk } from './tour/way'
import { outOfReach, waysIn } from './tour/ways'

const WIDTHS = [320, 390]
/** With a folder here, the tour leaves a picture of every screen in it. */
const album = process.env.TOUR_ALBUM

function screensOf(area: string): Stop[] {
  const file = `src/areas/${area}/screens.ts`
  // Takes quoted keys that begin a line, so 'pages/checkin/detail': yields checkin/detail. An area
  // without the file gets an empty list, hence no test.
  const routes = existsSync(file) ? [...readFileSync(file, 'utf8').matchAll(/^ *'pages\/([^']+)':/gm)] : []
  return [...new Set(routes.map(match => match[1] as Stop))].filter(
    stop => existsSync(`src/pages/${stop}.vue`) && !outOfReach.includes(stop),
  )
}

/** Notes a failure and goes on to the next screen. */
const lenient = expect.configure({ soft: true })

test.use({ reducedMotion: 'reduce' })

for (const area of readdirSync('src/areas').filter(name => screensOf(name).length)) {
  test(`every screen of ${area} opens whole, on a small phone too`, async ({ app }) => {
    const { page, screen } = app
    const stops = screensOf(area)
    test.setTimeout(30_000 + stops.length * 15_000)
    const ways = waysIn(app.store)
    const { refusals, settled } = watchRequests(page)
    await app.signIn()

    for (const stop of stops) {
      const way = ways[stop]
      const steps: Walk = Array.isArray(way) ? way : [at(stop, way as Query)]
      await test.step(stop, async () => {
        for (const step of steps) {
          await take(app, step)
          await settled()
        }
        await expect(screen).toHaveAttribute('data-route', `pages/${stop}`)
        for (const width of WIDTHS) {
          await page.setViewportSize({ width, height: 844 })
          await settled()
          // splice empties the shared array in place, so refusals from the walk count at 320 and
          // are not reported again at 390.
          expect.soft(refusals.splice(0), stop).toEqual([])
          // Charts take the new width a moment later.
          await lenient.poll(() => page.evaluate(blemishes), { message: `${stop} at ${width}` }).toEqual([])
          if (album)
            await page.screenshot({ path: `${album}/${width}/${area}-${stop.replaceAll('/', '-')}.png`, scale: 'css' })
        }
      })
    }
  })
}
