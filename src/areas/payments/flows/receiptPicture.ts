// A receipt as the picture that is passed on to the customer.
import { ReceiptStatus } from '@/areas/bills/codes'
import { sumOf } from '@/areas/bills/rules/amounts'
import { loadPicture, wrapText } from '@/components/media/poster'
import { update } from '@/core/copy'
import { formatDay, formatPeriod } from '@/core/date'
import { getOssUrls } from '@/core/fileLinks'
import { formatMoney } from '@/core/money'
import { session } from '@/core/session'
import type { ReceiptItem, ReceiptRecord } from '../api/receipts'
import { issuedAmount, receiptTotal, toChineseCapitalAmount } from '../rules/receipts'

const WIDTH = 1240
const MARGIN = 60
/**
 * 1240 - 2 × 60 = 1120. The spans of each table row have to add up to this, or its right edge is
 * ragged: 170 + 460 + 140 + 350 in the first row, 170 + 760 + 190 in that of the total.
 */
const INNER = WIDTH - 2 * MARGIN
const TABLE_TOP = 230
/**
 * Room below the table. The stamp reaches from 12 px above the table's end to 158 px below it, so
 * it fits into these 190.
 */
const FOOT = 190
const STAMP = 170
const theme = {
  bodyFontSize: 24,
  bodyLineHeight: 34,
  cellPaddingX: 12,
  cellPaddingY: 14,
  borderColor: '#555',
  color: '#222',
}

/**
 * What is left out falls back to left, normal weight and the table's font size.
 */
interface Look {
  align?: CanvasTextAlign
  bold?: boolean
  size?: number
}

/** `span` is its width in px. */
type Cell = Look & { text: string; span: number }

/**
 * The spans add up to `INNER`. One list serves the headings and the lines, so a column can't be
 * wider in one than in the other.
 */
const columns: (Omit<Cell, 'text'> & { title: string; textOf(line: ReceiptItem): string | undefined })[] = [
  { title: '费用项目', span: 170, textOf: line => line.feeSubjectName },
  { title: '费用周期', span: 330, textOf: line => formatPeriod(line.beginTime, line.endTime) },
  { title: '计量信息', span: 120, textOf: line => line.measurementInfo },
  { title: '收款方式', span: 130, textOf: line => line.paymentMethodName },
  { title: '收款日期', span: 180, textOf: line => formatDay(line.practicalTime) },
  { title: '金额(元)', span: 190, align: 'right', textOf: line => formatMoney(issuedAmount(line)) },
]

function rowsOf(receipt: ReceiptRecord): Cell[][] {
  const { customerName, customerPhone, fullAddress, comment, receiptDetailList: lines } = receipt
  const label = (text: string, span = 170): Cell => ({ text, span, bold: true })
  // The total is needed as a number for its sign, its words and its figures, so a missing one is
  // written as 0.
  const total = receiptTotal(receipt) ?? 0
  return [
    [label('客户名称'), { text: customerName, span: 460 }, label('客户电话', 140), { text: customerPhone, span: 350 }],
    [label('地址'), { text: fullAddress, span: 950 }],
    columns.map(({ title, span, align }) => ({ ...label(title, span), align })),
    ...lines.map(line => columns.map(({ span, align, textOf }) => ({ text: textOf(line) || '-', span, align }))),
    [
      label('合计(大写)'),
      // Money that was paid back.
      label((total < 0 ? '负' : '') + toChineseCapitalAmount(Math.abs(total)), 760),
      { ...label(formatMoney(total, { symbol: true }), 190), align: 'right' },
    ],
    [label('备注'), { text: comment || '-', span: 950 }],
  ]
}

function setFont(context: CanvasRenderingContext2D, { bold, size = theme.bodyFontSize }: Look): void {
  context.font = `${bold ? 'bold' : 'normal'} ${size}px sans-serif`
}

/** Breaks the texts into lines; a row is as high as its longest cell. */
function layOut(context: CanvasRenderingContext2D, rows: Cell[][]) {
  return rows.map(row => {
    const cells = row.map(cell => {
      // Has to come before measuring, as the width of a text depends on the font set at that
      // moment. Bold headings are wider than plain text.
      setFont(context, cell)
      // A span of 170 leaves 146 px between the paddings.
      const room = cell.span - 2 * theme.cellPaddingX
      const measure = (text: string) => context.measureText(text).width
      // A text that fits stays whole. Otherwise it is wrapped at one font size less than the room,
      // so at 122 px for a room of 146.
      const wrap = (text: string) =>
        measure(text) <= room ? text : wrapText(text, measure, { width: room - theme.bodyFontSize })
      // Line breaks in the text itself are kept. An empty text still makes one line, so no row is
      // lower than 34 + 2 × 14 = 62 px.
      return { ...cell, lines: cell.text.split('\n').flatMap(wrap) }
    })
    return {
      cells,
      height: Math.max(...cells.map(({ lines }) => lines.length)) * theme.bodyLineHeight + 2 * theme.cellPaddingY,
    }
  })
}

