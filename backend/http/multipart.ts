export interface UploadedFile {
  name: string
  bytes: Buffer
}

/** The fields of a form sent as "multipart/form-data"; a file arrives with its name. */
export function parseMultipart(body: Buffer, contentType: string): Record<string, string | UploadedFile> {
  const boundary = /boundary="?([^";]+)/.exec(contentType)?.[1]
  const fields: Record<string, string | UploadedFile> = {}
  if (!boundary) return fields
  const delimiter = Buffer.from(`\r\n--${boundary}`)
  // The first delimiter has no line break of its own before it.
  const text = Buffer.concat([Buffer.from('\r\n'), body])
  let start = text.indexOf(delimiter)
  while (start !== -1) {
    start += delimiter.length
    const end = text.indexOf(delimiter, start)
    const headEnd = text.indexOf('\r\n\r\n', start)
    if (end === -1 || headEnd === -1 || headEnd > end) break
    const head = text.subarray(start, headEnd).toString()
    const bytes = text.subarray(headEnd + 4, end)
    const name = /[; ]name="([^"]*)"/.exec(head)?.[1]
    const fileName = /filename="([^"]*)"/.exec(head)?.[1]
    if (name) fields[name] = fileName === undefined ? bytes.toString() : { name: fileName, bytes: Buffer.from(bytes) }
    start = end
  }
  return fields
}
