/** Two digits a byte; a pair that isn't hexadecimal gives 0, and a last digit without a partner nothing. */
export const hexToBuffer = (hex: string): Uint8Array =>
  Uint8Array.from(hex.match(/../g) ?? [], pair => (/^[\da-f]{2}$/i.test(pair) ? parseInt(pair, 16) : 0))

export const toHexText = (bytes: Uint8Array | undefined): string =>
  Array.from(bytes ?? [], byte => byte.toString(16).padStart(2, '0')).join('')
