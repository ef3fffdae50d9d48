import type { IconName } from '@/core/icons'
import type { AnswerPiece, QuestionReply, Role } from '../api/assistant'

export interface Assistant {
  /** What the service knows it by. */
  moduleMark: string
  name: string
  tips: string
  icon: IconName
  /** The greeting that the user sees. */
  call: string
  /** What the service is told in its place. */
  instruct: string
}

export const aiAssistantList: readonly [Assistant, ...Assistant[]] = [
  {
    moduleMark: 'ai_assistant_unlimited',
    name: '万能助手',
    tips: '有什么问题都可以问我',
    icon: 'bot',
    call: '您好，我是万能助手，有什么可以帮您？',
    instruct: '你是租赁公司员工的助手，请用简洁的中文回答。',
  },
  {
    moduleMark: 'ai_assistant_listing',
    name: '房源文案',
    tips: '写房源标题和推广描述',
    icon: 'house',
    call: '告诉我小区、户型、租金和亮点，我来写一段推广文案。',
    instruct: '你为出租房源撰写真实、不夸大的标题和推广描述。',
  },
  {
    moduleMark: 'ai_assistant_notice',
    name: '通知助手',
    tips: '起草催租提醒、停水停电通知',
    icon: 'megaphone',
    call: '说说要通知谁、什么事、什么时间，我来起草。',
    instruct: '你为租赁公司起草发给租客和业主的通知，语气礼貌，信息完整。',
  },
]

export interface DialogEntry {
  role: Role
  content: string
  /** No longer sent as context. */
  isMaxTokensLimit?: boolean
}

/** One chat with an assistant. The reply to a question and the pieces of its answer come in either order. */
export class Conversation {
  dialogList: DialogEntry[] = []
  /** waiting: for the reply to the question · streaming: for the rest of the answer. */
  state: 'idle' | 'waiting' | 'streaming' = 'idle'
  traceId = ''
  private early: AnswerPiece[] = []
  /** An end may come too soon, since others' answers end as well: what follows is taken until the user stops it. */
  private isListening = false
  /** The service may go on with a stopped answer for a while. */
  private isStopping = false
  private isAtLimit = false

  constructor(private readonly assistant: Assistant) {
    this.newTopic()
  }

  newTopic(): void {
    this.isListening = false
    this.dialogList = [{ role: 'system', content: this.assistant.call }]
  }

  /** Adds the question, and gives the context to send. */
  ask(question: string): { role: Role; content: string }[] {
    this.dialogList.push({ role: 'user', content: question })
    this.state = 'waiting'
    this.early = []
    return this.dialogList
      .filter(entry => !entry.isMaxTokensLimit)
      .map(({ role, content }) => ({ role, content: role === 'system' ? this.assistant.instruct : content }))
  }

  accept({ traceId, isMaxTokensLimit }: QuestionReply): void {
    if (this.state !== 'waiting') return
    this.state = 'streaming'
    this.isListening = true
    this.isStopping = false
    this.traceId = traceId
    this.isAtLimit = isMaxTokensLimit === 1
    for (const piece of this.early) this.receive(piece)
  }

  receive(piece: AnswerPiece): void {
    if (this.isStopping) {
      this.isStopping = piece.isDone !== 1
      return
    }
    if (this.state === 'waiting') return void this.early.push(piece)
    if (!this.isListening) return
    if (piece.bizMark === this.assistant.moduleMark && piece.data) {
      this.state = 'streaming'
      const last = this.dialogList.at(-1)!
      if (last.role === 'assistant') last.content += piece.data
      else this.dialogList.push({ role: 'assistant', content: piece.data })
      if (this.isAtLimit) for (const entry of this.dialogList.slice(1)) entry.isMaxTokensLimit = true
    }
    if (piece.isDone === 1) this.end()
  }

  end(): void {
    this.state = 'idle'
  }

  /** What has come of the answer stays. */
  stop(): void {
    this.isListening = false
    this.isStopping = true
    this.end()
  }
}
