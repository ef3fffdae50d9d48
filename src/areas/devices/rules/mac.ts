/** Only the hexadecimal digits, in upper case: the form in which addresses are compared. */
export const hexDigits = (text: string): string => text.replace(/[^\da-f]/gi, '').toUpperCase()

/** "a1b2c3" as "A1:B2:C3"; a text that has its colons keeps them. */
export const toMac = (text: string): string => (text.replaceAll(':', '').match(/..?/g) ?? []).join(':').toUpperCase()
