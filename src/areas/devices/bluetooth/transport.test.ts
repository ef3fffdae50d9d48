/*
 * Drives BleTransport and CommandQueue against a simulated phone, and checks isTarget,
 * chooseChannel and the cache of device ids by themselves. Time is faked throughout, so a test
 * starts a call without awaiting it where its end hangs on a timer, then moves the clock and reads
 * the result. Events gathered from the link tell what the app hears; frames kept by the phone tell
 * what really went over the air. Faults are made by spying on the radio's central or by setting a
 * fault on the phone.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { toastText } from '@/core/feedback'
import { BleCode, BleError, type FoundDevice, type PlatformType } from '@/platform/radio'
import { createSimulatedRadio } from '@/platform/radio/simulated'
import type { GeneratedCommand, RelayReply } from '../api/commands'
import { hexToBuffer, toHexText } from './bytes'
import { chooseChannel } from './channel'
import { bleDeviceCache } from './deviceCache'
import { CommandQueue, type Relay } from './queue'
import { isTarget } from './recognition'
import type { TransportOptions } from './link'
import { BleTransport } from './transport'

const lock = { name: 'LMO_1', mac: 'AA:BB:CC:DD:EE:FF' }
/**
 * The async variant also lets promises settle between timers, which a connection needs because
 * each of its steps starts the next.
 */
const pass = (time: number) => vi.advanceTimersByTimeAsync(time)
const refusal = (code: number) => () => Promise.reject(new BleError(code))
/**
 * Stands for a call that the phone leaves unanswered, so that a time limit alone can end the wait.
 */
const never = () => new Promise<never>(() => {})

// Date is faked together with the timers, so the 800 ms for repeated answers and the 8 s between
// recoveries pass with the same clock.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function surroundings(platformType: PlatformType = 'android') {
  const { radio, phone } = createSimulatedRadio({ platformType, nearby: async () => [lock] })
  const options: TransportOptions = { radio, sn: lock.name, deviceId: lock.mac }
  return { options, phone, central: radio.central, sent: () => phone.received.map(toHexText) }
}

function setUp(platformType?: PlatformType, more: TransportOptions = {}) {
  const around = surroundings(platformType)
  const link = new BleTransport({ ...around.options, ...more })
  const events: string[] = []
  link.addReceiveListener(({ name }) => events.push(name))
  const count = (name: string) => events.filter(event => event === name).length
  // The promise of connect() is left alone: awaiting it before the clock moves would hang the
  // test. What is returned is the wait of 3 s.
  const connect = () => (void link.connect(), pass(3000))
  return { ...around, link, events, count, connect }
}

// Backwards, AA:BB:CC:DD:EE:FF reads ffeeddccbbaa, which follows the byte 01 in the third row. In
// the fourth, the zero bytes are not printable and drop out, so 4c 4d 4f 5f 31 remain, which is
// LMO_1. The last row differs from the lock in one byte of the address and one character of the
// name.
it.each<[string, FoundDevice, boolean]>([
  ['its name in another case', { deviceId: 'x', localName: 'lmo_1' }, true],
  ['its address', { deviceId: 'aa:bb:cc:dd:ee:ff' }, true],
  ['its address backwards among the bytes', { deviceId: 'x', manufacturerData: hexToBuffer('01ffeeddccbbaa') }, true],
  ['its name among the bytes', { deviceId: 'x', serviceData: { a: hexToBuffer('004c4d4f005f31') } }, true],
  ['nothing', { deviceId: 'AA:BB:CC:DD:EE:00', name: 'LMO_2' }, false],
])('knows its device by %s', (_, device, isIt) => {
  expect(isTarget(device, { sn: lock.name, mac: lock.mac })).toBe(isIt)
})

// The numbers are Bluetooth property bits: 0x10 notifies, 0x08 takes a write, 0x04 a write without
// response. In the first row a could do both (0x1a holds 0x10 and 0x08), yet writing goes to b.
// Where all bits are zero the ids decide, and where nothing notifies there is no channel.
it.each([
  [
    { a: 0x1a, b: 0x08 },
    { notify: 'a', write: 'b', writeType: 'write' },
  ],
  [{ a: 0x14 }, { notify: 'a', write: 'a', writeType: 'writeNoResponse' }],
  [
    { x: 0, ff01: 0, fff1: 0, ffe2: 0 },
    { notify: 'ff01', write: 'ffe2' },
  ],
  [{ a: 0x02, b: 0x08 }, undefined],
])('chooses its characteristics among %j', (properties, chosen) => {
  const all = Object.entries(properties).map(([uuid, properties]) => ({ uuid, properties }))
  // Fields that a row leaves out are not compared, such as the writeType of the third; an
  // undefined row demands that there be no channel at all.
  expect(chooseChannel('s', all)).toEqual(chosen && expect.objectContaining(chosen))
})

