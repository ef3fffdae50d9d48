import type { PreviewQuery, SignInvitation, SignQuery } from '@/areas/signing/api'
import type { TemplateType } from '@/areas/signing/codes'
import { formatMoment } from '@/core/date'
import { DAY } from '../../clock'
import { fail, ownRecord, type Context } from '../../context'
import type { Store } from '../../store'
import { escapeHtml } from '../outside/html'
import { outsidePage, type OutsideView } from '../outside/pages'
import { contactOf } from '../people/customers'
import type { Customer } from '../people/model'
import { phoneFor, type PhoneOf } from '../people/phones'
import { fillClauses, findTemplate, readContents, requireFilled, templates, type Template } from './templates'

/** A document that was sent for signing. Most records name it as their `econtractId`. */
export interface Signing {
  id: string
  tenantId: string
  kind: string
  bizId: string
  templateId: string
  contents: string[]
  sentAt: number
  signedAt?: number
  refusal?: { time: number; reason: string }
}

/** What a record says in its document. */
export interface Paper {
  tenantId: string
  signer: Customer
  facts: NonNullable<OutsideView['facts']>
  /** Why it can't be signed any more. */
  closed?: string
}

interface KindOfDocument {
  templateType: TemplateType
  /** Whose number the signer's is, for those who may not see it whole. */
  phoneOf: PhoneOf
  /** Undefined where there is no such record. */
  paperOf: (store: Store, bizId: string) => Paper | undefined
  /** Makes the record follow. */
  onSigned?: (store: Store, bizId: string) => void
  onRefused?: (store: Store, bizId: string, reason: string) => void
}

export const LINK_LIFE = 7 * DAY
const kinds = new Map<string, KindOfDocument>()

type DocumentText = Pick<OutsideView, 'title' | 'facts' | 'paragraphs' | 'closed'>
const documentPage = outsidePage('document', (_store, text: DocumentText) => text)

/** The file of any document that is only read: a preview, a receipt. */
export const documentLink = (store: Store, text: DocumentText): string => documentPage.link(store, text)

/** A template over these facts: its file, or with `isHtml` its text with the places to fill in. */
export function previewOf(
  store: Store,
  template: Template,
  facts: Paper['facts'],
  query: Pick<PreviewQuery, 'isHtml' | 'customParamList'>,
): string {
  const { name, clauses } = template
  if (!query.isHtml)
    return documentLink(store, { title: name, facts, paragraphs: fillClauses(template, readContents(query)) })
  const lines = [...facts.map(fact => fact.join('：')), ...clauses]
  return `<h3>${escapeHtml(name)}</h3>${lines.map(line => `<p>${escapeHtml(line)}</p>`).join('')}`
}

export function textOf(
  store: Store,
  { kind, bizId, templateId, contents, signedAt }: Omit<Signing, 'id' | 'tenantId' | 'sentAt'>,
): DocumentText {
  const { facts, signer } = kinds.get(kind)!.paperOf(store, bizId) ?? fail('合同不存在', 404)
  const template = findTemplate(templateId)
  const signature = signedAt ? [['签署', `${contactOf(signer).name} ${formatMoment(signedAt)}`] as const] : []
  return { title: template.name, facts: [...facts, ...signature], paragraphs: fillClauses(template, contents) }
}

const signingPage = outsidePage('signing', (store, { signingId }: { signingId: string }) => {
  const signing = store.signings.get(signingId)!
  const { paperOf, onSigned, onRefused } = kinds.get(signing.kind)!
  return {
    ...textOf(store, signing),
    closed: paperOf(store, signing.bizId)?.closed,
    fields: [{ name: 'reason', label: '拒签原因（拒签时填写）' }],
    actions: {
      sign: {
        label: '确认签署',
        run() {
          signing.signedAt = store.now()
          onSigned?.(store, signing.bizId)
          return '签署成功'
        },
      },
      refuse: {
        label: '拒绝签署',
        declines: true,
        run({ reason = '' }) {
          signing.refusal = { time: store.now(), reason }
          onRefused?.(store, signing.bizId, reason)
          return '已拒绝签署'
        },
      },
    },
  }
})

/** It was sent, and its link has grown too old or was refused. */
export const hasLapsed = (store: Store, { id, signedAt }: Signing): boolean =>
  !signedAt && !signingPage.isOpen(store, { signingId: id })

/** Lets one kind of record be previewed, sent for signing and signed on the page behind its link. */
export function signable(kind: string, definition: KindOfDocument) {
  kinds.set(kind, definition)
  const { templateType, phoneOf, paperOf } = definition
  const usualTemplate = templates.find(({ type }) => type === templateType)!
  const signingOf = (store: Store, bizId: string) =>
    store.signings.by('record', bizId).find(signing => signing.kind === kind)

  /** The link of the document before stops working. */
  function withdraw(store: Store, bizId: string): void {
    const signing = signingOf(store, bizId)
    if (!signing) return
    signingPage.revoke(store, { signingId: signing.id })
    store.signings.remove(signing)
  }

  /** Makes the document and its link; also for seeds, and for a save that sends at once. */
  function send(store: Store, query: SignQuery): Signing {
    const before = signingOf(store, query.id)
    const template = findTemplate(query.templateId || before?.templateId || usualTemplate.id, templateType)
    const sent = readContents(query)
    const contents = !sent.length && before?.templateId === template.id ? before.contents : sent
    requireFilled(template, contents)
    withdraw(store, query.id)
    const { tenantId } = paperOf(store, query.id)!
    const signing = {
      id: store.newId(),
      tenantId,
      kind,
      bizId: query.id,
      templateId: template.id,
      contents,
      sentAt: store.now(),
    }
    signingPage.link(store, { signingId: signing.id }, LINK_LIFE)
    return store.signings.add(signing)
  }

  /** Answers a request for the link; the caller has checked the right. */
  function invite(context: Context, query: SignQuery): SignInvitation {
    const { store, me } = context
    const { signer, closed } = ownRecord(context, paperOf(store, query.id), '合同不存在')
    let signing = signingOf(store, query.id)
    if (closed || signing?.signedAt) fail(closed ?? '对方已签字，无需再次邀请')
    const isAnother = !!query.templateId && (query.templateId !== signing?.templateId || !query.isSendSignUrlSms)
    if (!signing || query.isResign || isAnother || hasLapsed(store, signing)) signing = send(store, query)
    const signUrl = signingPage.link(store, { signingId: signing.id })
    const { name, phone } = contactOf(signer)
    if (query.isSendSignUrlSms)
      store.send({ to: phone, text: `请签署《${findTemplate(signing.templateId).name}》：${signUrl}` })
    return {
      signUrl,
      signerName: name,
      signerPhone: phoneFor(me, phoneOf, phone),
      signerOrgName: signer.name === name ? undefined : signer.name,
    }
  }

  function preview(context: Context, query: PreviewQuery): string {
    const { facts } = ownRecord(context, paperOf(context.store, query.contractId), '合同不存在')
    return previewOf(context.store, findTemplate(query.templateId, templateType), facts, query)
  }

  return { signingOf, send, withdraw, invite, preview }
}
