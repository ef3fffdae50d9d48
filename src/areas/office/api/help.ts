/*
 * Covers two separate services: feedback that a user sends to the platform, with its follow-up
 * records and replies, and a knowledge base of labelled articles. For feedback, a list leads to
 * one entry by id, and its records are asked for separately. For articles, the label tree supplies
 * the labels, a list is asked for by label, and the text comes with the single article.
 */
import type { FeedbackEvent, FeedbackStatus } from '../codes'
import type { FileRecord } from '@/core/api/files'
import { change, post, type ById, type Page, type PageQuery, type Stamp } from '@/core/endpoint'

// Feedback to the platform

export interface Feedback {
  id: string
  problemDesc: string
  createrTime: Stamp
  status: FeedbackStatus
  /** A reply is still unseen. */
  isNewMessage: boolean
  problemPicList: FileRecord[]
}

export interface FeedbackRecord {
  id: string
  eventType: FeedbackEvent
  createrName: string
  createTime: Stamp
  eventContent: string
  picVideoList: FileRecord[]
}

export interface NewFeedback {
  problemType: number
  terminalType: number
  problemDesc: string
  /**
   * A new feedback wraps each file id in an object with its source, whereas addFeedbackReply takes
   * the bare ids.
   */
  picVideoList: { id: string; source: 1 }[]
}

/**
 * Shared by the feedback lists, the view and the reply. addFeedback goes without it.
 */
const always = { sourceType: 2 }

export const listFeedbacks = post<PageQuery, Page<Feedback>>('/app2b/wo_problem_feedback/list', { always, fresh: true })
export const addFeedback = change<NewFeedback>('/app2b/wo_problem_feedback/add')
export const viewFeedback = post<ById, Feedback>('/app2b/wo_problem_feedback/view', { always, fresh: true })
export const listFeedbackRecords = post<{ woProblemFeedbackId: string }, { records: FeedbackRecord[] }>(
  '/app2b/wo_problem_feedback_follow_up/list',
  { always, fresh: true },
)
export const addFeedbackReply = change<{ woProblemFeedbackId: string; eventContent: string; picVideoList: string[] }>(
  '/app2b/wo_problem_feedback_follow_up/add',
  { always },
)
/** True while a reply to one of the user's feedbacks is unseen. */
export const problemNewReplyQuery = post<void, boolean>('/app2b/wo_problem_feedback/new_reply_query', {
  fresh: true,
  silent: true,
})

// The knowledge base

export interface KnowledgeLabel {
  id: string
  labelName: string
  /** Of articles. */
  knowledgeNum?: number
  /**
   * Labels nest to any depth, so a reader has to recurse, and a label may come without this list.
   */
  knowledgeLabelDTOs?: KnowledgeLabel[]
}

/**
 * Enough for a list. The text and the attachments are declared only on Article, so opening a row
 * needs viewArticle.
 */
export interface ArticleRow {
  id: string
  title: string
  createTime: Stamp
  /** The cover. */
  picId?: FileRecord
}

export interface Article extends ArticleRow {
  /** HTML. */
  description: string
  annexList?: FileRecord[]
}

export const getKnowledgeLabels = post<void, KnowledgeLabel[]>('/app2b/knowledge_label/tree', {
  always: { filtration: 1 },
})
export const listArticles = post<PageQuery & { labelId: string }, Page<ArticleRow>>('/app2b/knowledge_base/list')
export const viewArticle = post<ById, Article>('/app2b/knowledge_base/view')
