import { attempt, isPhone, refused, type PlatformResult } from './result'

/** Degrees in GCJ-02, the system of all Chinese maps and of the back end. */
export interface Position {
  lat: number
  lng: number
}

const options = { enableHighAccuracy: true, timeout: 10_000, maximumAge: 60_000 }

/** What browsers and the phone's plugin say when the user has not allowed it. */
const REFUSALS = ['1', 'OS-PLUG-GLOC-0003', 'OS-PLUG-GLOC-0008']

async function readReceiver(): Promise<{ coords: { latitude: number; longitude: number } }> {
  if (isPhone) return (await import('@capacitor/geolocation')).Geolocation.getCurrentPosition(options)
  return new Promise((resolve, reject) => navigator.geolocation.getCurrentPosition(resolve, reject, options))
}

/** Where the device is. Receivers answer in WGS-84, some hundred metres off; this is the one place that converts. */
export const locate = (): Promise<PlatformResult<Position>> =>
  attempt(
    async () => {
      const [{ coords }, { default: gcoord }] = await Promise.all([readReceiver(), import('gcoord')])
      const [lng, lat] = gcoord.transform([coords.longitude, coords.latitude], gcoord.WGS84, gcoord.GCJ02)
      return { lat, lng }
    },
    ({ code }) => (REFUSALS.includes(String(code)) ? 'denied' : undefined),
  )

/** Whether the user allows the precise one and it is switched on: enough to look for devices, also in a cellar. */
export async function mayLocate(): Promise<PlatformResult<unknown>> {
  if (!isPhone) return locate()
  const asked = await attempt(async () => (await import('@capacitor/geolocation')).Geolocation.requestPermissions())
  return asked.ok && asked.value.location !== 'granted' ? refused('denied') : asked
}
