import { getCardData, type CardData, type CardQuery } from '@/areas/dashboard/api'
import { Basis, CUSTOM_RANGE } from '@/areas/dashboard/codes'
import { selectedEntry } from '@/areas/dashboard/rules/card'
import { dashboardDictionary, dashboardList } from '@/areas/dashboard/rules/dictionary'
import { placeOfSkip } from '@/areas/dashboard/rules/links'
import { formatDate, parseDate } from '@/core/date'
import type { Area } from '../../area'
import { answer, fail, type Context } from '../../context'
import { contractFigures } from './contracts'
import { deskFigures } from './desk'
import { houseCardFigures } from './houses'
import { measure } from './lists'
import { moneyFigures } from './money'
import type { Figures, Question } from './question'

/** What cards show besides the figures that are lists. */
const further: Figures = { ...houseCardFigures, ...moneyFigures, ...contractFigures, ...deskFigures }

function readQuestion(context: Context, { mark, deptId, type, beginTime = '', endTime = '' }: CardQuery): Question {
  const { me, store } = context
  const card = dashboardList(me.marks).find(({ code }) => code === mark)
  if (!card) return fail('暂无权限，请联系管理员')
  // Without a type the first button of all counts, whatever the person's rights.
  const button = selectedEntry(dashboardDictionary.find(({ code }) => code === mark)?.btnList, type)
  const isRange = parseDate(beginTime) && parseDate(endTime) && beginTime <= endTime
  if (button?.value === CUSTOM_RANGE && !isRange) fail('请选择正确的起止日期')
  const showing = { type: card.type, button, range: { beginTime, endTime }, today: formatDate(store.now()) }
  return {
    context,
    deptId: (!card.ignoresDept && deptId) || undefined,
    card,
    type,
    button,
    today: showing.today,
    placeOf: skip => placeOfSkip(skip, showing),
  }
}

function figuresOfLists(question: Question, basis: Basis | undefined): CardData {
  const { card } = question
  const data: CardData = {}
  for (const { valueCode, skip: usual, remainingSkip } of card.option ?? []) {
    const skip = (basis === Basis.remaining && remainingSkip) || usual
    if (!skip) continue
    const place = question.placeOf(skip)
    const figure = measure(question, place, skip.total)
    // Lists write expenses below zero; a cell that is named as one needs no sign.
    data[valueCode] = card.type !== 'PickerDefaultRate' && skip.total?.startsWith('expend') ? Math.abs(figure) : figure
    if (card.isShowPen) data[`${valueCode}Num`] = measure(question, place)
  }
  return data
}

export const dashboard: Area = {
  handlers: [
    [
      answer(getCardData, (query, context) => {
        const question = readQuestion(context, query)
        const listed = figuresOfLists(question, query.ext?.filterField)
        return { type: question.button?.value, ...listed, ...further[query.mark]?.(question, listed) }
      }),
    ],
  ],
}
