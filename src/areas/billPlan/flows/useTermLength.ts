import { computed, shallowRef } from 'vue'
import { lengthOf, type Length } from '../rules/dates'

/** How long the term in a form is. `count` takes what the back end's calendar says of it as it stands. */
export function useTermLength(form: { beginTime: string; endTime: string }) {
  const counted = shallowRef<{ begin: string; end: string; length: Length }>()
  return {
    length: computed(() => {
      const { beginTime: begin, endTime: end } = form
      return counted.value?.begin === begin && counted.value.end === end ? counted.value.length : lengthOf(begin, end)
    }),
    count({ year = 0, mon: month = 0, day = 0 }: { year?: number; mon?: number; day?: number }) {
      counted.value = { begin: form.beginTime, end: form.endTime, length: { year, month, day } }
    },
  }
}
