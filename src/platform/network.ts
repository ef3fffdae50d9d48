import { isPhone, phoneSystem } from './result'

/** As `fetch`, with a time limit of its own: the phones' bridge takes no notice of the signal that ends a POST. */
export function fetchWithin(limit: number, url: string, request: RequestInit = {}): Promise<Response> {
  const control = new AbortController()
  const tooLate = new Promise<never>((_, reject) =>
    setTimeout(() => {
      control.abort()
      reject(new Error('No answer came in time'))
    }, limit),
  )
  return Promise.race([fetch(url, { ...request, signal: control.signal }), tooLate])
}

const quoted = (name: string) => name.replace(/["\r\n]/g, encodeURIComponent)

/**
 * The form as it can be sent. On phones it is written here, for the native side hands on the bytes of a single file as they
 * are; of a form's own parts, Android would spoil every name that isn't Latin.
 */
export function sendableForm(form: FormData): FormData | File {
  if (!isPhone) return form
  const boundary = `form-${crypto.getRandomValues(new Uint32Array(4)).join('')}`
  const parts = [...form].flatMap(([name, value]) => [
    `--${boundary}\r\nContent-Disposition: form-data; name="${quoted(name)}"`,
    value instanceof File
      ? `; filename="${quoted(value.name)}"\r\nContent-Type: ${value.type || 'application/octet-stream'}`
      : '',
    '\r\n\r\n',
    value,
    '\r\n',
  ])
  return new File([...parts, `--${boundary}--\r\n`], 'form', { type: `multipart/form-data; boundary=${boundary}` })
}

/**
 * The way on which a reply arrives as it was written. An iPhone's bridge parses whatever is labelled as JSON and
 * loses what isn't, such as an enciphered text; only the way that it lays for GETs hands on the bytes.
 */
export const plainWay = (url: string): string =>
  phoneSystem === 'ios' ? `/_capacitor_http_interceptor_?u=${encodeURIComponent(url)}` : url
