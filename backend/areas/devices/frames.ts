// Commands that travel over Bluetooth, in a form that the simulated devices understand. A frame is the scene, the
// step, the number of answers that it asks for, and the command's own number. An answer repeats the frame and adds
// its count and 1 for "done" or 0 for "refused".
import type { CommandExtra, RelayReply } from '@/areas/devices/api/commands'
import { fail } from '../../context'
import type { Store } from '../../store'

export interface Command {
  scene: number
  /** How many frames it takes. */
  steps?: number
  /** How often the device answers each of them. */
  answers?: number
  /** What is said to an answer that isn't the last of its step; nothing unless given. */
  meanwhile?: CommandExtra
  /** Changes the records once the device has done everything. False: it failed after all. */
  finish: () => CommandExtra | false | void
}

export interface Trace extends Required<Omit<Command, 'meanwhile'>>, Pick<Command, 'meanwhile'> {
  id: string
  step: number
}

/** The password of every simulated Wi-Fi network. */
export const WIFI_PASSWORD = '12345678'

const byte = (value: number) => value.toString(16).padStart(2, '0')
const frameOf = ({ scene, step, answers, id }: Trace) =>
  `${byte(scene)}${byte(step)}${byte(answers)}${id}`.toUpperCase()

export function beginCommand(store: Store, command: Command): { traceId: string; content: string } {
  const trace = store.traces.add({ steps: 1, answers: 1, ...command, id: store.newId().slice(-8), step: 1 })
  return { traceId: trace.id, content: frameOf(trace) }
}

/** Takes a device's answer, and says what follows from it. An answer counts once. */
export function takeAnswer(store: Store, hex: string): RelayReply {
  const [, step = '', id, count = '', status] = /^..(..)..(\d{8})(..)(..)$/.exec(hex) ?? []
  const trace = store.traces.get(id)
  if (trace?.step !== parseInt(step, 16)) fail('设备应答无效')
  const about = { traceId: trace.id, cmdScene: trace.scene }
  const isRefused = status === '00'
  if (!isRefused && parseInt(count, 16) < trace.answers)
    return trace.meanwhile ? { ...about, cmdResult: 1, extraParam: trace.meanwhile } : {}
  if (!isRefused && trace.step < trace.steps) {
    trace.step++
    return { cmdContent: frameOf(trace) }
  }
  store.traces.remove(trace)
  const extra = !isRefused && trace.finish()
  return extra === false ? { ...about, cmdResult: 0 } : { ...about, cmdResult: 1, extraParam: extra ?? {} }
}
