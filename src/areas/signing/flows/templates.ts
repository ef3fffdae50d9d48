import { notice } from '@/components/overlay/dialogs'
import { chooseRecord, type RecordChoiceOptions } from '@/components/pickers/chooseRecord'
import { toast, withLoading } from '@/core/feedback'
import { okReply } from '@/core/request'
import { listEContractTemplates, type Template, type TemplateQuery } from '../api'

export const NO_TEMPLATE = '没有已认证过的合同模板，请先前往"PC端-合约管理-合同配置"页进行认证'
/** Whatever is on paper needs no certified one. */
const NO_PAPER_TEMPLATE = '请先前往"PC端-合约管理-合同配置"页添加合同模板'

/** Undefined, and the user is told, when they couldn't be loaded. */
async function loadTemplates(query: TemplateQuery): Promise<Template[] | undefined> {
  const reply = await okReply(listEContractTemplates(query))
  if (!reply) toast('获取电子合同模板失败')
  return reply && (reply.data ?? [])
}

export interface TemplateChoice extends Pick<RecordChoiceOptions<Template>, 'staysOpen' | 'submit'> {
  title?: string
  /** For a choice that sends something: it takes a second tap, also where there is only one template. */
  confirmText?: string
  emptyText?: string
}

/** The department's one template, or the one that the user picks of several. */
export async function chooseTemplate(
  query: TemplateQuery,
  {
    title = '选择合同模板',
    emptyText = query.isCertified === 0 ? NO_PAPER_TEMPLATE : NO_TEMPLATE,
    ...options
  }: TemplateChoice = {},
): Promise<Template | undefined> {
  const templates = await withLoading(loadTemplates(query))
  if (templates?.length === 0) await notice({ title: '暂无可用模板', tips: emptyText })
  if (!templates?.length) return undefined
  if (templates.length === 1 && !options.confirmText) return templates[0]
  const choices = templates.map(value => ({ value, title: value.name }))
  return (await chooseRecord({ ...options, title, choices })) ?? undefined
}
