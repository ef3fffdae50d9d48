import type { Column } from '@/components/configured/columns'
import { update } from '@/core/copy'
import { open } from '@/core/navigation'
import { hasNumber, paydayText, type Payday } from '../rules/payday'
import type { PaydayInput } from '../screens'

/** The row of a form that shows the rent day and opens its screen. */
export const paydayColumn = <Model extends Payday>(
  choices: Omit<PaydayInput, 'payday'>,
  onChange?: () => void,
): Column<Model> => ({
  prop: 'payPattern',
  name: choices.words === 'owner' ? '付款日' : '收租日',
  type: 'link',
  required: true,
  message: '请设置付款日!',
  placeholder: '请设置',
  getVal: payday => (hasNumber(payday) ? payday.payPattern : undefined),
  text: payday => (hasNumber(payday) ? paydayText(payday, choices.words) : ''),
  async click(model) {
    const { payPattern, payPatternValue } = model
    const picked = await open(
      'pages/contract/tenant/payPatternValue',
      {},
      { ...choices, payday: { payPattern, payPatternValue } },
    )
    // Looking at it and saving it as it was is no choice.
    if (!picked || (picked.payPattern === payPattern && picked.payPatternValue === Number(payPatternValue))) return
    update<Payday>(model, picked)
    onChange?.()
  },
})
