import { expect, it, vi } from 'vitest'
import { tellCorrection } from './tellCorrection'

it.each<[string, ((button: HTMLElement) => unknown)[], number]>([
  ['that left the field', [], 0],
  ['of the next try', [button => button.click()], 1],
  [
    'that began after the field was left',
    [button => button.dispatchEvent(new Event('pointerdown', { bubbles: true }))],
    1,
  ],
])('a button takes the tap %s so often', (_which, before, times) => {
  document.body.innerHTML = '<button class="van-button">保存</button>'
  const button = document.querySelector('button')!
  const save = vi.fn()
  button.addEventListener('click', save)
  tellCorrection('租金不可低于80元')
  for (const act of before) act(button)
  button.click()
  expect(save).toHaveBeenCalledTimes(times)
})
