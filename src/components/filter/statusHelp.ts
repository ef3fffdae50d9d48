import type { StateLook, StateTone } from '@/core/codes'
import type { DecisionRule } from '@/core/decision'
import { lazy } from '../common/lazy'
import { openPopup } from '../overlay/dialogs'

interface StatusExplanation {
  name: string
  tone: StateTone
  text: string
}

/** What the states of a list mean. */
export interface StatusHelp {
  groups: readonly { title?: string; list: readonly StatusExplanation[] }[]
  /** What `{days}` in the texts stands for; the usual 30 where none are set. */
  days?: DecisionRule<number>
}

/** In the colour that the state has everywhere, and by its name unless the explanation takes in several. */
export const explain = (look: StateLook, text: string, name = look.text): StatusExplanation => ({
  name,
  tone: look.tone,
  text,
})

const StatusHelpPopup = lazy(() => import('./StatusHelpPopup.vue'))

export const openStatusHelp = (help: StatusHelp) => void openPopup(StatusHelpPopup, { help })
