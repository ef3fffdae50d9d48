// @vitest-environment node
import { expect, it } from 'vitest'
import WebSocket from 'ws'
import { createBodyCipher } from '@/core/request/cipher'
import { createClient } from '@/core/request/client'
import type { FileRecord } from '@/core/api/files'
import { sockets } from './handlers'
import { startBackend } from './testBackend'

it('keeps an uploaded file and opens a private one only by a signed link', async () => {
  const { post, signIn, origin, wait } = await startBackend()
  const { token } = await signIn('13800000002')
  const upload = async (isPrivate: string) => {
    const form = new FormData()
    form.append('file', new Blob(['--\r\n图片\r\n--'], { type: 'image/png' }), '客厅.PNG')
    form.append('isPrivate', isPrivate)
    const response = await fetch(`${origin}/gateway/oss/file_upload`, {
      method: 'POST',
      headers: { authorization: `Bearer ${token}` },
      body: form,
    })
    return ((await response.json()) as { data: FileRecord }).data
  }
  const open = async (link: string, range = '') => {
    const response = await fetch(origin + link, { headers: { range } })
    return [response.status, await response.text()]
  }
  const record = await upload('0')
  expect(record).toMatchObject({ fileExt: 'png', fileOriginName: '客厅.PNG' })
  expect(await open(record.origin)).toEqual([200, '--\r\n图片\r\n--'])
  expect(await open(record.origin, 'bytes=0-1')).toEqual([206, '--'])

  const secret = await upload('1')
  expect(secret.origin).toContain('ext=1_')
  expect((await open(secret.origin))[0]).toBe(403)
  const { token: stranger } = await signIn('13900020001')
  expect((await post('/oss/get_oss_url', { url: secret.origin, validSeconds: 60 }, stranger)).data).toBe(secret.origin)
  expect((await post('/oss/file_remove', { id: secret.id }, stranger)).code).toBe('404')
  const { data: signed } = await post<string>('/oss/get_oss_url', { url: secret.origin, validSeconds: 60 }, token)
  expect((await open(signed))[0]).toBe(200)
  expect((await open(signed.replace('expires=', 'expires=9')))[0]).toBe(403)
  wait(61_000)
  expect((await open(signed))[0]).toBe(403)
})

it('fails on demand, once or until it is told to stop', async () => {
  const { post, origin } = await startBackend({ allowFaults: true })
  const order = (faults: object[]) =>
    fetch(`${origin}/gateway/control/faults`, { method: 'POST', body: JSON.stringify(faults) })
  const path = '/basic/isc/region/search_city/x'
  await order([
    { path, times: 1, reply: { code: '10000', y: '2024-05-01', h: '02:00' } },
    { path: '/isc/other', status: 502 },
  ])
  expect(await post(path)).toEqual({ code: '10000', y: '2024-05-01', h: '02:00' })
  expect((await post(path)).code).toBe('200')
  await order([{ cut: true }])
  await expect(post(path)).rejects.toThrow()
  await order([])
  expect((await post(path)).code).toBe('200')
})

it('speaks as a gateway that enciphers, understood by the app', async () => {
  const { store, origin } = await startBackend()
  const cipher = 'k1:0123456789abcdef:fedcba9876543210'
  store.faults.add({ cipher })
  const { request } = createClient({
    baseUrl: `${origin}/gateway`,
    async send({ url, ...init }) {
      const response = await fetch(url, init)
      return { status: response.status, header: name => response.headers.get(name), text: await response.text() }
    },
    cipher: () => Promise.resolve(createBodyCipher(cipher)),
    session: { number: () => 1, person: () => '', token: () => '', renew() {}, expired() {}, endedByBackEnd() {} },
    maintenance() {},
    toast() {},
    isOffline: () => false,
    screen: () => '',
    place: () => '',
    open: () => [],
    mayRepeat: async () => false,
    notes: { read: () => [], write() {} },
    replyLost() {},
    refused() {},
  })
  const reply = await request({ url: '/basic/isc/get_tenant_name', method: 'post', data: { tenantId: '26800138' } })
  expect(reply.data).toBe('青禾公寓')
})

it('hands open connections to the area that listens', async () => {
  const { origin } = await startBackend()
  sockets['/ws/'] = (socket, { tail }) => socket.send(`hello ${tail}`)
  const receive = (path: string) =>
    new Promise((done, refuse) =>
      new WebSocket(`${origin.replace('http', 'ws')}/gateway${path}`)
        .on('message', text => done(String(text)))
        .on('error', refuse),
    )
  expect(await receive('/ws/7')).toBe('hello 7')
  await expect(receive('/other')).rejects.toThrow()
  delete sockets['/ws/']
})
