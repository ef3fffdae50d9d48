/*
 * Checks the position and map functions with the network and the browser's receiver replaced by
 * stubs. Each test puts a provider and key into the shared settings, queues a canned reply, then
 * compares both the result and the URL that was asked. Since settings is one mutable object, it
 * has to be reset after every test.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { settings } from '@/core/settings'
import { locate, type Position } from './location'
import { reverseGeocode, suggestPlaces } from './map'

/**
 * Builds a new Response per call, as a body can be read only once. Each use also installs a fresh
 * mock, so asked() sees the first request since the latest answer().
 */
const answer = (body: object) =>
  vi.stubGlobal(
    'fetch',
    vi.fn(() => Promise.resolve(new Response(JSON.stringify(body)))),
  )
const asked = () => decodeURIComponent(String(vi.mocked(fetch).mock.calls[0]![0]))

afterEach(() => {
  Object.assign(settings, { mapType: 'TENCENT', mapServiceKey: '', mapKey: '' })
  vi.unstubAllGlobals()
})

it('asks only for what the map can answer', async () => {
  answer({ status: 0, result: { address: '文三路' } })
  expect(await reverseGeocode({ lat: 30, lng: 120 })).toMatchObject({ ok: false })
  settings.mapServiceKey = 'key'
  // Just past the pole, so refused before any request, as are the blank keyword and NaN, which
  // fails every comparison. The limits themselves, -90 and 180, pass.
  expect(await reverseGeocode({ lat: 90.0001, lng: 120 })).toMatchObject({ ok: false })
  expect(await suggestPlaces('  ')).toMatchObject({ ok: false })
  expect(await suggestPlaces('西湖', { near: { lat: NaN, lng: 120 } })).toMatchObject({ ok: false })
  expect(fetch).not.toHaveBeenCalled()
  expect(await reverseGeocode({ lat: -90, lng: 180 })).toMatchObject({ ok: true, value: { address: '文三路' } })
  expect(asked()).toContain('/ws/geocoder/v1/?location=-90,180&key=key&output=json')
})

// Success is compared strictly: Tencent's must be the number 0, so the text '0' fails, while
// Gaode's must be the text '1'.
it.each([
  ['TENCENT', { status: 121, message: '此key每日调用量已达到上限' }],
  ['TENCENT', { status: '0' }],
  ['GAODE', { status: '0', info: 'INVALID_USER_KEY' }],
] as const)('takes a refusal of %s for a failure: %o', async (mapType, reply) => {
  Object.assign(settings, { mapType, mapServiceKey: 'key', mapKey: 'key' })
  answer(reply)
  expect(await suggestPlaces('西湖')).toEqual({ ok: false, reason: 'failed' })
})

it('reads the second provider, which puts longitude first and sends lists for missing texts', async () => {
  Object.assign(settings, { mapType: 'GAODE', mapKey: 'key' })
  // The empty list for city becomes '', so the province is taken instead.
  const addressComponent = { province: '上海市', city: [], district: '徐汇区', businessAreas: [[]] }
  answer({ status: '1', regeocode: { formatted_address: '田林路', addressComponent } })
  // Texts must become numbers before toFixed can write 121.4 as 121.400000.
  const fromRecord = { lat: '31.2', lng: '121.4' } as unknown as Position
  expect(await reverseGeocode(fromRecord)).toEqual({
    ok: true,
    value: { city: '上海市', district: '徐汇区', businessArea: '', address: '田林路', fullAddress: '田林路' },
  })
  expect(asked()).toContain('location=121.400000,31.200000')

  const found = { id: 'b1', name: '田林十村', address: [], location: '121.41,31.17' }
  // The first tip has no location: its empty list splits into a single part, leaves lat undefined,
  // and the tip is dropped.
  answer({ status: '1', tips: [{ id: [], name: '田林', address: [], location: [] }, found] })
  expect(await suggestPlaces(' 田林 ', { city: '上海市' })).toEqual({
    ok: true,
    value: [{ id: 'b1', name: '田林十村', address: '', lat: 31.17, lng: 121.41 }],
  })
  expect(asked()).toContain('keywords=田林&city=上海市&citylimit=true')
})

it('gives the position as Chinese maps draw it, and tells a refusal from a failure', async () => {
  const receive = (outcome: { code: number } | { coords: object }) =>
    vi.stubGlobal('navigator', {
      geolocation: {
        getCurrentPosition: (found: (value: object) => void, failed: (error: object) => void) =>
          ('coords' in outcome ? found : failed)(outcome),
      },
    })
  // The conversion moves this point by about 0.0014 degrees of latitude and 0.0062 of longitude.
  receive({ coords: { latitude: 39.915, longitude: 116.404 } })
  expect(await locate()).toEqual({
    ok: true,
    value: { lat: expect.closeTo(39.9164, 4), lng: expect.closeTo(116.4102, 4) },
  })
  receive({ code: 1 })
  expect(await locate()).toEqual({ ok: false, reason: 'denied' })
  // Only code 1 is among the browser's refusals; 3 falls through to 'failed'.
  receive({ code: 3 })
  expect(await locate()).toEqual({ ok: false, reason: 'failed' })
})
