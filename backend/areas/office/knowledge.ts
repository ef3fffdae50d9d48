/*
 * Serves the help articles of an enterprise for reading, together with the tree of labels they are
 * sorted by. Labels point to their parent and articles to a label, so the tree and its counts are
 * put together on each request. `toRow` gives the short form for lists, which the view of one
 * article extends with its text and attachments.
 */
import { getKnowledgeLabels, listArticles, viewArticle, type KnowledgeLabel } from '@/areas/office/api/help'
import { answer, ownRecord, type Context } from '../../context'
import { filesByIds } from '../../core/files'
import { newestFirst, page } from '../../queries'
import type { Store } from '../../store'

/**
 * A label without `parentId` stands at the top of the tree.
 */
export interface KeptLabel {
  id: string
  tenantId: string
  labelName: string
  parentId?: string
}

export interface KeptArticle {
  id: string
  tenantId: string
  labelId: string
  title: string
  description: string
  createTime: number
  coverId?: string
  annexIds: string[]
}

/** The articles under a label or its children; all of them without one. */
const articlesUnder = ({ store, me }: Context, labelId: string | undefined) =>
  store.knowledge.articles
    .by('tenant', me.enterprise.tenantId)
    .filter(one => !labelId || [one.labelId, store.knowledge.labels.get(one.labelId)?.parentId].includes(labelId))

/**
 * Calls itself with each label's id and ends where no label has that parent. A parent's count
 * includes its children's articles: one under 带看 and two under 签约 make three for 租赁业务 above them.
 */
const labelsUnder = (context: Context, parentId?: string): KnowledgeLabel[] =>
  context.store.knowledge.labels
    .by('tenant', context.me.enterprise.tenantId)
    .filter(label => label.parentId === parentId)
    .map(({ id, labelName }) => ({
      id,
      labelName,
      knowledgeNum: articlesUnder(context, id).length,
      knowledgeLabelDTOs: labelsUnder(context, id),
    }))

/**
 * An article without a cover asks for no files, so taking the first of the empty result leaves
 * `picId` undefined.
 */
const toRow = (store: Store, { id, title, createTime, coverId }: KeptArticle) => ({
  id,
  title,
  createTime,
  picId: filesByIds(store, coverId ? [coverId] : [])[0],
})

export const knowledgeHandlers = [
  answer(getKnowledgeLabels, (_query, context) => labelsUnder(context)),
  answer(listArticles, ({ labelId, ...query }, context) =>
    page(
      newestFirst(articlesUnder(context, labelId)).map(one => toRow(context.store, one)),
      query,
    ),
  ),
  answer(viewArticle, ({ id }, context) => {
    const { store } = context
    const article = ownRecord(context, store.knowledge.articles.get(id), '该文章不存在')
    return {
      ...toRow(store, article),
      description: article.description,
      annexList: filesByIds(store, article.annexIds),
    }
  }),
]
