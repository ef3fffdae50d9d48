/** Not every reader's Chinese font has figures and Latin letters, so those are set in another. */
const show = (text: string, size: number) =>
  text.replace(/([ -~]+)|[^ -~]+/g, (run, isLatin) => {
    const bytes = isLatin ? Buffer.from(run) : Buffer.from(run, 'utf16le').swap16()
    return `/${isLatin ? 'L' : 'F'} ${size} Tf <${bytes.toString('hex')}> Tj `
  })

/** One page of Chinese text, in fonts that every reader brings along. */
export function pdfOf(title: string, lines: readonly string[]): Buffer {
  const text = `BT 60 350 Td 28 TL ${show(title, 20)} T* ${lines.map(line => `T* ${show(line, 12)}`).join('')}ET`
  const objects = [
    '/Type/Catalog/Pages 2 0 R>>',
    '/Type/Pages/Kids[3 0 R]/Count 1>>',
    '/Type/Page/Parent 2 0 R/MediaBox[0 0 595 420]/Contents 4 0 R/Resources<</Font<</F 5 0 R/L 8 0 R>>>>>>',
    `/Length ${text.length}>>\nstream\n${text}\nendstream`,
    '/Type/Font/Subtype/Type0/BaseFont/STSong-Light/Encoding/UniGB-UCS2-H/DescendantFonts[6 0 R]>>',
    '/Type/Font/Subtype/CIDFontType0/BaseFont/STSong-Light/FontDescriptor 7 0 R' +
      '/CIDSystemInfo<</Registry(Adobe)/Ordering(GB1)/Supplement 2>>>>',
    '/Type/FontDescriptor/FontName/STSong-Light/Flags 6/FontBBox[0 -200 1000 900]/ItalicAngle 0/Ascent 880/Descent -120/CapHeight 880/StemV 90>>',
    '/Type/Font/Subtype/Type1/BaseFont/Helvetica>>',
  ]
  let body = '%PDF-1.4\n'
  let table = `xref\n0 ${objects.length + 1}\n0000000000 65535 f \n`
  objects.forEach((object, index) => {
    table += `${String(body.length).padStart(10, '0')} 00000 n \n`
    body += `${index + 1} 0 obj\n<<${object}\nendobj\n`
  })
  return Buffer.from(
    `${body}${table}trailer\n<</Size ${objects.length + 1}/Root 1 0 R>>\nstartxref\n${body.length}\n%%EOF\n`,
  )
}
