/*
 * Checks wrapText with a measure of 10 per character, so a line closes at four.
 */
import { expect, it } from 'vitest'
import { wrapText } from './poster'

it.each([
  ['一二三', ['一二三']],
  ['一二三四五六七八', ['一二三四', '五六七八']],
  ['一二三四五六七八九', ['一二三四', '五六七...']],
])('breaks %s into two lines at most', (text, lines) => {
  // Cut at 25, the last line still takes a character at 20 and ends with three.
  expect(wrapText(text, part => part.length * 10, { width: 40, lines: 2, cut: 25 })).toEqual(lines)
})
