import { createCipheriv, createDecipheriv } from 'node:crypto'
import { deflateSync } from 'node:zlib'

/** The gateway's side of enciphered requests and replies; `setting` holds tag, key and initialisation vector, joined by ":". */
export function createGatewayCipher(setting: string) {
  const [, key = '', iv = ''] = setting.split(':')
  const algorithm = `aes-${key.length * 8}-cbc`
  return {
    openRequest(text: string): string {
      const decipher = createDecipheriv(algorithm, key, iv)
      return decipher.update(text, 'base64', 'utf8') + decipher.final('utf8')
    },
    /** Compressed; each byte then travels as one character. */
    sealReply(json: string): string {
      const cipher = createCipheriv(algorithm, key, iv)
      return cipher.update(deflateSync(json).toString('latin1'), 'utf8', 'base64') + cipher.final('base64')
    },
  }
}