it('keeps the ids of the fifty devices that it met last', () => {
  for (let index = 0; index < 50; index++) bleDeviceCache.addOrUpdateDevice(`n${index}`, 'first')
  // A new id for n0 is not expected to renew its place: n50, the fifty-first name, pushes out n0
  // and leaves n1.
  bleDeviceCache.addOrUpdateDevice('n0', 'second')
  bleDeviceCache.addOrUpdateDevice('n50', 'first')
  expect([bleDeviceCache.getDeviceId('n0'), bleDeviceCache.getDeviceId('n1')]).toEqual([undefined, 'first'])
})

describe('the transport', () => {
  it.each(['android', 'ios', 'harmony'] as const)('connects for a frame and sends it once on %s', async platform => {
    const { link, events, sent } = setUp(platform)
    // No connect() comes first: write() finds no link, keeps the frame and connects, and
    // linkReady() sends it. Hence the subscription is told before the write.
    void link.write('010101')
    await pass(3000)
    expect(events).toEqual(['subscription_successful', 'write_successful', 'subscribe_change'])
    expect(sent()).toEqual(['010101'])
  })

  it('takes no answer from before its first write, and the same one only after 800 ms', async () => {
    const { link, central, count, connect } = setUp()
    await connect()
    // Goes past the link straight to the radio, so the phone answers although the transport has
    // written nothing and hasWritten is still false.
    await central.write({ deviceId: lock.mac, service: '', characteristic: '' }, hexToBuffer('010101'))
    await pass(1000)
    expect(count('subscribe_change')).toBe(0)
    // The writes go out at 0, 500 and 900 ms and bring the same answer. The second comes about 500
    // ms after the first and is dropped; the third comes about 900 ms after it and counts. A
    // dropped repeat must not renew the remembered time, or the third would be only 400 ms old and
    // be dropped too.
    for (const [pause, heard] of [
      [500, 1],
      [400, 1],
      [200, 2],
    ] as const) {
      void link.write('010101')
      await pass(pause)
      expect(count('subscribe_change')).toBe(heard)
    }
  })

  it('keeps to a channel that it was told', async () => {
    const channel = { service: 'aff0', write: 'aff1', notify: 'aff2' }
    const { link, central, connect } = setUp('android', { channel })
    const [listen, write] = [vi.spyOn(central, 'startNotifications'), vi.spyOn(central, 'write')]
    await connect()
    await link.write('010101')
    expect(listen).toHaveBeenCalledWith(expect.objectContaining({ service: 'aff0', characteristic: 'aff2' }))
    // A single call also shows that the Android strategy stops at the first way that works.
    expect(write.mock.calls.map(([address]) => address.characteristic)).toEqual(['aff1'])
  })

  it('is deaf while another transport is the active one', async () => {
    const { link, count, connect, options } = setUp()
    await connect()
    await link.write('010101')
    // Constructing it is enough to take over. The answer to the frame above is still on its way at
    // this point and reaches a transport that is no longer active.
    new BleTransport(options)
    await pass(1000)
    expect(count('subscribe_change')).toBe(0)
  })

  it('knows that its link is gone once another transport has closed the adapter', async () => {
    const { link, options, events, connect } = setUp()
    await connect()
    new BleTransport({ radio: options.radio }).closeBluetooth()
    // Read without moving the clock: the first transport has to learn of the closing at once, not
    // by a later timeout.
    expect([link.phase, events.at(-1)]).toEqual(['idle', 'disconnect'])
  })

  it('refuses a frame while Bluetooth is off, and does not send it later', async () => {
    const { link, phone, sent, connect } = setUp()
    const onError = vi.fn()
    phone.bluetoothEnabled = false
    await link.write('010101', onError)
    expect([toastText.value, onError.mock.calls.length]).toEqual(['请打开手机蓝牙', 1])
    phone.bluetoothEnabled = true
    // The refused frame must not wait for this link, or a command that was reported as failed
    // would still be carried out.
    await connect()
    expect([link.isSubscribed, sent()]).toEqual([true, []])
  })

  it('tries every way to write on Android, and begins with the one that worked', async () => {
    const { link, central, connect } = setUp()
    await connect()
    const write = vi.spyOn(central, 'write').mockImplementationOnce(refusal(BleCode.unsupported))
    await Promise.all([link.write('010101'), link.write('020101'), pass(100)])
    // The first frame is refused as writeNoResponse and passes as write. The channel remembers
    // that, so the second frame begins with write and needs one call.
    expect(write.mock.calls.map(([, bytes, type]) => `${bytes[0]} ${type}`)).toEqual([
      '1 writeNoResponse',
      '1 write',
      '2 write',
    ])
  })

  it('makes a link anew that takes no write, but not twice within 8 s', async () => {
    const { link, central, count, connect } = setUp()
    await connect()
    // Refuses for good, so the new link fails as well. The first failure relinks and keeps the
    // frame; the second falls within the 8 s, drops the frame and calls onError. Without that
    // pause the two would go round endlessly.
    vi.spyOn(central, 'write').mockImplementation(refusal(BleCode.unsupported))
    const onError = vi.fn()
    void link.write('010101', onError)
    await pass(7000)
    expect([count('subscription_successful'), onError.mock.calls.length]).toEqual([2, 1])
  })

  it('slices long frames on HarmonyOS', async () => {
    const { link, phone, connect } = setUp('harmony')
    await connect()
    await Promise.all([link.write('00'.repeat(1100)), pass(100)])
    // 1100 bytes make 512 + 512 + 76. The two pauses of 20 ms between slices fit into the 100 ms
    // above.
    expect(phone.received.map(({ length }) => length)).toEqual([512, 512, 76])
  })

  // Each row gives the replies of the first connection attempts, the options, the number of
  // connect_error events and whether a link stands in the end. A stale link is retried silently,
  // even twice; with powerRefresh the refusal is reported and the link still comes about.
  it.each([
    ['a stale link', [refusal(BleCode.alreadyConnected)], {}, 0, true],
    ['a link that is stale twice', [refusal(BleCode.alreadyConnected), refusal(BleCode.alreadyConnected)], {}, 0, true],
    ['a refusal', [refusal(BleCode.connectFailed)], {}, 1, false],
    ['a refusal of a meter', [refusal(BleCode.connectFailed)], { powerRefresh: true }, 1, true],
    ['no answer', [never], {}, 1, false],
  ])('meets %s', async (_, tries, options, errors, isLinked) => {
    const { link, central, count } = setUp('android', options)
    const connect = vi.spyOn(central, 'connect')
    // Once these are used up, further attempts reach the simulated radio and succeed.
    for (const attempt of tries) connect.mockImplementationOnce(attempt)
    void link.connect()
    await pass(20_000)
    expect([count('connect_error'), link.isSubscribed]).toEqual([errors, isLinked])
  })

  it('looks again on an iPhone for a device that was out of reach the first time', async () => {
    const { link, phone, count } = setUp('ios')
    phone.fault = 'away'
    void link.write('010101')
    await pass(3000)
    // Ends the first search by hand; the expected count of 0 means that this is not reported as a
    // failed connection.
    link.stopScan()
    phone.fault = undefined
    void link.write('010101')
    await pass(3000)
    expect([count('connect_error'), link.isSubscribed]).toEqual([0, true])
  })

  it('gives up a device whose services are not listed in time', async () => {
    const { link, central, events } = setUp()
    vi.spyOn(central, 'services').mockImplementation(never)
    void link.connect()
    await pass(10_000)
    expect([events, link.phase]).toEqual([['connect_error'], 'idle'])
  })

  it.each([
    ['AA01', ['aa01']],
    [undefined, []],
  ])('closes a link that has nothing to do; farewell: %s', async (farewell, frames) => {
    const { link, sent } = setUp('android', { immediate: true, farewell })
    await pass(15_000)
    // The idle time of 15 s starts when the link is ready, not when the transport is made, so
    // after 15 s in all it has not quite run out.
    expect(link.isSubscribed).toBe(true)
    await pass(2000)
    expect([link.phase, sent()]).toEqual(['idle', frames])
  })

  // The times fall at different steps of connecting; at 0 it is closed before the clock moves at
  // all. A step that finishes afterwards must neither revive the link nor emit an event.
  it.each([0, 350, 900])('stays closed when it is closed %i ms into connecting', async time => {
    const { link, events } = setUp('android', { immediate: true })
    if (time) await pass(time)
    link.closeBluetooth()
    await pass(5000)
    expect([link.phase, events]).toEqual(['idle', []])
  })
})

