import { defineComponent, h, onMounted, onUpdated, shallowRef, type Component } from 'vue'
import { loadCode } from '@/core/loadCode'

interface PopupAttributes {
  show?: boolean
  'onUpdate:show'?: (show: boolean) => void
  onClosed?: () => void
}

/**
 * A component whose code is loaded when it is first shown: `lazy(() => import('./PricePopup.vue'))`.
 * When the code doesn't come, the user is told and can try again; a pop-up that they give up on counts as closed.
 */
export function lazy<Loaded extends Component>(load: () => Promise<{ default: Loaded }>): Loaded {
  const loaded = shallowRef<Component>()
  const standIn: Component = defineComponent({
    inheritAttrs: false,
    setup(_props, { attrs, slots }) {
      const popup = attrs as PopupAttributes
      let isAsked = false

      async function loadWhenShown() {
        if (popup.show === false) isAsked = false
        if (loaded.value || isAsked || popup.show === false) return
        isAsked = true
        loaded.value = (await loadCode(load))?.default ?? loaded.value
        if (loaded.value) return
        popup['onUpdate:show']?.(false)
        popup.onClosed?.()
      }
      onMounted(loadWhenShown)
      onUpdated(loadWhenShown)

      return () => loaded.value && h(loaded.value, attrs, slots)
    },
  })
  return standIn as Loaded
}
