export interface Segment {
  key: string
  text: string
  highlight: boolean
}

/** The text cut at the keyword, whatever the case of its letters. */
export function highlightSegments(text: string, keyword: string): Segment[] {
  if (!text || !keyword) return [{ key: '0', text, highlight: false }]
  const pattern = new RegExp(`(${keyword.replace(/[.*+?^${}()|[\]\\]/g, '\\$&')})`, 'i')
  return text
    .split(pattern)
    .filter(Boolean)
    .map((piece, index) => ({
      key: `${index}-${piece}`,
      text: piece,
      highlight: piece.toLowerCase() === keyword.toLowerCase(),
    }))
}
