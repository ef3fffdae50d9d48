// @vitest-environment node
import { describe, expect, it, vi } from 'vitest'
import { createClient } from './client'
import { isOk, type RequestOptions } from './types'

function setUp(
  answer: (url: string, body: string | undefined) => object | Promise<object>,
  headers: Record<string, string> = {},
) {
  const session = { id: 1, token: 'a' }
  const seen = {
    sent: [] as { url: string; body?: string }[],
    toasts: [] as string[],
    ended: [] as string[],
    maintenance: 0,
  }
  const client = createClient({
    baseUrl: '',
    async send({ url, body }) {
      seen.sent.push({ url, body })
      const reply = await answer(url, body)
      return {
        status: 'status' in reply ? Number(reply.status) : 200,
        header: name => headers[name] ?? null,
        text: JSON.stringify(reply),
      }
    },
    session: {
      number: () => session.id,
      token: () => session.token,
      renew: token => (session.token = token),
      expired: () => seen.ended.push('expired'),
      endedByBackEnd: message => seen.ended.push(message),
    },
    maintenance: () => seen.maintenance++,
    toast: text => seen.toasts.push(text),
  })
  return { ...client, session, seen }
}

const list: RequestOptions = { url: '/list', method: 'post', data: { a: 1 } }
const save: RequestOptions = { url: '/save', method: 'post', data: { name: ' 房间 ' }, change: true }

describe('how a call ends', () => {
  const outcome = (promise: Promise<unknown>) =>
    Promise.race([
      promise.then(
        () => 'resolved',
        () => 'rejected',
      ),
      new Promise(resolve => setTimeout(() => resolve('pending'), 300)),
    ])

  it.each([
    ['success', { code: '200', data: 1 }, false, 'resolved', []],
    ['a business refusal', { code: '400', msg: '不行' }, false, 'resolved', ['不行']],
    ['a business refusal, silent', { code: '400', msg: '不行' }, true, 'resolved', []],
    ['a real name that does not match', { code: '511' }, false, 'resolved', ['实名认证信息不匹配']],
    ['a failure', { code: 500, msg: '坏了' }, false, 'rejected', ['坏了']],
    ['a failure, silent', { code: '500', msg: '坏了' }, true, 'resolved', []],
    ['an HTTP error', { status: 502 }, true, 'rejected', ['网络错误']],
    ['an expired session', { code: 401 }, true, 'pending', []],
    ['maintenance', { code: '10000' }, true, 'pending', []],
  ])('%s', async (_name, reply, silent, expected, toasts) => {
    const { request, seen } = setUp(() => reply)
    expect(await outcome(request({ ...list, silent }))).toBe(expected)
    expect(seen.toasts).toEqual(toasts)
  })

  it('leaves the present session alone when the reply belongs to an earlier one', async () => {
    const app = setUp(
      async () => {
        app.session.id = 2
        app.session.token = 'new'
        return { code: '401' }
      },
      { nt: 'stale' },
    )
    void app.request(list)
    await new Promise(resolve => setTimeout(resolve, 20))
    expect(app.seen.ended).toEqual([])
    expect(app.session.token).toBe('new')
  })
})

describe('sharing answers', () => {
  it('sends identical calls once and gives each caller a copy', async () => {
    const { request, seen } = setUp(() => ({ code: '200', data: { price: 100 } }))
    const [first, second] = await Promise.all([
      request<{ price: number }>(list),
      request<{ price: number }>({ ...list }),
    ])
    first.data!.price /= 100
    const third = await request<{ price: number }>(list)
    expect([second.data!.price, third.data!.price, seen.sent.length]).toEqual([100, 100, 1])
  })

  it('makes one record of a double tap and two of two equal saves', async () => {
    const { request, seen } = setUp(() => ({ code: '200', data: 'id' }))
    await Promise.all([request(save), request(save)])
    expect(seen.sent).toHaveLength(1)
    expect(seen.sent[0]!.body).toContain('"房间"')
    await request(save)
    expect(seen.sent).toHaveLength(2)
  })

  it('reads anew after a change, also when the older read was still under way', async () => {
    let version = 1
    let release = () => {}
    const held = new Promise<void>(resolve => (release = resolve))
    const { request } = setUp(async url => {
      if (url === '/save') return { code: '200', data: ++version }
      const answered = version
      if (answered === 1) await held
      return { code: '200', data: answered }
    })
    const before = request(list)
    await request(save)
    const after = request(list)
    release()
    expect([(await before).data, (await after).data]).toEqual([1, 2])
  })

  it('rejects everybody who joined when the connection fails', async () => {
    const { request } = setUp(() => Promise.reject(new Error('offline')))
    const results = await Promise.allSettled([request(list), request(list)])
    expect(results.map(result => result.status)).toEqual(['rejected', 'rejected'])
  })
})

it('opens a compressed and enciphered reply', async () => {
  const { zlibSync } = await import('fflate')
  const { createBodyCipher } = await import('./cipher')
  const cipher = createBodyCipher('tag:0123456789abcdef:fedcba9876543210')!
  const packed = zlibSync(new TextEncoder().encode(JSON.stringify({ code: '200', data: '房源' })))
  const text = cipher.encrypt(Array.from(packed, byte => String.fromCharCode(byte)).join(''))
  const send = vi
    .fn()
    .mockResolvedValue({ status: 200, header: (name: string) => (name === 'encrypt' ? '1' : null), text })
  const session = { number: () => 1, token: () => '', renew() {}, expired() {}, endedByBackEnd() {} }
  const { request } = createClient({
    baseUrl: '',
    send,
    cipher: async () => cipher,
    session,
    maintenance() {},
    toast() {},
  })
  const reply = await request(list)
  expect(isOk(reply) && reply.data).toBe('房源')
  expect(send.mock.calls[0]![0]).toMatchObject({
    headers: { 'en-ch': 'tag' },
    body: expect.not.stringContaining('"a"'),
  })
})
