import { phoneSystem } from './result'

/** As `fetch`, with a time limit of its own: the phones' bridge takes no notice of the signal that ends a POST. */
export function fetchWithin(limit: number, url: string, request: RequestInit): Promise<Response> {
  const signal = AbortSignal.timeout(limit)
  const tooLate = new Promise<never>((_, reject) =>
    signal.addEventListener('abort', () => reject(signal.reason as Error)),
  )
  return Promise.race([fetch(url, { ...request, signal }), tooLate])
}

/**
 * The way on which a reply arrives as it was written. An iPhone's bridge parses whatever is labelled as JSON and
 * loses what isn't, such as an enciphered text; only the way that it lays for GETs hands on the bytes.
 */
export const plainWay = (url: string): string =>
  phoneSystem === 'ios' ? `/_capacitor_http_interceptor_?u=${encodeURIComponent(url)}` : url
