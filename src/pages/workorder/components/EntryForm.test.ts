/*
 * Tests the screen for a new work order in two respects: typed text returns after the session
 * ended, and an item picked while the settings were still loading ends up on the visible line.
 * `openOrder` signs an employee in and mounts the real screen through the navigation, so that
 * drafts and the list of forms work as they do in the app. Requests and the choice of goods are
 * faked, which lets the second test decide when each of them finishes.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import type { OrderKind } from '@/areas/workOrders/codes'
import { chooseGoods } from '@/areas/workOrders/flows/choices'
import { kinds } from '@/areas/workOrders/rules/kinds'
import { connectEndpoints } from '@/core/endpoint'
import { HOME, openPath, resetNavigation, screens, startNavigation } from '@/core/navigation/navigator'
import { registerScreens } from '@/core/navigation/routes'
import ScreenHost from '@/core/navigation/ScreenHost.vue'
import { session, type Employee } from '@/core/session'
import ordering from '../add.vue'

vi.mock('@/areas/workOrders/flows/choices', async original => ({
  ...(await original<object>()),
  chooseGoods: vi.fn(),
}))
vi.mock('@/core/navigation', async original => ({ ...(await original<object>()), open: vi.fn() }))
afterEach(resetNavigation)

function openOrder(kind: OrderKind) {
  registerScreens({ 'pages/workorder/add': ordering })
  startNavigation({ first: () => ({ route: HOME }), unknownRoute: () => {}, exit: () => {} })
  // Has to be set for each opening, because the first test ends the session after every look.
  session.setEmployee({ empId: 'e1', name: '周明', phone: '13800000001', deptId: 'd1', deptName: '一部' } as Employee)
  openPath(`pages/workorder/add?kind=${kind}`)
  const entry = screens.at(-1)!
  return { entry, screen: mount(ScreenHost, { props: { entry }, attachTo: document.body }) }
}

it.each<OrderKind>(['universal', 'distribution'])(
  'keeps what was typed into a new order (%s), and nothing of one that was only looked at',
  async kind => {
    const { types, sources } = kinds[kind]
    // One choice named 甲 for the types and one for the sources of this kind, with ids made from
    // their `pid`. Other requests succeed without data.
    const dictionary = [types, sources].map(one => ({ pid: one?.pid, eleList: [{ id: `${one?.pid}/1`, name: '甲' }] }))
    connectEndpoints(async ({ path }) => ({ code: 200, data: path?.includes('dict') ? dictionary : undefined }))

    async function look(typed = '') {
      const { entry, screen } = openOrder(kind)
      await flushPromises()
      const remark = screen.findAll('textarea').at(-1)!
      // Read before anything is typed, so it shows what the form brought back from the look
      // before. Each member of `entry.forms` is a function that tells whether its form was typed
      // into.
      const found = { isTyped: [...entry.forms].some(isTyped => isTyped()), remark: remark.element.value }
      await remark.setValue(typed)
      session.end()
      screen.unmount()
      return found
    }
    // The first look types nothing, so the second must find an untouched form. The second types a
    // remark, which the third must find, with the form counted as typed into.
    await look()
    expect(await look('请先电话联系')).toEqual({ isTyped: false, remark: '' })
    expect(await look()).toEqual({ isTyped: true, remark: '请先电话联系' })
  },
)

it('takes the item that was being chosen when the settings came', async () => {
  let tell = (_settings: object) => {}
  // The settings stay pending until the test calls `tell`, which by then is the `resolve` of this
  // promise.
  connectEndpoints(({ path }) =>
    path?.includes('field_config') ? new Promise(resolve => (tell = resolve)) : Promise.resolve({ code: 200 }),
  )
  let choose = () => {}
  vi.mocked(chooseGoods).mockImplementation(async line => {
    // Writes to the very line that was handed over at the click, however much later `choose` is
    // called.
    choose = () => void (line.goodsSubName = '双人床')
    return true
  })
  const { screen } = openOrder('distribution')
  await flushPromises()
  await screen.get('[data-field$=quantity] input').setValue('3')
  await screen.get('[data-field$=goodsSubId]').trigger('click')
  // The settings arrive between the click and the choice. If they made the form put new lines in
  // place of the old, the item would be written to a line that is no longer shown.
  tell({ code: 200, data: { fieldsObj: { gender: { default: 1 } } } })
  await flushPromises()
  choose()
  await flushPromises()
  expect(screen.text()).toContain('双人床')
})
