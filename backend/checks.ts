// What handlers check before they act: company, right, state and amounts. Every check refuses with a text for the user.
// That a form is complete is the form's own business.
import type { Mark } from '@/core/marks'
import { formatYuan, LARGEST_AMOUNT, type Fen } from '@/core/money'
import { mayManage } from './areas/accounts/departments'
import { fail, type Answer, type Context } from './context'

export const NO_RIGHT = '暂无权限，请联系管理员'

/** One mark, or several of which any will do. */
type Marks = Mark | readonly Mark[]

export const holds = ({ me }: Context, marks: Marks): boolean => [marks].flat().some(mark => me.marks.has(mark))

export function requireRight(context: Context, marks: Marks, message = NO_RIGHT): void {
  if (!holds(context, marks)) fail(message)
}

/** As `requireRight`, for a record that belongs to an employee: others need to be in charge of the whole company. */
export function requireRightOver(
  context: Context,
  marks: Marks,
  ownerId: string | undefined,
  message = NO_RIGHT,
): void {
  if (![marks].flat().some(mark => mayManage(context.me, mark, ownerId))) fail(message)
}

/** The same answers, given only to those who hold the right. */
export const withRight = (marks: Marks, answers: Answer[]): Answer[] =>
  answers.map(answer => ({
    ...answer,
    handler(query, context) {
      requireRight(context, marks)
      return answer.handler(query, context)
    },
  }))

/**
 * The amount, once it is a whole number of fen within the bounds: unless told otherwise more than nothing, and no
 * more than an input takes. `name` is what the user calls it: "押金".
 */
export function requireAmount(value: unknown, name: string, { min = 1, max = LARGEST_AMOUNT } = {}): Fen {
  if (value === undefined || value === null || value === '') fail(`请输入${name}`)
  if (typeof value !== 'number' || !Number.isInteger(value)) fail(`${name}不是有效的金额`)
  if (value < min) fail(min === 1 ? `${name}必须大于0` : `${name}不能小于${formatYuan(min)}`)
  if (value > max) fail(`${name}不能大于${formatYuan(max)}`)
  return value
}
