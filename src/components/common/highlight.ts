export interface Segment {
  text: string
  highlight: boolean
}

/** The text cut around the first place where the keyword stands, whatever the case of its letters. */
export function highlightSegments(text: string, keyword: string): Segment[] {
  const begin = keyword ? text.toLowerCase().indexOf(keyword.toLowerCase()) : -1
  if (begin < 0) return [{ text, highlight: false }]
  const end = begin + keyword.length
  return [
    { text: text.slice(0, begin), highlight: false },
    { text: text.slice(begin, end), highlight: true },
    { text: text.slice(end), highlight: false },
  ].filter(part => part.text)
}
