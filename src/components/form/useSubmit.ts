import { ref } from 'vue'
import { mention, noteAct, toast } from '@/core/feedback'
import { addBackHandler, GIVEN_UP, screens, useScreenContext } from '@/core/navigation'
import { changeCount, isRequestFailure } from '@/core/request'
import { runAsked } from './useForm'

/** Each with its screen: what is under way when the session ends never comes, and mustn't hold the saves after it. */
const pending = new Map<Promise<unknown>, string | undefined>()

/**
 * For a look-up that starts as the user leaves its field, perhaps for the save: that waits, and counts what was found. Only
 * saves of the same screen do, whichever is on top when the look-up starts.
 */
export function useSaveWaits(): (work: Promise<unknown>) => void {
  const screen = useScreenContext()?.entry.id
  return work => {
    pending.set(work, screen)
    const forget = () => pending.delete(work)
    work.then(forget, forget)
  }
}

/** Whether such a look-up is under way: a field that offers nothing yet may do so soon. */
export function useAwaiting(): () => boolean {
  const screen = useScreenContext()?.entry.id
  return () => [...pending.values()].includes(screen)
}

export const STILL_LOADING = '正在加载，请稍后再试'

/**
 * Runs a save once at a time: while one is under way, further taps do nothing. The
 * action answers true when the record is saved and the screen is leaving; then it
 * stays closed, so that a late tap can't save twice. Any other outcome frees it.
 *
 * The first step back during a save only asks to wait. With a second one the save is
 * given up, unless it has sent a change: the screen below hears of that when it is done.
 */
export function useSubmit<Args extends unknown[]>(action: (...args: Args) => Promise<boolean | void> | boolean | void) {
  const busy = ref(false)
  const entry = useScreenContext()?.entry

  /** Marks the screen as saving until the function that is answered is called. */
  function holdScreen(): () => void {
    if (!entry) return () => {}
    const letGo = addBackHandler(() => {
      letGo()
      toast('正在提交，请稍候')
      // It is out of date as soon as anything else is told.
      noteAct()
      return true
    }, entry.id)
    let end = () => {}
    const work = new Promise<void>(resolve => (end = resolve))
    // What is asked within a save has a button of this kind, too: the screen is saving until all have ended.
    const saving = (entry.saving = Promise.all([entry.saving, work]))
    void saving.then(() => {
      if (entry.saving === saving) entry.saving = entry.isSending = undefined
    })
    return () => {
      letGo()
      end()
    }
  }

  async function submit(...args: Args): Promise<void> {
    if (busy.value) return
    busy.value = true
    const release = holdScreen()
    const changes = changeCount()
    let leaving: boolean | void = false
    try {
      const awaited = [...pending].flatMap(([work, screen]) => (screen === entry?.id ? work : []))
      // Whoever is asked whether to give the form up needs none of that.
      if (awaited.length && !entry?.leaving) {
        await Promise.allSettled(awaited)
        // It has ended with the screen, however that was closed, and so does the save.
        if (entry && !screens.includes(entry)) return toast(GIVEN_UP)
      }
      leaving = await runAsked(() => action(...args))
      // Whoever has gone back meanwhile doesn't see what follows on the screen.
      if (leaving && entry?.below && changeCount() > changes) mention('提交成功')
    } catch (error) {
      // The user has been told of a request that failed; anything else is a fault in the code.
      if (!isRequestFailure(error)) throw error
    } finally {
      release()
      if (!leaving) busy.value = false
    }
  }

  return { busy, submit }
}
