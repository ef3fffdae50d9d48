/*
 * Carries a conversation between an employee who reports a problem and the platform that answers.
 * Raising a feedback sends the platform a link to an outside page, where it can reply or close;
 * the employee reads and replies through the handlers. Both sides add to the same list of records
 * in the feedback. `isNewMessage` tells the employee of news from the platform until they open the
 * records, and a closed feedback takes no more replies from them.
 */
import {
  addFeedback,
  addFeedbackReply,
  listFeedbackRecords,
  listFeedbacks,
  problemNewReplyQuery,
  viewFeedback,
  type Feedback,
  type FeedbackRecord,
  type NewFeedback,
} from '@/areas/office/api/help'
import { FeedbackEvent, FeedbackStatus } from '@/areas/office/codes'
import { requireRight } from '../../checks'
import { answer, fail, type Context } from '../../context'
import { filesByIds } from '../../core/files'
import { page } from '../../queries'
import type { Store } from '../../store'
import { outsidePage } from '../outside/pages'

/**
 * Pictures are kept as ids, both on the feedback and on each record, and become file details only
 * in the answers to the client.
 */
export interface KeptFeedback extends Omit<Feedback, 'problemPicList'>, Omit<NewFeedback, 'picVideoList'> {
  empId: string
  picIds: string[]
  records: (Omit<FeedbackRecord, 'picVideoList'> & { picIds: string[] })[]
}

/**
 * Used both as the name on the platform's records and as the receiver of the message about a new
 * feedback.
 */
const PLATFORM = '系统管理员'

export function raiseFeedback(store: Store, empId: string, form: NewFeedback): KeptFeedback {
  const { problemType, terminalType, problemDesc = '', picVideoList = [] } = form
  const start = { createrTime: store.now(), status: FeedbackStatus.sent, isNewMessage: false, records: [] }
  const picIds = picVideoList.map(({ id }) => id)
  return store.feedbacks.add({ id: store.newId(), empId, problemType, terminalType, problemDesc, picIds, ...start })
}

/**
 * The kind of event follows from the content: leaving it undefined records a closing, whose
 * content is then stored as an empty string.
 */
function addRecord(
  store: Store,
  feedback: KeptFeedback,
  createrName: string,
  eventContent?: string,
  picIds: string[] = [],
) {
  const eventType = eventContent === undefined ? FeedbackEvent.closed : FeedbackEvent.reply
  feedback.records.push({
    id: store.newId(),
    eventType,
    createrName,
    createTime: store.now(),
    eventContent: eventContent ?? '',
    picIds,
  })
}

/** The platform replies; without a text it closes the feedback. */
export function answerFeedback(store: Store, feedback: KeptFeedback, text?: string): string {
  addRecord(store, feedback, PLATFORM, text)
  // Changes the stored object in place, so the employee's next query for new replies already
  // returns true. Closing counts as news as well.
  Object.assign(feedback, { isNewMessage: true, status: text ? FeedbackStatus.answered : FeedbackStatus.closed })
  return text ? '已回复' : '已关闭'
}

/**
 * The link needs only the feedback's id: the conversation, the actions and the closed notice are
 * read from the stored record when this function runs. Reply passes its text on, while close
 * passes none, which is how `answerFeedback` tells them apart.
 */
const platformPage = outsidePage<{ id: string }>('feedback', (store, { id }) => {
  const feedback = store.feedbacks.get(id)!
  return {
    title: '问题反馈',
    paragraphs: [
      feedback.problemDesc,
      ...feedback.records.map(one => `${one.createrName}：${one.eventContent || '已关闭'}`),
    ],
    fields: [{ name: 'text', label: '回复', required: true }],
    actions: {
      reply: { label: '回复', run: ({ text }) => answerFeedback(store, feedback, text) },
      close: { label: '关闭工单', declines: true, run: () => answerFeedback(store, feedback) },
    },
    closed: feedback.status === FeedbackStatus.closed ? '工单已关闭' : undefined,
    isReusable: true,
  }
})

const toFeedback = (
  store: Store,
  { id, problemDesc, createrTime, status, isNewMessage, picIds }: KeptFeedback,
): Feedback => ({
  id,
  problemDesc,
  createrTime,
  status,
  isNewMessage,
  problemPicList: filesByIds(store, picIds),
})

const ownFeedbacks = ({ store, me }: Context) => store.feedbacks.by('employee', me.employee.empId)
/**
 * Searches only the person's own feedbacks, so the id of a colleague's gives the same 404 as an
 * unknown one.
 */
const ownFeedback = (context: Context, id: string) =>
  ownFeedbacks(context).find(one => one.id === id) ?? fail('该反馈不存在', 404)

/**
 * In the list, `reverse` works on the new array that `map` returns, so the order inside the table
 * stays untouched. The latest feedback comes first because records are added at the end.
 */
export const feedbackHandlers = [
  answer(listFeedbacks, (query, context) =>
    page(
      ownFeedbacks(context)
        .map(one => toFeedback(context.store, one))
        .reverse(),
      query,
    ),
  ),
  answer(problemNewReplyQuery, (_query, context) => ownFeedbacks(context).some(one => one.isNewMessage)),
  answer(viewFeedback, ({ id }, context) => toFeedback(context.store, ownFeedback(context, id))),
  answer(listFeedbackRecords, ({ woProblemFeedbackId }, context) => {
    const feedback = ownFeedback(context, woProblemFeedbackId)
    // Reading the records is what marks the news as seen; viewing the feedback itself leaves the
    // flag alone.
    feedback.isNewMessage = false
    return {
      records: feedback.records.map(({ picIds, ...one }) => ({
        ...one,
        picVideoList: filesByIds(context.store, picIds),
      })),
    }
  }),
  answer(addFeedback, (form, context) => {
    requireRight(context, 'mk_sys_problem_tjfk')
    const { store, me } = context
    const { id } = raiseFeedback(store, me.employee.empId, form)
    // The feedback has to be stored first, as the link is made from its new id.
    store.send({ to: PLATFORM, text: `${me.employee.name}提交了问题反馈：${platformPage.link(store, { id })}` })
  }),
  answer(addFeedbackReply, ({ woProblemFeedbackId, eventContent, picVideoList }, context) => {
    requireRight(context, 'mk_sys_problem_hf')
    const feedback = ownFeedback(context, woProblemFeedbackId)
    if (feedback.status === FeedbackStatus.closed) fail('当前工单已关闭，如有新的问题可以提交新的工单')
    // An employee's reply leaves the status and `isNewMessage` as they are, since the flag
    // announces what the platform wrote.
    addRecord(context.store, feedback, context.me.employee.name, eventContent, picVideoList)
  }),
]
