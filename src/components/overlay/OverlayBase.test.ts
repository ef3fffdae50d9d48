import { mount } from '@vue/test-utils'
import { Popup } from 'vant'
import { expect, it } from 'vitest'
import OverlayBase from './OverlayBase.vue'

it('closes by a tap on its mask, but not while something is typed into it', async () => {
  const popup = mount(OverlayBase, {
    props: { show: true, 'onUpdate:show': show => popup.setProps({ show }) },
    slots: { default: '<textarea />' },
    global: { components: { VanPopup: Popup } },
    attachTo: document.body,
  })
  const [field] = document.getElementsByTagName('textarea')
  async function tapBeside() {
    const mask = document.querySelector('.van-overlay')!
    for (const event of ['pointerdown', 'click']) {
      mask.dispatchEvent(new Event(event, { bubbles: true }))
      await popup.vm.$nextTick()
    }
    return popup.props('show')
  }
  field!.value = '租金有误'
  field!.focus()
  expect(await tapBeside()).toBe(true)
  expect(document.activeElement).toBe(document.body)
  expect(await tapBeside()).toBe(false)
  popup.unmount()
})
