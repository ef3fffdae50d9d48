import ActionList from '@/components/media/ActionList.vue'
import { sharePage, viewerLink } from '@/components/media/share'
import { openPopup } from '@/components/overlay/dialogs'
import { timeTodate } from '@/core/date'
import { toast, withLoading } from '@/core/feedback'
import type { Mark } from '@/core/marks'
import { open, topScreen } from '@/core/navigation'
import { okReply, type Envelope } from '@/core/request'
import { hasMark } from '@/core/session'
import {
  checkTemplateCustomFields,
  getEcontractViewUrl,
  type CustomContents,
  type PreviewQuery,
  type SignQuery,
  type TemplateQuery,
} from '../api'
import type { TemplateType } from '../codes'
import { chooseTemplate, type TemplateChoice } from './templates'

/** A contract or an agreement that is made from a template. */
export interface ContractDocument {
  contractId: string
  /** The file; with `isHtml`, the text to fill in. */
  preview: (query: PreviewQuery) => Promise<Envelope<string | undefined>>
  deptId: string
  type: TemplateType
  /** On paper, templates that aren't certified serve too. */
  isPaper?: boolean
  /** Once it has been sent for signing, that very document is shown, and no template is asked for. */
  econtractId?: string
  /** Chosen with the contract, so that it isn't asked for. */
  templateId?: string
  /** What was filled in for this template when the contract was saved. */
  stored?: (templateId: string) => Promise<CustomContents | undefined>
  /** What it is called when it is shared, if not by its template. */
  name?: string
  /** Nobody is to fill in places: its templates have none, or whoever looks at it only reads. */
  isFixed?: boolean
  /** The right to see it. */
  mark?: Mark
  /** What is said where there is no file to show. */
  unavailable?: string
  choice?: TemplateChoice
}

export const templatesOf = ({ deptId, type, isPaper }: ContractDocument): TemplateQuery => ({
  deptId,
  type,
  isCertified: isPaper ? 0 : undefined,
})

/** How requests carry what was filled in. */
const customParams = (contents: CustomContents): Pick<SignQuery, 'customContentList' | 'customParamList'> => ({
  customContentList: contents.customContentList,
  customParamList: JSON.stringify(contents),
})

const UNAVAILABLE = '合同暂时无法预览!'

async function answerOf(
  request: Promise<Envelope<string | undefined>>,
  unavailable = UNAVAILABLE,
): Promise<string | undefined> {
  const answer = (await withLoading(okReply(request)))?.data
  if (!answer) toast(unavailable)
  return answer || undefined
}

/**
 * What was filled in for each template: of a contract, so that the preview and the invitation that follows don't each
 * begin empty; or of the form of one that isn't saved yet, which a step back mustn't empty.
 */
const filledIn = new Map<string, CustomContents>()
const placesOf = (contractOrForm: string, templateId: string) => `${contractOrForm}/${templateId}`

/**
 * Has the template's empty places filled in, where it has any, and brings the fields for the request. Undefined: don't go
 * on. `isAnew`: whatever the contract's present document has in them doesn't count.
 */
export async function fillCustomContents(
  { contractId, preview, isPaper, stored }: Pick<ContractDocument, 'contractId' | 'preview' | 'isPaper' | 'stored'>,
  templateId: string,
  { type = 'generate', isAnew = false }: { type?: 'previe' | 'generate'; isAnew?: boolean } = {},
): Promise<ReturnType<typeof customParams> | undefined> {
  const bizId = isAnew ? undefined : isPaper ? '' : contractId
  const check = await withLoading(okReply(checkTemplateCustomFields({ templateId, bizId })))
  if (!check?.data) return check && {}
  const html = await answerOf(preview({ contractId, templateId, isHtml: 1 }))
  if (!html) return undefined
  const places = placesOf(contractId, templateId)
  const before = filledIn.get(places) ?? (await stored?.(templateId))
  const contents = await open('pages/contract/tenant/perfectContract', { templateId, type }, { html, contents: before })
  if (!contents) return undefined
  filledIn.set(places, contents)
  return customParams(contents)
}

