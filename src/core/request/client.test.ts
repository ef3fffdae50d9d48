// @vitest-environment node
import { describe, expect, it, onTestFinished, vi } from 'vitest'
import { timeTodate } from '../date'
import { connectEndpoints, eachRecord, post, type Page } from '../endpoint'
import { newUniqueId, parseJson } from '../text'
import { createClient } from './client'
import type { Notes } from './doubts'
import { isOk, UnknownOutcome, type RequestOptions } from './types'
import { createWireReader } from './wire'

const wire = createWireReader({
  records: [{ records: [1] }, { labels: ['text'], day: 'day' }],
  replies: { '/visits': 0 },
  queries: {},
})

function keepNotes() {
  let text = '[]'
  return {
    read: () => JSON.parse(text) as ReturnType<Notes['read']>,
    write: (notes: object[]) => void (text = JSON.stringify(notes)),
    text: () => text,
  }
}

function setUp(
  answer: (url: string, body: string | undefined) => object | Promise<object>,
  headers: Record<string, string> = {},
  notes = keepNotes(),
) {
  const session = { id: 1, token: 'a', person: 'me' }
  const user = { isOffline: false, screen: 'form', below: 'list', place: 'room?id=1', repeats: false }
  const seen = {
    sent: [] as { url: string; body?: string }[],
    toasts: [] as string[],
    ended: [] as string[],
    maintenance: 0,
    questions: 0,
    refused: 0,
  }
  const client = createClient({
    baseUrl: '',
    wire: () => Promise.resolve(wire),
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
      person: () => session.person,
      token: () => session.token,
      renew: token => (session.token = token),
      expired: () => seen.ended.push('expired'),
      endedByBackEnd: message => seen.ended.push(message),
    },
    maintenance: () => seen.maintenance++,
    toast: text => seen.toasts.push(text),
    isOffline: () => user.isOffline,
    screen: below => (below ? user.below : user.screen),
    place: () => user.place,
    open: () => [user.below, user.screen],
    mayRepeat: async () => (seen.questions++, user.repeats),
    notes,
    replyLost() {},
    refused: () => seen.refused++,
  })
  return { ...client, session, user, seen }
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
    ['an HTTP error, wholly silent', { status: 502 }, 'wholly' as const, 'rejected', []],
    ['a gateway that does not know the request', { status: 404 }, false, 'rejected', ['网络错误']],
    ['the same, silent', { status: 404 }, true, 'resolved', ['网络错误']],
    ['an expired session', { code: 401 }, true, 'pending', []],
    ['an expired session that no handler has seen', { status: 401 }, false, 'pending', []],
    ['maintenance', { code: '10000' }, true, 'pending', []],
  ])('%s', async (_name, reply, silent, expected, toasts) => {
    const { request, seen } = setUp(() => reply)
    expect(await outcome(request({ ...list, silent }))).toBe(expected)
    expect(seen.toasts).toEqual(toasts)
  })

  it('has no session to end where the gateway turns away a sign-in', async () => {
    const { request, session, seen } = setUp(() => ({ status: 401 }))
    session.token = ''
    expect(await outcome(request(list))).toBe('rejected')
    expect(seen).toMatchObject({ toasts: ['网络错误'], ended: [] })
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

  it.each([
    ['rejects everybody who joined when the connection fails', { status: 502 }, 'rejected', '网络错误'],
    ['tells of a refusal', { code: '400', msg: '不行' }, 'fulfilled', '不行'],
  ])('%s, also where another asked in silence', async (_name, reply, status, told) => {
    const { request, seen } = setUp(() => reply)
    const results = await Promise.allSettled([request({ ...list, silent: 'wholly' }), request(list)])
    expect(results.map(result => result.status)).toEqual([status, status])
    expect(seen.toasts).toEqual([told])
  })
})

