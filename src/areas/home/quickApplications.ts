import { computed, ref, shallowRef } from 'vue'
import type { QuickApplication } from './api/dashboard'
import { catalogue, openGroups, type CatalogueEntry } from './catalogue'
import { readView, saveView } from './flows/savedView'
import { parsePath, resolvePlace } from '@/core/navigation'
import { hasMark } from '@/core/session'
import { companyStorage } from '@/core/storage'

const KEY = 'jingan_applyData'
/** With "更多" they fill three rows. */
const DEFAULT_COUNT = 11

const saved = shallowRef<QuickApplication[]>([])
/** Right after signing in only the back end can tell what the user has chosen. */
export const isChoiceKnown = ref(false)
/** In ms; whoever has a bad connection isn't kept waiting for it. */
const PATIENCE = 1500

/** All applications that the user's rights open, in the catalogue's order. */
export const applications = computed(() => openGroups(hasMark).flatMap(({ entries }) => entries))

/** By its key or, since other editions of the app save the same screens under keys of their own, by its screen. */
function findApplication({ key, url = '' }: QuickApplication): CatalogueEntry | undefined {
  const wanted = parsePath(url)
  function leadsThere({ route, query }: CatalogueEntry): boolean {
    const place = resolvePlace(route, query)
    if (!place || place.route !== wanted?.route) return false
    return Object.entries(place.query).every(([name, value]) => wanted.query[name] === value)
  }
  const isOwnKey = catalogue.some(({ entries }) => entries.some(({ id }) => id === key))
  // Of two that share a screen the later one asks for more.
  return isOwnKey ? applications.value.find(({ id }) => id === key) : applications.value.findLast(leadsThere)
}

/** The common functions: what the user has chosen, or the first of the catalogue. */
export const quickApplications = computed<CatalogueEntry[]>(() =>
  saved.value.length
    ? [...new Set(saved.value.flatMap(one => findApplication(one) ?? []))]
    : applications.value.slice(0, DEFAULT_COUNT),
)

function take(list: QuickApplication[]): void {
  saved.value = list
  companyStorage.set(KEY, list)
}

/** Shows what this phone remembers, then what the user's dashboard says; false when that didn't come. */
export async function loadQuickApplications(): Promise<boolean> {
  const kept = companyStorage.get<QuickApplication[]>(KEY)
  saved.value = kept ?? []
  isChoiceKnown.value = !!kept
  setTimeout(() => (isChoiceKnown.value = true), PATIENCE)
  const view = await readView()
  if (view) take(view.components.applyData ?? [])
  isChoiceKnown.value = true
  return !!view
}

/** False, and the user knows why, when it could not be saved. */
export async function saveQuickApplications(list: readonly CatalogueEntry[]): Promise<boolean> {
  // What another edition has saved stays as it can read it.
  const applyData = list.map(
    entry =>
      saved.value.find(one => findApplication(one) === entry) ?? {
        key: entry.id,
        name: entry.name,
        img: entry.icon,
        url: entry.route,
      },
  )
  if (!(await saveView({ applyData }))) return false
  take(applyData)
  return true
}
