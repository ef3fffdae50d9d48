export const COMMENT_LENGTH = 500
/** For so long its author may take a comment back. */
export const COMMENT_WITHDRAWAL_TIME = 120_000

interface Named {
  name: string
}

export const mentionOf = ({ name }: Named): string => `@${name}`

/** Those of the people whose mention still stands in the text. Whose name was mended meanwhile is mentioned again. */
export function stillMentioned<Person extends Named>(text: string, people: readonly Person[]): Person[] {
  const marked = markMentions(text, people).flatMap(part => (part.isMarked ? part.text : []))
  return people.filter(person => marked.includes(mentionOf(person)))
}

/** Writes the people behind the "@" that ends the text, or that is added for them. */
export function withMentions(text: string, people: readonly Named[]): string {
  if (!people.length) return text
  return text.replace(/@$/, '') + people.map(person => `${mentionOf(person)} `).join('')
}

export interface TextPart {
  text: string
  isMarked: boolean
}

const literally = (text: string) => text.replace(/[.*+?^${}()|[\]\\]/g, '\\$&')

const toParts = (pieces: string[]): TextPart[] =>
  pieces.map((text, index) => ({ text, isMarked: index % 2 === 1 })).filter(({ text }) => text)

/** Cuts a text at its mentions, so that they can be drawn apart while all of it stays plain text. */
export function markMentions(text: string, people: readonly Named[]): TextPart[] {
  // The longest name first: "@林晓" must not cut "@林晓东".
  const mentions = people.map(mentionOf).sort((one, other) => other.length - one.length)
  return toParts(mentions.length ? text.split(new RegExp(`(${mentions.map(literally).join('|')})`)) : [text])
}
