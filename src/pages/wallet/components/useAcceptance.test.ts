/*
 * Checks that a transfer form is restored after the session ends as long as nothing was paid, and
 * comes back empty once a payment was accepted. Three small screens stand in for the form, the
 * payment and the result; while they are set up they hand their form and their functions to
 * variables of the test. Each round opens the form, goes on to the payment, ends it in one way and
 * opens the form again.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, it } from 'vitest'
import { defineComponent, reactive } from 'vue'
import { useDraft } from '@/components/form/useDraft'
import { useForm } from '@/components/form/useForm'
import { useSubmit } from '@/components/form/useSubmit'
import { HOME, openPath, resetNavigation, screens, startNavigation } from '@/core/navigation/navigator'
import { registerScreens } from '@/core/navigation/routes'
import ScreenHost from '@/core/navigation/ScreenHost.vue'
import { session } from '@/core/session'
import { useAcceptance } from './useAcceptance'

afterEach(resetNavigation)

it('offers what was paid never again as unfinished', async () => {
  let form = { amount: 0 }
  let pay = async () => {}
  let learnItIsPaid = () => {}
  const render = () => null
  registerScreens({
    'pages/wallet/transferPre': defineComponent(() => {
      // Each mount assigns a new object, so the last expectation reads what the draft gave back,
      // not what the test wrote earlier.
      form = reactive({ amount: 0 })
      useDraft('transfer', form)
      useForm(form, [])
      return render
    }),
    'pages/wallet/transfer': defineComponent(() => {
      const accept = useAcceptance('转账成功', { title: '转账受理成功', accountId: 'w' })
      pay = useSubmit(() => accept('paid')).submit
      // Calls `accept` outside a submit, as when the payment is found to be paid by some other
      // way.
      learnItIsPaid = () => accept('paid')
      return render
    }),
    'pages/wallet/acceptOk': defineComponent(() => render),
  })
  startNavigation({ first: () => ({ route: HOME }), unknownRoute: () => {}, exit: () => {} })
  const show = async (path: string) => {
    openPath(path)
    const screen = mount(ScreenHost, { props: { entry: screens.at(-1)! } })
    await flushPromises()
    return screen
  }

  // With `undefined` nothing is paid and 500 must come back; after either of the other two the
  // amount must be 0.
  for (const end of [undefined, () => pay(), () => learnItIsPaid()]) {
    const page = await show('pages/wallet/transferPre')
    form.amount = 500
    await show('pages/wallet/transfer')
    await end?.()
    session.end()
    page.unmount()
    const again = await show('pages/wallet/transferPre')
    expect(form.amount).toBe(end ? 0 : 500)
    // Emptied before the unmount, so that 500 isn't carried into the next round.
    form.amount = 0
    again.unmount()
  }
})
