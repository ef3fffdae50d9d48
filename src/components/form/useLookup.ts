import { shallowRef, watch, type Ref } from 'vue'

/** Looks something up while the user types. The answer is undefined until it has come, and always belongs to the present text. */
export function useLookup<Answer>(
  text: () => string,
  ask: (text: string) => Promise<Answer> | undefined,
): Readonly<Ref<Answer | undefined>> {
  const answer = shallowRef<Answer>()
  watch(
    text,
    async (value, _, onCleanup) => {
      let isCurrent = true
      onCleanup(() => (isCurrent = false))
      answer.value = undefined
      const found = await ask(value)?.catch(() => undefined)
      if (isCurrent) answer.value = found
    },
    { immediate: true },
  )
  return answer
}
