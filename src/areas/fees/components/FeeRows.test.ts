/*
 * Checks that an edit lands in the newest lines of a form and not in those that the editor was
 * opened with. The mocked `open` replaces the form's lines while it is pending, then answers from
 * the old list, as an editor would.
 */
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { h, nextTick, reactive } from 'vue'
import { open } from '@/core/navigation'
import type { WithSubject } from '../api'
import type { FeeEditor, FeeLinesInput } from '../flows/editor'
import FeeRows from './FeeRows.vue'

vi.mock('@/core/navigation', async original => ({ ...(await original<object>()), open: vi.fn() }))

/**
 * The first letter serves as the subject's id, so `n5`, `n6` and `n7` are the same subject under
 * different names.
 */
const feesOf = (text: string) =>
  text.split(' ').map((feeSubjectName): WithSubject => ({ feeSubjectName, feeSubjectId: feeSubjectName[0] }))

// In turn: an addition, the line found unchanged at another place, found by its subject alone, and
// gone, so that the edit is appended.
it.each([
  ['添加', 'w10 n5 k8', 'w10 n5 k8 n7'],
  ['n5', 'k8 w10 n5', 'k8 w10 n7'],
  ['n5', 'w10 n6', 'w10 n7'],
  ['n5', 'w10', 'w10 n7'],
])('keeps what comes while the editor is open (%s): %s', async (name, newest, shown) => {
  const form = reactive({ lines: feesOf('w10 n5') })
  vi.mocked(open).mockImplementation(async (...given: unknown[]) => {
    const { lines, task } = given[2] as FeeLinesInput
    form.lines = feesOf(newest)
    await nextTick()
    return typeof task === 'number' ? lines.toSpliced(task, 1, ...feesOf('n7')) : [...lines, ...feesOf('n7')]
  })
  const rows = mount(() =>
    h(FeeRows<WithSubject>, {
      ...{ modelValue: form.lines, editor: {} as FeeEditor<WithSubject>, addText: '添加' },
      describe: () => ({ terms: '', amount: '' }),
      'onUpdate:modelValue': lines => (form.lines = lines),
    }),
  )
  const button = rows.findAll('button').find(one => one.text() === name)
  await button!.trigger('click')
  await expect.poll(() => form.lines.map(({ feeSubjectName }) => feeSubjectName).join(' ')).toBe(shown)
})
