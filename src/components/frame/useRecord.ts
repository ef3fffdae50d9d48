import { onScopeDispose, ref, shallowRef } from 'vue'
import type { Mark } from '@/core/marks'
import { useScreenContext } from '@/core/navigation'
import { changeCount, isOk, type Envelope } from '@/core/request'
import { hasMark } from '@/core/session'
import { NO_DATA } from '../common/failure'

/** One record of the back end, as a detail screen shows it. */
export interface RecordState<Data> {
  readonly data: Data | undefined
  /** Why there is no record; empty while it is on its way. */
  readonly failure: string
  /** It isn't there, or no longer. */
  readonly isGone: boolean
  /** Something was changed since it came, and the new state is still on its way. */
  readonly isOld: boolean
  /** Asks again and keeps what is shown until the answer has come. */
  reload(): Promise<void>
  /** Asks again for a form, which fills itself within `keep`. */
  renew(keep: (fill: () => void) => void): Promise<void>
  /** Asks for another one: what is shown doesn't belong to it, and goes at once. */
  restart(): Promise<void>
}

const GONE = 404

/** Brings the record of a form only to those who may send it: a link may lead somebody there whom no menu does. */
export const forHolders =
  <Data>(marks: Mark | readonly Mark[], task: string, fetch: () => Promise<Envelope<Data>>) =>
  async (): Promise<Envelope<Data>> =>
    hasMark(marks) ? fetch() : { msg: `您无权限${task}` }

/** `onLoad` gets every record that comes, before it is shown: to fill a form. */
export function useRecord<Data>(
  fetch: () => Promise<Envelope<Data>>,
  onLoad?: (data: Data) => void,
): RecordState<Data> {
  const data = shallowRef<Data>()
  const failure = ref('')
  const isGone = ref(false)
  const isOld = ref(false)
  let newest = 0
  let known = 0
  let isLeft = false
  onScopeDispose(() => (isLeft = true), true)

  async function load(keep = (fill: () => void) => fill()) {
    // Work that ends after its screen was left needs no record, and may end in another company.
    if (isLeft) return
    const mine = ++newest
    const changes = changeCount()
    isOld.value = !!data.value && changes !== known
    failure.value = ''
    const reply: Envelope<Data> = await fetch().catch((error: { msg?: string }) => ({ msg: error.msg }))
    if (mine !== newest) return
    isGone.value = Number(reply.code) === GONE || (isOk(reply) && !reply.data)
    if (isGone.value) data.value = undefined
    if (!isOk(reply)) return void (failure.value = reply.msg || '网络错误')
    if (!reply.data) return void (failure.value = NO_DATA)
    const record = reply.data
    keep(() => onLoad?.(record))
    data.value = record
    known = changes
    isOld.value = false
  }

  const reload = () => load()
  function restart() {
    data.value = undefined
    return reload()
  }

  // Where a list's failure is to be seen, that of the figures or choices around it seldom is.
  const retries = useScreenContext()?.retry
  const askAgain = () => void (!data.value && failure.value && load())
  retries?.add(askAgain)
  onScopeDispose(() => retries?.delete(askAgain), true)

  void load()
  return {
    get data() {
      return data.value
    },
    get failure() {
      return failure.value
    },
    get isGone() {
      return isGone.value
    },
    get isOld() {
      return isOld.value
    },
    reload,
    renew: load,
    restart,
  }
}
