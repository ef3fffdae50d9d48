/*
 * Covers how the lowest rent relates to the rent, on the mounted block as well as in
 * `withSentPrices` and `pricesOf`. As long as nobody sets it, the lowest rent has no value of its
 * own and is derived from the rent.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { h, nextTick, reactive } from 'vue'
import MoneyField from '@/components/form/MoneyField.vue'
import { useForm } from '@/components/form/useForm'
import { houseFieldDefaults } from '../../rules/fields'
import { blankPrices, pricesOf, withSentPrices } from '../../rules/prices'
import PriceBlock from './PriceBlock.vue'

it('lets the lowest rent follow the rent until somebody sets one', async () => {
  const model = reactive(blankPrices())
  const block = mount(PriceBlock, { props: { model, fields: {} } })
  const lowest = () => block.findAllComponents(MoneyField).find(field => field.vm.$attrs.name === 'basePrice')!
  async function ask(...rents: number[]) {
    for (const rent of rents) {
      model.actualPrice = rent
      await nextTick()
    }
    // What the field shows and what would be sent must agree, hence the pair.
    return [lowest().props('modelValue'), withSentPrices(model).basePrice]
  }
  expect(await ask(300_000, 310_000)).toEqual([310_000, 310_000])
  lowest().vm.$emit('update:modelValue', 280_000)
  // Once 280,000 has been entered, raising the rent to 320,000 no longer moves it.
  expect(await ask(280_000, 320_000)).toEqual([280_000, 280_000])
})

it('lets it follow a price by the square metre also once the house is saved', () => {
  const priceMode = 2
  const { basePrice } = withSentPrices({ ...blankPrices(), priceMode, actualPrice: 5000, houseArea: 30 })
  const stored = { ...blankPrices(), priceRuleList: [], priceMode, pricePerSquareMeter: 5000, basePrice, houseArea: 30 }
  // 5000 for each of 30 square metres makes 150,000. A stored lowest rent that was merely derived
  // is read back as unset, whereas 140,000 was somebody's choice and stays.
  expect(pricesOf(stored, 5000).basePrice).toBeUndefined()
  expect(pricesOf({ ...stored, basePrice: 140_000 }, 5000).basePrice).toBe(140_000)
})

it('asks for no lowest rent by the square metre while the size of a new house is open', () => {
  const model = reactive({ ...blankPrices(), priceMode: 2, actualPrice: 5000 })
  const passes = (isSaved: boolean) => {
    let check = () => false
    mount({
      setup() {
        // `useForm` has to run in the setup of a component above the block, so a small wrapper
        // hands its `check` out.
        check = useForm(model, []).check
        return () => h(PriceBlock, { model, fields: houseFieldDefaults, isSaved })
      },
    })
    return check()
  }
  expect([false, true].map(passes)).toEqual([true, false])
})
