import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { h, nextTick, reactive } from 'vue'
import DateField from '@/components/form/DateField.vue'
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
    return [lowest().props('modelValue'), withSentPrices(model).basePrice]
  }
  expect(await ask(300_000, 310_000)).toEqual([310_000, 310_000])
  lowest().vm.$emit('update:modelValue', 280_000)
  expect(await ask(280_000, 320_000)).toEqual([280_000, 280_000])
})

it('lets it follow a price by the square metre also once the house is saved', () => {
  const priceMode = 2
  const { basePrice } = withSentPrices({ ...blankPrices(), priceMode, actualPrice: 5000, houseArea: 30 })
  const stored = { ...blankPrices(), priceRuleList: [], priceMode, pricePerSquareMeter: 5000, basePrice, houseArea: 30 }
  expect(pricesOf(stored, 5000).basePrice).toBeUndefined()
  expect(pricesOf({ ...stored, basePrice: 140_000 }, 5000).basePrice).toBe(140_000)
})

it('asks for no lowest rent by the square metre while the size of a new house is open', () => {
  const model = reactive({ ...blankPrices(), priceMode: 2, actualPrice: 5000 })
  const passes = (isSaved: boolean) => {
    let check = () => false
    mount({
      setup() {
        check = useForm(model, []).check
        return () => h(PriceBlock, { model, fields: houseFieldDefaults, isSaved })
      },
    })
    return check()
  }
  expect([false, true].map(passes)).toEqual([true, false])
})

it('brings a scheme back as it was when its period is chosen again', async () => {
  const model = reactive({ ...blankPrices(), actualPrice: 200_000 })
  const block = mount(PriceBlock, { props: { model, fields: {} } })
  const tap = (name: string) =>
    block
      .findAll('button')
      .find(one => one.text() === name)!
      .trigger('click')
  await tap('季付')
  await tap('年付')
  model.rentSchemeList[0]!.percent = 95
  await tap('季付')
  await tap('季付')
  expect(model.rentSchemeList).toMatchObject([
    { periodMonth: 3, percent: 95, isDefault: 1 },
    { periodMonth: 12, isDefault: 0 },
  ])
})

it('brings later periods back with the end that they followed', async () => {
  const dated = (beginTime: string, endTime: string, price: number) => ({ timeType: 0, beginTime, endTime, price })
  const others = { timeType: 1, beginTime: '', endTime: '', price: 1500 }
  const periods = [dated('2024-01-01', '2024-03-31', 2000), dated('2024-04-01', '2024-06-30', 1800), others]
  const model = reactive({ ...blankPrices(), basePriceType: 1, priceRuleList: periods })
  const block = mount(PriceBlock, { props: { model, fields: {} } })
  async function end(day: string) {
    block.findAllComponents(DateField)[1]!.vm.$emit('update:modelValue', day)
    await nextTick()
  }
  await end('2024-03-30')
  expect(model.priceRuleList).toMatchObject([{}, { beginTime: '2024-03-31', endTime: '' }, others])
  await end('2024-03-31')
  expect(model.priceRuleList).toEqual(periods)

  // What was said of later periods since then isn't taken back.
  await end('2024-04-30')
  model.priceRuleList = model.priceRuleList.toSpliced(1, 1)
  await nextTick()
  await end('2024-03-31')
  expect(model.priceRuleList).toEqual([periods[0], others])
})
