import { change } from '@/core/endpoint'

export type Role = 'system' | 'user' | 'assistant'

export interface Question {
  bizMark: string
  /** The chat's session id: the answer comes over the socket "/ws/" + this. */
  accessToken: string
  messageList: { role: Role; content: string }[]
}

export interface QuestionReply {
  traceId: string
  /** 1: the context has become too long, and the next question starts without it. */
  isMaxTokensLimit: 0 | 1
}

/** What comes over the socket. */
export interface AnswerPiece {
  bizMark?: string
  data?: string
  isDone?: number
}

export const askAssistant = change<Question, QuestionReply>('/message/openai/stream_chat', { repeatable: true })
