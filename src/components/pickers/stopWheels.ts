import { nextTick } from 'vue'

/** What every wheel of Vant's can do. */
export interface Wheels {
  confirm(): unknown
}

/** Wheels tell their row only once they stand still. Whoever taps on before that means the one that they are turning to. */
export async function stopWheels(...all: (Wheels | null)[]): Promise<void> {
  for (const wheels of all) wheels?.confirm()
  await nextTick()
}
