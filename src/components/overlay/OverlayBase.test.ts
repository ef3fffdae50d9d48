import { mount } from '@vue/test-utils'
import { Popup } from 'vant'
import { expect, it } from 'vitest'
import { nextTick } from 'vue'
import OverlayBase from './OverlayBase.vue'

function mountPopup() {
  const popup = mount(OverlayBase, {
    props: { show: true, 'onUpdate:show': show => popup.setProps({ show }) },
    slots: { default: '<textarea />' },
    global: { components: { VanPopup: Popup } },
    attachTo: document.body,
  })
  return popup
}

/** Whether it is open after that. */
async function tapBeside(popup: ReturnType<typeof mountPopup>) {
  const mask = document.querySelector('.van-overlay')!
  for (const event of ['pointerdown', 'click']) {
    mask.dispatchEvent(new Event(event, { bubbles: true }))
    await nextTick()
  }
  return popup.props('show')
}

it('closes by a tap on its mask, but not while something is typed into it', async () => {
  const popup = mountPopup()
  const [field] = document.getElementsByTagName('textarea')
  field!.value = '租金有误'
  field!.focus()
  expect(await tapBeside(popup)).toBe(true)
  expect(document.activeElement).toBe(document.body)
  expect(await tapBeside(popup)).toBe(false)
  popup.unmount()
})

it('closes at once though the field that opened it has the focus', async () => {
  const opener = document.body.appendChild(document.createElement('input'))
  opener.value = '月付'
  const popup = mountPopup()
  opener.focus()
  expect(await tapBeside(popup)).toBe(false)
  popup.unmount()
  opener.remove()
})
