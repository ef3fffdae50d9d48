export interface Segment {
  text: string
  highlight: boolean
}

/** The text cut around the first place where the keyword stands, or around `all`, whatever the case of its letters. */
export function highlightSegments(text: string, keyword: string, all = false): Segment[] {
  const begin = keyword ? text.toLowerCase().indexOf(keyword.toLowerCase()) : -1
  if (begin < 0) return [{ text, highlight: false }]
  const end = begin + keyword.length
  const rest = text.slice(end)
  return [
    { text: text.slice(0, begin), highlight: false },
    { text: text.slice(begin, end), highlight: true },
    ...(all ? highlightSegments(rest, keyword, all) : [{ text: rest, highlight: false }]),
  ].filter(part => part.text)
}
