import { expect, it } from 'vitest'
import { ref } from 'vue'
import { update } from '@/core/copy'
import { useChoices, type Choices } from './useChoices'

interface Terms {
  rent?: number
  deposit?: number
  holder?: string
  account?: string
}

function termsOf(chosen: { months: number } & Partial<Terms>) {
  const listed = ref(2000)
  const choices: Choices<{ months: number }, Terms> = useChoices(
    chosen,
    {
      rent: () => listed.value,
      deposit: () => (choices.form.rent ?? 0) * choices.form.months,
      holder: () => '林小满',
      account: () => '6222',
    },
    { together: [['holder', 'account']], byLetters: ['deposit'] },
  )
  return { listed, ...choices }
}

it('follows what a value is worked out from until somebody has chosen it', () => {
  const chosen = { months: 2 }
  const { form, listed, isChosen, release } = termsOf(chosen)
  listed.value = 1800
  expect({ ...form }).toEqual({ months: 2, rent: 1800, deposit: 3600, holder: '林小满', account: '6222' })
  update(form, { deposit: 1000, months: 1 })
  listed.value = 1500
  expect([form.rent, form.deposit, isChosen('deposit'), isChosen('rent')]).toEqual([1500, 1000, true, false])
  release('deposit')
  expect(form.deposit).toBe(1500)
  expect(chosen).toEqual({ months: 1 })
})

it('takes an amount that was typed over and put back for the proposed one', () => {
  const { form, listed } = termsOf({ months: 1 })
  for (const deposit of [200, 2000]) form.deposit = deposit
  listed.value = 1800
  expect(form.deposit).toBe(1800)
})

it('keeps a field empty that was emptied, also in a draft', () => {
  const chosen = { months: 1 }
  termsOf(chosen).form.rent = undefined
  const { form } = termsOf(JSON.parse(JSON.stringify(chosen)) as typeof chosen)
  expect([form.rent, form.deposit]).toEqual([undefined, 0])
})

it('chooses together what belongs to one person', () => {
  const chosen = { months: 1 }
  termsOf(chosen).form.account = '6217'
  expect(chosen).toEqual({ months: 1, holder: '林小满', account: '6217' })
})

it('keeps a choice for what it was made for, also in a draft', () => {
  const depositOf = (chosen: { months: number } & Partial<Pick<Terms, 'deposit'>>) =>
    useChoices<{ months: number }, { deposit?: number }>(
      chosen,
      { deposit: () => 2000 * chosen.months },
      { per: { deposit: () => chosen.months } },
    )
  const chosen = { months: 1 }
  const { form } = depositOf(chosen)
  form.deposit = 1500
  form.months = 2
  expect({ ...form }).toEqual({ months: 2, deposit: 4000 })
  const draft = depositOf(JSON.parse(JSON.stringify(chosen)) as typeof chosen)
  draft.form.months = 1
  expect([draft.form.deposit, draft.isChosen('deposit')]).toEqual([1500, true])
})
