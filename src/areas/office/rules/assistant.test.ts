/*
 * Plays questions, replies and socket pieces into a Conversation in awkward orders, then compares
 * the visible texts and the final state. No socket is needed, since the class is driven by plain
 * calls.
 */
import { expect, it } from 'vitest'
import { aiAssistantList, Conversation } from './assistant'

const [assistant] = aiAssistantList
const piece = (data?: string, isDone = 0, bizMark = assistant.moduleMark) => ({ bizMark, data, isDone })
/**
 * Leaves out the greeting, which is the first entry.
 */
const texts = (chat: Conversation) => chat.dialogList.slice(1).map(entry => entry.content)

it('keeps the pieces that overtake the reply, and drops those of others and after a stop', () => {
  const chat = new Conversation(assistant)
  chat.ask('问一')
  chat.receive(piece('答'))
  chat.accept({ traceId: 't1', isMaxTokensLimit: 0 })
  chat.receive(piece('别人的', 0, 'other'))
  chat.receive(piece('一'))
  chat.stop()
  chat.receive(piece('迟到'))
  chat.ask('问二')
  // The stop still holds, so this piece is dropped, but its isDone lifts the stop. The next piece
  // is then kept until accept replays it.
  chat.receive(piece('更迟', 1))
  chat.receive(piece('答二', 1))
  chat.accept({ traceId: 't2', isMaxTokensLimit: 0 })
  expect([texts(chat), chat.state]).toEqual([['问一', '答一', '问二', '答二'], 'idle'])
})

it('goes on with an answer after the end of another', () => {
  const chat = new Conversation(assistant)
  chat.ask('问')
  // Replayed by accept, this end makes the chat idle, yet the next piece with text sets it
  // streaming again.
  chat.receive(piece(undefined, 1))
  chat.accept({ traceId: 't', isMaxTokensLimit: 0 })
  chat.receive(piece('答'))
  chat.receive(piece(undefined, 1, 'other'))
  chat.receive(piece('案'))
  expect([texts(chat), chat.state]).toEqual([['问', '答案'], 'streaming'])
})

it('starts without the context once it has become too long', () => {
  const chat = new Conversation(assistant)
  chat.ask('很长')
  chat.accept({ traceId: 't', isMaxTokensLimit: 1 })
  chat.receive(piece('答', 1))
  expect(chat.ask('再问')).toEqual([
    { role: 'system', content: assistant.instruct },
    { role: 'user', content: '再问' },
  ])
  // Question, answer and new question all stay visible. Only the context sent is cut.
  expect(texts(chat)).toHaveLength(3)
})