/**
 * `x` and `width` describe the box of the text, while `y` is the middle of its line and not its
 * top.
 */
function drawCellText(
  context: CanvasRenderingContext2D,
  text: string,
  [x, y, width]: [number, number, number],
  look: Look = {},
) {
  const { align = 'left' } = look
  setFont(context, look)
  update(context, { fillStyle: theme.color, textAlign: align, textBaseline: 'middle' })
  // The anchor follows the alignment: left edge, middle or right edge of the box. The last
  // argument makes the canvas squeeze a text that is wider than its box.
  context.fillText(text, x + (align === 'right' ? width : align === 'center' ? width / 2 : 0), y, width)
}

function drawTable(context: CanvasRenderingContext2D, rows: ReturnType<typeof layOut>): void {
  const { bodyLineHeight: lineHeight, cellPaddingX: padding } = theme
  context.strokeStyle = theme.borderColor
  let y = TABLE_TOP
  for (const { cells, height } of rows) {
    let x = MARGIN
    for (const { lines, span, ...look } of cells) {
      // Centres the block of lines in the row. Two lines in a row of 96 px start at (96 - 34) / 2
      // = 31 and 65, equally far from the middle at 48.
      const first = y + (height - (lines.length - 1) * lineHeight) / 2
      lines.forEach((line, index) =>
        drawCellText(context, line, [x + padding, first + index * lineHeight, span - 2 * padding], look),
      )
      // Half a pixel of offset puts a line of 1 px onto whole pixels; without it the stroke would
      // be spread over two and look blurred.
      context.strokeRect(x + 0.5, y + 0.5, span, height)
      x += span
    }
    y += height
  }
}

/** A receipt holds without its logo and its stamp. */
const loadIfThere = async (link: string | undefined) =>
  link ? loadPicture(await getOssUrls(link)).catch(() => undefined) : undefined

/** The picture's link. A receipt without lines isn't drawn: it would certify an amount of nothing. */
export async function drawReceipt(receipt: ReceiptRecord): Promise<string> {
  if (!receipt.receiptDetailList.length) throw new Error('The receipt has no lines')
  const isVoid = receipt.status === ReceiptStatus.void
  const [logo, stamp] = await Promise.all(
    [receipt.companyLogo, isVoid ? receipt.invalidSignet : receipt.issueSignet].map(loadIfThere),
  )
  const canvas = document.createElement('canvas')
  const context = canvas.getContext('2d')!
  // Laid out before the canvas gets its size, since the height follows from the wrapped rows.
  const rows = layOut(context, rowsOf(receipt))
  const bottom = TABLE_TOP + sumOf(rows, ({ height }) => height)
  // Setting the size clears a canvas and resets its context, so this has to precede all drawing.
  // The fonts used for measuring are lost, and `drawCellText` sets them again.
  update(canvas, { width: WIDTH, height: bottom + FOOT })
  // A new canvas is transparent, so the white ground has to be painted first.
  context.fillStyle = '#fff'
  context.fillRect(0, 0, WIDTH, canvas.height)

  const write = (text: string, y: number, look?: Look) => drawCellText(context, text, [MARGIN, y, INNER], look)
  // Scaled to a height of 80 with its proportions kept: 200 × 100 becomes 160 × 80.
  if (logo) context.drawImage(logo, MARGIN, 50, (logo.width / logo.height) * 80, 80)
  write(session.employee.value?.apartmentName ?? '', 70, { align: 'center', size: 28 })
  write(isVoid ? '收款收据（已作废）' : '收款收据', 128, { align: 'center', size: 48, bold: true })
  if (receipt.applyTime) write(`日期：${formatDay(receipt.applyTime)}`, 200)
  write(`No. ${receipt.id}`, 200, { align: 'right' })
  drawTable(context, rows)
  write('开具人：', bottom + 70)
  // Ends at 60 + 1120 - 170 = 1010, just where the stamp begins.
  drawCellText(context, '收款单位(盖章)：', [MARGIN, bottom + 70, INNER - STAMP], { align: 'right' })
  // Drawn last because it overlaps the table's lower edge by 12 px and has to lie on top.
  if (stamp) context.drawImage(stamp, WIDTH - MARGIN - STAMP, bottom - 12, STAMP, STAMP)
  return canvas.toDataURL('image/png')
}
