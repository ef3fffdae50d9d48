import type { HouseOrRoom } from '../api/records'
import type { Mark } from '@/core/marks'
import { isOk, type Envelope, type Page, type PageQuery } from '@/core/request'
import type { StateLook } from '@/core/codes'

/** What a list shows of a record. */
export interface RecordText {
  roomName?: string
  gender?: number
  name: string
  phone?: string
  /** Who holds it sees the whole number; without it the number shows as it came. */
  phoneMark?: Mark
  auditStatus?: number
  tag?: StateLook
  /** What stands at the right of a line needs no label. */
  lines: readonly (readonly [label: string, text: string | undefined, right?: string])[]
}

/** One kind of records that hang on a house. */
export interface RecordKind<Row extends { id: string }> {
  fetch: (query: PageQuery & HouseOrRoom) => Promise<Envelope<Page<Row>>>
  describe: (row: Readonly<Row>) => RecordText
  open: (row: Readonly<Row>) => void
  emptyText: string
}

/** For requests that answer all records at once. `complete` asks for what a short list leaves out. */
export async function onePage<Row>(
  request: Promise<Envelope<Row[]>>,
  complete: (row: Row) => Row | Promise<Row> = row => row,
): Promise<Envelope<Page<Row>>> {
  const { data = [], ...reply } = await request
  if (!isOk(reply)) return reply
  return { ...reply, data: { records: await Promise.all(data.map(complete)), total: data.length, pages: 1 } }
}
