import { cbc } from '@noble/ciphers/aes.js'
import { decompressSync } from 'fflate'

export interface BodyCipher {
  /** Names the gateway's key in the header "en-ch". */
  tag: string
  encrypt(text: string): string
  /** Reads a reply that is compressed and enciphered. */
  openReply(text: string): string
}

const toBase64 = (bytes: Uint8Array) => btoa(Array.from(bytes, byte => String.fromCharCode(byte)).join(''))
const fromBase64 = (text: string) => Uint8Array.from(atob(text), char => char.charCodeAt(0))

/** Where a reply is labelled as JSON, an Android phone's bridge hands its text over as a JSON text, in quotes. */
const withoutQuotes = (text: string) => (text.startsWith('"') ? (JSON.parse(text) as string) : text)

/** `setting` holds the tag, the key and the initialisation vector, joined by ":". */
export function createBodyCipher(setting: string): BodyCipher | undefined {
  const [tag, key, iv] = setting.split(':')
  if (!tag || !key || !iv) return undefined
  const encode = (text: string) => new TextEncoder().encode(text)
  const decode = (bytes: Uint8Array) => new TextDecoder().decode(bytes)
  const aes = () => cbc(encode(key), encode(iv))
  return {
    tag,
    encrypt: text => toBase64(aes().encrypt(encode(text))),
    openReply(text) {
      const packed = decode(aes().decrypt(fromBase64(withoutQuotes(text))))
      return decode(decompressSync(Uint8Array.from(packed, char => char.charCodeAt(0))))
    },
  }
}
