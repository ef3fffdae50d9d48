import type { Page } from '@/core/endpoint'
import type { Envelope } from '@/core/request'

/** Gives each row the moment at which its link to sign lapses: a countdown runs from when its row came, however often that is drawn. */
export async function withSignDeadlines<Row extends { signTimeoutSeconds?: number }>(
  request: Promise<Envelope<Page<Row>>>,
) {
  const { data, ...reply } = await request
  const withDeadline = (row: Row) => ({
    ...row,
    signDeadline: row.signTimeoutSeconds && Date.now() + row.signTimeoutSeconds * 1000,
  })
  return { ...reply, data: data && { ...data, records: data.records.map(withDeadline) } }
}
