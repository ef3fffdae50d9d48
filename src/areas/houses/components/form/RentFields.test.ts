/*
 * Mounts the rent fields under both values of `offersPriceMode` and reads `isMonthly` from the
 * mocked `open`.
 */
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { open } from '@/core/navigation'
import { buildSettings } from '@/core/settings'
import { blankPrices } from '../../rules/prices'
import RentFields from './RentFields.vue'

vi.mock('@/core/navigation', async original => ({ ...(await original<object>()), open: vi.fn() }))

it.each([
  [true, false],
  [false, true],
])(
  'with a gateway that knows prices by the square metre, %j, all prices are monthly: %j',
  async (isKnown, isMonthly) => {
    // The setting lives in a shared object, so it is set before mounting in both cases.
    buildSettings.offersPriceMode = isKnown
    const fields = mount(RentFields, { props: { model: blankPrices(), fields: {}, offersMode: true } })
    await fields.findAll('.form-field').at(-1)!.trigger('click')
    // The last field opens another screen, and the third argument of that call carries the flag.
    expect(vi.mocked(open).mock.lastCall?.[2]).toMatchObject({ isMonthly })
  },
)