describe('a change without a reply', () => {
  /** The first save meets the fault; everything else is answered. */
  function setUpFault(fault: () => object | Promise<object>) {
    let saves = 0
    return setUp(url => (url === '/save' && saves++ === 0 ? fault() : { code: '200', data: saves }))
  }
  const lost = () => Promise.reject(new Error('reset'))

  it.each([
    ['a broken connection', lost, false, true],
    ['a gateway that gave up', () => ({ status: 504 }), false, true],
    ['a request that was turned away', () => ({ status: 413 }), false, false],
    ['a failure that the service reports', () => ({ code: 500 }), false, false],
    ['no connection at all', lost, true, false],
  ])('after %s', async (_name, fault, isOffline, isUnknown) => {
    const { request, user, seen } = setUpFault(fault)
    user.isOffline = isOffline
    expect((await request(save).catch((error: unknown) => error)) instanceof UnknownOutcome).toBe(isUnknown)
    expect(isOk(await request(save))).toBe(!isUnknown)
    expect(seen.sent).toHaveLength(isUnknown ? 1 : 2)
  })

  it('reads anew, and asks before the same save goes out again until it has succeeded', async () => {
    const { request, user, seen } = setUpFault(lost)
    await request(list)
    await request(save).catch(() => {})
    expect((await request(list)).data).toBe(1)

    const corrected = { ...save, data: { name: '房间A' } }
    expect(isOk(await request(corrected))).toBe(false)
    user.screen = 'another'
    expect(isOk(await request(save))).toBe(false)
    expect(isOk(await request(corrected))).toBe(true)
    user.repeats = true
    await Promise.all([request(save), request(save)])
    await request(save)
    expect([seen.questions, seen.sent.filter(({ url }) => url === '/save').length]).toEqual([3, 4])
  })

  it('is known again from another form, whatever the clock has added', async () => {
    const entry = (money: number) => ({
      money,
      remindDate: Date.now(),
      lines: [{ readTime: timeTodate('Y-m-d H:i:s', Date.now()) }],
      traceId: newUniqueId(),
    })
    vi.useFakeTimers({ toFake: ['Date'] })
    onTestFinished(() => void vi.useRealTimers())
    const { request, user, seen } = setUpFault(lost)
    await request({ ...save, data: entry(10) }).catch(() => {})
    user.screen = 'opened anew'
    vi.advanceTimersByTime(90_000)
    await request({ ...save, data: entry(20) })
    expect(seen.questions).toBe(0)
    await request({ ...save, data: entry(10) })
    expect(seen.questions).toBe(1)
  })

  it('is known again where another button of its form does the same and more', async () => {
    const { request, user, seen } = setUpFault(lost)
    const more = { ...save, url: '/save_and_send', extends: '/save', data: { name: '房间A', to: '7' } }
    await request(save).catch(() => {})
    Object.assign(user, { screen: 'whom to send it to', below: 'another form' })
    await request(more)
    expect(seen.questions).toBe(0)
    user.below = 'form'
    await request({ ...more, data: { to: '8' } })
    expect(seen.questions).toBe(1)
  })

  it('is asked about while it is still on its way', async () => {
    const { request, seen } = setUpFault(() => new Promise(() => {}))
    void request({ ...save, data: { remindDate: Date.now() - 5 } })
    await request({ ...save, data: { remindDate: Date.now() } })
    expect([seen.questions, seen.sent.length]).toEqual([1, 1])
  })

  it.each([
    ['on top', { screen: 'opened before' }],
    ['below a step of its own', { screen: 'its step', below: 'opened before' }],
  ])('is asked about in a form that was open, %s, when it succeeded, and in none opened later', async (_name, open) => {
    let succeed = (_reply: object) => {}
    const { request, user, seen } = setUpFault(() => new Promise(resolve => (succeed = resolve)))
    const slow = request(save)
    Object.assign(user, open)
    await new Promise(resolve => setTimeout(resolve))
    succeed({ code: '200' })
    await slow
    user.screen = 'opened before'
    await request(save)
    // By then less was left to be saved.
    const rest = { ...save, data: { name: '其余' } }
    await request(rest)
    user.repeats = true
    await request(rest)
    await request(save)
    user.screen = 'opened later'
    await request(save)
    expect([seen.questions, seen.sent.length]).toEqual([3, 4])
  })

  it('is asked about after a restart, unless a reply had come or another person is at work', async () => {
    const notes = keepNotes()
    const before = setUp(url => (url === '/save' ? new Promise(() => {}) : { code: '400' }), {}, notes)
    await before.request({ ...save, url: '/refused' })
    void before.request(save)
    expect(notes.text()).not.toContain('房间')

    const { request, session, user, seen } = setUp(() => ({ code: '200' }), {}, notes)
    Object.assign(user, { screen: 'anew', repeats: true })
    const corrected = { ...save, data: { name: '房间A' } }
    await request({ ...save, url: '/refused' })
    session.person = 'you'
    await request(corrected)
    session.person = 'me'
    user.place = 'room?id=2'
    await request(corrected)
    expect(seen.questions).toBe(0)
    user.place = 'room?id=1'
    await request(corrected)
    await request(corrected)
    expect([seen.questions, notes.text()]).toEqual([1, '[]'])
  })

  it('is joined by its twin for as long as it is on its way', () => {
    vi.useFakeTimers()
    onTestFinished(() => void vi.useRealTimers())
    const { request, seen } = setUp(() => new Promise(() => {}))
    void request(save)
    vi.advanceTimersByTime(25_000)
    void request(save)
    return vi.advanceTimersByTimeAsync(0).then(() => expect(seen.sent).toHaveLength(1))
  })
})

