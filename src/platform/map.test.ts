import { afterEach, expect, it, vi } from 'vitest'
import { settings } from '@/core/settings'
import { reverseGeocode, suggestPlaces } from './map'

const answer = (body: object) =>
  vi.stubGlobal(
    'fetch',
    vi.fn(() => Promise.resolve(new Response(JSON.stringify(body)))),
  )
afterEach(() => {
  settings.mapServiceKey = ''
  vi.unstubAllGlobals()
})

it('asks only for what the map can answer', async () => {
  answer({ status: 0, result: { address: '文三路' } })
  expect(await reverseGeocode({ lat: 30, lng: 120 })).toMatchObject({ ok: false })
  settings.mapServiceKey = 'key'
  expect(await reverseGeocode({ lat: 90.0001, lng: 120 })).toMatchObject({ ok: false })
  expect(await suggestPlaces('  ')).toMatchObject({ ok: false })
  expect(fetch).not.toHaveBeenCalled()
  expect(await reverseGeocode({ lat: -90, lng: 180 })).toEqual({ ok: true, value: { address: '文三路' } })
  expect(vi.mocked(fetch).mock.calls[0]![0]).toContain('/ws/geocoder/v1/?location=-90%2C180&key=key&output=json')
})

it('takes a refusal of the map for a failure', async () => {
  settings.mapServiceKey = 'key'
  answer({ status: 121, message: '此key每日调用量已达到上限' })
  expect(await suggestPlaces('西湖')).toEqual({ ok: false, reason: 'failed' })
})
