/** A typed keyword and the field that it is looked for in, as list queries take them. */
export interface KeywordSearch {
  fuzzyKeyword: string
  fuzzyQueryType: number | string
}

/** A field to search in; `id` 0 is the search in all of them. */
export interface KeywordType {
  id: number | string
  name: string
}

export const emptySearch = (): KeywordSearch => ({ fuzzyKeyword: '', fuzzyQueryType: 0 })
