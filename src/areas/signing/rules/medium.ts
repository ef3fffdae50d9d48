import type { CodeOf } from '@/core/codes'
import type { Template } from '../api'

export const Medium = { paper: 1, electronic: 2 } as const
export type Medium = CodeOf<typeof Medium>

export interface MediumChoice {
  contractMedium: Medium
  templateId?: string
  certPlatform?: number
  /** 1: the other party of a contract on paper is told by SMS. */
  sendFlg?: number
}

/** The entry `contractMedium` of a form's settings: the first is about paper, the second about templates. */
export interface MediumSettings {
  default?: Medium
  contractMedium_01: { checked?: number; sendFlag?: number }
  contractMedium_02: { checked?: number; templateList?: Template[]; templateDefaultList?: number[] }
}

/** What stays as it is, as far as that is possible. */
export type KeptMedium = 'all' | 'medium'

/** The choice among these templates: that of the department, where it has set one, and nothing else is kept. */
export function settleMedium(
  present: MediumChoice,
  settings: MediumSettings,
  templates: readonly Template[],
  keeps?: KeptMedium,
): MediumChoice {
  const { contractMedium_01: paper, contractMedium_02: electronic } = settings
  const usual = electronic.templateList?.length
    ? templates[electronic.templateDefaultList?.lastIndexOf(1) ?? -1]
    : undefined
  const own = keeps && templates.find(({ id }) => id === present.templateId)
  const template = (keeps === 'all' ? own : undefined) ?? usual ?? own ?? templates[0]
  const wanted = keeps ? present.contractMedium : Number(settings.default ?? Medium.paper)
  const isPaper = Boolean(paper.checked) && (wanted === Medium.paper || !template || !electronic.checked)
  return {
    contractMedium: isPaper ? Medium.paper : Medium.electronic,
    templateId: template?.id,
    certPlatform: template?.certPlatform,
    sendFlg: !isPaper ? 0 : keeps ? present.sendFlg : Number(Boolean(paper.sendFlag)),
  }
}

/** What of a choice these settings and templates don't allow. */
export function unofferedIn(
  { contractMedium, templateId }: Partial<MediumChoice>,
  { contractMedium_01: paper, contractMedium_02: electronic }: MediumSettings,
  templates: readonly Template[],
): (keyof MediumChoice)[] {
  const isOffered = contractMedium === Medium.paper ? paper.checked : electronic.checked && templates.length
  return [
    ...(isOffered ? [] : (['contractMedium'] as const)),
    ...(templates.some(({ id }) => id === templateId) ? [] : (['templateId'] as const)),
  ]
}