describe('the queue', () => {
  // The number is the first byte of the scene's frame and part of its traceId: unlock gives 090101
  // and t9.
  const scenes = { unlock: 9, sync: 7, info: 1, wifi: 19 }
  type Scene = keyof typeof scenes

  /** A back end whose commands have one frame, unless they are given otherwise. */
  function setUpQueue({
    commands = {} as Partial<Record<Scene, GeneratedCommand>>,
    respond = undefined as Relay<Scene>['respond'] | undefined,
  } = {}) {
    const around = surroundings()
    const made: Scene[] = []
    const relay: Relay<Scene> = {
      wifiScene: scenes.wifi,
      doneWithoutFrame: ['sync'],
      async generate({ sceneKey }) {
        made.push(sceneKey)
        const frame = toHexText(Uint8Array.of(scenes[sceneKey], 1, sceneKey === 'wifi' ? 2 : 1))
        // Asks with "in", so that a command given as undefined reaches the queue as missing data
        // instead of being replaced by the usual frame.
        const data = sceneKey in commands ? commands[sceneKey] : { traceId: `t${scenes[sceneKey]}`, content: frame }
        return { code: 200, data }
      },
      respond:
        respond ??
        (async hex => {
          // The reply is completed once the fourth byte equals the third: 1 and 1 end a command,
          // while 2 and 1 leave it open for another answer.
          const [cmdScene, , answers, count, cmdResult] = hexToBuffer(hex)
          const data: RelayReply = {
            traceId: `t${cmdScene}`,
            cmdScene,
            cmdResult,
            extraParam: { isCompleted: Number(count === answers) },
          }
          return { code: 200, data }
        }),
    }
    const queue = new CommandQueue(relay, { ...around.options, immediate: true, farewell: 'AA01' })
    const ends: string[] = []
    const run = (sceneKey: Scene, more = {}) =>
      void queue.run({ sceneKey, ...more }).then(({ ok }) => ends.push(`${sceneKey} ${ok}`))
    return { ...around, queue, made, ends, run }
  }

  it('makes and sends each command once, ends a twin with the first, and says goodbye 15 s later', async () => {
    const { run, made, ends, sent } = setUpQueue()
    run('unlock')
    await pass(400)
    run('info')
    run('unlock')
    await pass(5000)
    expect([made, sent()]).toEqual([
      ['unlock', 'info'],
      ['090101', '010101'],
    ])
    // The twin was asked for after info, yet settles before it, because it shares the outcome of
    // the first unlock.
    expect(ends).toEqual(['unlock true', 'unlock true', 'info true'])
    await pass(15_000)
    expect(sent().at(-1)).toBe('aa01')
  })

  it('gives a device that has just been connected a moment before its command', async () => {
    const { run, queue, sent } = setUpQueue()
    run('unlock')
    // Steps of 10 ms find the moment of subscription, so the wait is measured from there: nothing
    // after 250 ms, the frame by 350 ms.
    while (!queue.isSubscribed) await pass(10)
    await pass(250)
    expect(sent()).toEqual([])
    await pass(100)
    expect(sent()).toEqual(['090101'])
  })

  it('refuses an exclusive command while another is in progress', async () => {
    const { run, ends } = setUpQueue()
    run('sync')
    await pass(10)
    run('unlock', { exclusive: true })
    await pass(10)
    // Sync is still running and so absent from the list; the exclusive command fails at once
    // instead of queuing behind it.
    expect([ends, toastText.value]).toEqual([['unlock false'], '连接设备中，请稍后重试'])
  })

  // Sync is listed in doneWithoutFrame, so having nothing to send is a success and the queue goes
  // on. For info it is a failure, which also takes down the unlock waiting behind it.
  it.each([
    ['sync', { traceId: 't7' }, ['sync true', 'unlock true']],
    ['sync', undefined, ['sync true', 'unlock true']],
    ['info', { traceId: 't1' }, ['info false', 'unlock false']],
  ] as const)('meets %s without a frame: %j', async (scene, command, outcomes) => {
    const { run, ends } = setUpQueue({ commands: { [scene]: command } })
    run(scene)
    run('unlock')
    await pass(5000)
    expect(ends).toEqual(outcomes)
  })

  it('waits until a device has joined the network', async () => {
    const { run, ends } = setUpQueue()
    run('wifi')
    await pass(2000)
    expect(ends).toEqual([])
    // The first of the two answers leaves the command open, so it is the second that ends it.
    await pass(1500)
    expect(ends).toEqual(['wifi true'])
  })

  it('fails every task once when an answer is not taken', async () => {
    const { run, ends } = setUpQueue({ respond: async () => ({ code: 500 }) })
    run('unlock')
    run('info')
    await pass(60_000)
    expect(ends).toEqual(['unlock false', 'info false'])
  })

  it('never sends a command that has run out of time, when the lock comes into range after all', async () => {
    const { run, ends, phone, queue, sent } = setUpQueue()
    phone.fault = 'away'
    run('unlock', { timeOut: 20 })
    await pass(21_000)
    // The link does come up from here on, which proves that the frame was discarded and not merely
    // held back: a door must not open long after the person was told that it failed.
    phone.fault = undefined
    void queue.connect()
    await pass(5000)
    expect([ends, queue.isSubscribed, sent()]).toEqual([['unlock false'], true, []])
  })
})
