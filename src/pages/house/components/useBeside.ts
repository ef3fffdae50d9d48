import { shallowRef, watch, type Ref } from 'vue'
import type { HouseView } from '@/areas/houses/api/view'
import { okReply, type Envelope } from '@/core/request'

/** What is told beside a house's record, asked for anew whenever that has come. What was known stays where no answer does. */
export function useBeside<Data>(
  house: () => HouseView,
  ask: (house: HouseView) => Promise<Envelope<Data>> | undefined,
): Readonly<Ref<Data | undefined>> {
  const told = shallowRef<Data>()
  watch(
    house,
    async asked => {
      const reply = await okReply(ask(asked) ?? Promise.resolve({ code: 200 }))
      if (reply && asked === house()) told.value = reply.data
    },
    { immediate: true },
  )
  return told
}
