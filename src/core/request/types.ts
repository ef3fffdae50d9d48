/** Every reply of the back end. */
export interface Envelope<Data = unknown> {
  code?: string | number
  msg?: string
  data?: Data
}

export interface Page<Row> {
  records: Row[]
  total: number
  pages: number
}

export interface PageQuery {
  current: number
  size: number
}

export interface CallOptions {
  /** The caller tells the user itself: no toast, and failures come back as ordinary replies. */
  silent?: boolean
  /** The request changes something: a finished answer is never used twice, and what was read before is read anew. */
  change?: boolean
  /** The request asks for news: it always goes out by itself. */
  fresh?: boolean
}

export interface RequestOptions extends CallOptions {
  url: string
  method: 'get' | 'post'
  data?: unknown
}

export const isOk = (reply: Envelope | undefined): boolean => Number(reply?.code) === 200