/**
 * The same for a contract that isn't saved yet, from its present draft: `again` always lets the user go through the
 * places, `once` only if they haven't gone through this draft's. `stored` brings what an earlier version of the
 * contract had in them.
 */
export function draftFillIn<Draft = void>(
  templateId: string,
  askText: (draft: Draft) => Promise<Envelope<string | undefined>>,
  stored?: () => Promise<CustomContents | undefined>,
) {
  const places = placesOf(topScreen.value!.id, templateId)
  /** What the user has seen in this draft; an earlier one may have been for somebody else. */
  let filled: CustomContents | undefined
  async function again(draft: Draft): Promise<ReturnType<typeof customParams> | undefined> {
    const check = await withLoading(okReply(checkTemplateCustomFields({ templateId })))
    if (!check?.data) return check && {}
    const html = await answerOf(askText(draft))
    const contents =
      html &&
      (await open(
        'pages/contract/tenant/perfectContract',
        { templateId },
        { html, contents: filledIn.get(places) ?? (await stored?.()) },
      ))
    if (!contents) return undefined
    filled = contents
    filledIn.set(places, contents)
    return customParams(contents)
  }
  return {
    again,
    once: async (draft: Draft) => (filled ? customParams(filled) : again(draft)),
    /** The contract is saved: a document that is made anew begins with what was filled in. */
    keepFor(contractId: string) {
      if (filled) filledIn.set(placesOf(contractId, templateId), filled)
    },
  }
}

/** For whoever only reads it. */
async function storedIn(
  { stored }: ContractDocument,
  templateId: string,
): Promise<Partial<ReturnType<typeof customParams>>> {
  const contents = await stored?.(templateId)
  return contents ? customParams(contents) : {}
}

async function fileOf(document: ContractDocument): Promise<{ link: string; name: string } | undefined> {
  const { contractId, econtractId, templateId, isFixed, mark, unavailable, name = '电子合同' } = document
  if (mark && !hasMark(mark)) return void toast('您无权操作预览/打印，请联系管理员!')
  if (econtractId) {
    const link = await answerOf(getEcontractViewUrl({ id: econtractId }), unavailable)
    return link ? { link, name } : undefined
  }
  const template = templateId ? { id: templateId, name } : await chooseTemplate(templatesOf(document), document.choice)
  const filled =
    template &&
    (isFixed
      ? await storedIn(document, template.id)
      : await fillCustomContents(document, template.id, { type: 'previe' }))
  if (!template || !filled) return undefined
  const link = await answerOf(
    document.preview({ contractId, templateId: template.id, customParamList: filled.customParamList }),
    unavailable,
  )
  return link ? { link, name: template.name } : undefined
}

/** Shows a document's file inside the app. */
export async function showDocument(link: string, title = '合同预览'): Promise<void> {
  await open('pages/contract/webView', { url: await viewerLink(link), title })
}

/** Lets the user look at a document's file or send it to a chat. */
export async function offerDocument(link: string | undefined, name: string): Promise<void> {
  if (!link) return toast('合同不存在')
  const way = await openPopup(ActionList, { actions: ['查看合同', '分享合同'] })
  if (way === '查看合同') return showDocument(link, name)
  const description = `${name}_${timeTodate('Ymd', Date.now())}.pdf`
  if (way) await sharePage({ url: await viewerLink(link), title: '点击查看合同', description })
}

export async function previewDocument(document: ContractDocument): Promise<void> {
  const file = await fileOf(document)
  if (file) await showDocument(file.link, file.name)
}

/** For whoever decides on a contract, and only reads it: an electronic one is theirs to see, whatever their rights. */
export const asForApproval = (document: ContractDocument): ContractDocument => ({
  ...document,
  isFixed: true,
  ...(!document.isPaper && { mark: undefined, unavailable: '电子合同暂时无法预览!' }),
})

export async function shareDocument(document: ContractDocument): Promise<void> {
  const file = await fileOf(document)
  if (file) await offerDocument(file.link, file.name)
}
