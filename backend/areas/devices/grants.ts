// What was granted at a door, and what the door knows of it.
import type { Store } from '../../store'

export interface Told {
  /** Its last change has reached the door. */
  isSynced: boolean
  /** When the door stops letting the person in, as it was told last. */
  toldEnd?: number
}

/** A door with a network hears of each new end by itself. Any other goes by the one that it was told. */
export function isInStep(
  store: Store,
  { isOnline }: { isOnline: boolean },
  { isSynced, toldEnd = Infinity }: Told,
  end = Infinity,
): boolean {
  return isSynced && (isOnline || end === toldEnd || Math.max(end, toldEnd) < store.now())
}