it('reads what a gateway names, leaves out or dates in its own way', async () => {
  const visit = { id: '7', houseName: '302室', labels: null, day: 1_709_568_000_000 }
  const { request, seen } = setUp(() => ({ code: '200', data: { records: [visit], total: 1 } }))
  connectEndpoints(request)
  interface Visit {
    id: string
    roomName: string
    houseName?: string
  }
  const listVisits = post<{ roomName: string }, Page<Visit>>('/visits', {
    read: eachRecord<Visit>(sent => ({ ...sent, roomName: sent.houseName })),
    write: query => ({ ...query, houseName: query.roomName }),
  })
  const { data } = await listVisits({ roomName: '302' })
  expect(data?.records).toEqual([{ ...visit, roomName: '302室', labels: [], day: '2024-03-05' }])
  expect(JSON.parse(seen.sent[0]!.body!)).toMatchObject({ roomName: '302', houseName: '302' })
})

it('takes the null of a refusal for nothing', async () => {
  const { request } = setUp(() => ({ code: '400', msg: '暂无权限', data: null }))
  expect((await request(list)).data).toBeUndefined()
})

it('keeps every digit of a long id that comes as a number', () => {
  const text =
    '{"id":1789234567890123457,"ids":[ 1789234567890123458],"rate":0.1234567890123456789,"note":"a \\"b\\", 1789234567890123457"}'
  expect(parseJson(text)).toEqual({
    id: '1789234567890123457',
    ids: ['1789234567890123458'],
    rate: 0.1234567890123456789,
    note: 'a "b", 1789234567890123457',
  })
})

it('tells the console what it could not read', async () => {
  const told = vi.spyOn(console, 'error').mockReturnValue()
  const { request } = setUp(() => ({ code: '200', data: { list: [] } }))
  const read = (sent: never) => (sent as unknown[]).map(String)
  await expect(request({ ...list, path: '/list', read })).rejects.toThrow('map')
  expect(told).toHaveBeenCalledWith(expect.stringContaining('/list'), expect.any(TypeError))
})

it('has the screen look again after a refused change, and after nothing else', async () => {
  const { request, seen } = setUp(() => ({ code: '400', msg: '该审批已结束' }))
  await request(list)
  await request({ ...save, silent: true })
  expect(seen.refused).toBe(0)
  await request(save)
  expect(seen.refused).toBe(1)
})

it.each([
  ['as it was written', (text: string) => text],
  ['in quotes', (text: string) => JSON.stringify(text)],
])('opens a compressed and enciphered reply that arrives %s', async (_name, handOver) => {
  const { zlibSync } = await import('fflate')
  const { createBodyCipher } = await import('./cipher')
  const cipher = createBodyCipher('tag:0123456789abcdef:fedcba9876543210')!
  const packed = zlibSync(new TextEncoder().encode(JSON.stringify({ code: '200', data: '房源' })))
  const text = cipher.encrypt(Array.from(packed, byte => String.fromCharCode(byte)).join(''))
  const send = vi.fn().mockResolvedValue({
    status: 200,
    header: (name: string) => (name === 'encrypt' ? '1' : null),
    text: handOver(text),
  })
  const session = { number: () => 1, person: () => '', token: () => '', renew() {}, expired() {}, endedByBackEnd() {} }
  const { request } = createClient({
    baseUrl: '',
    send,
    cipher: async () => cipher,
    session,
    maintenance() {},
    toast() {},
    isOffline: () => false,
    screen: () => '',
    place: () => '',
    open: () => [],
    mayRepeat: async () => false,
    notes: keepNotes(),
    replyLost() {},
    refused() {},
  })
  const reply = await request(list)
  expect(isOk(reply) && reply.data).toBe('房源')
  expect(send.mock.calls[0]![0]).toMatchObject({
    headers: { 'en-ch': 'tag' },
    body: expect.not.stringContaining('"a"'),
  })
})
