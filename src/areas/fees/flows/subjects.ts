import { lazy } from '@/components/common/lazy'
import { openPopup } from '@/components/overlay/dialogs'
import type { SubjectChoice } from './subjectSource'

const SelectConstPopup = lazy(() => import('../components/SelectConstPopup.vue'))

/** One fee subject; undefined when the user just closed the sheet. */
export const pickFeeSubject = async (chosen?: string, choice: SubjectChoice = {}) =>
  (await openPopup(SelectConstPopup, { choice, chosen: chosen ? [chosen] : [] }))?.[0]

/** Several, in the order in which they were tapped. */
export const pickFeeSubjects = (chosen: readonly string[] = [], choice: SubjectChoice = {}) =>
  openPopup(SelectConstPopup, { choice, chosen, multiple: true })
