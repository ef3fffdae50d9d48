/*
 * Draws a bill as a poster on a canvas and sends it to a WeChat chat with that poster as cover.
 * The drawing comes first because both ways of sending need it. `shareBill` then tries the mini
 * program card, and turns to sharing the web page only where the card is reported as unavailable.
 */
import { drawPoster, type Poster } from '@/components/media/poster'
import { sharePage } from '@/components/media/share'
import { update } from '@/core/copy'
import { formatDay } from '@/core/date'
import { companySite } from '@/core/edition'
import { toast, withLoading } from '@/core/feedback'
import { formatMoney } from '@/core/money'
import { buildSettings } from '@/core/settings'
import { orDash } from '@/core/text'
import { wechat } from '@/platform/wechat'
import type { BillEntry } from '../api/bills'
import { BillStatus } from '../codes'

const BILL_PAGE = 'pages/mine/bill/detail'
const LONGEST_SUMMARY = 16

/** The web page that leads on to a page of a mini program for tenants. */
export const tenantPageLink = (appId: string, path: string) =>
  `${companySite()}/#/pages/transfer/jumpcmas?wxMaAppId=${appId}&path=${path}`

function cardOf({ billStatus, billName, beginTime, endTime, predictTime, totalMoney }: BillEntry): Poster {
  // A name of 16 characters stays whole; one of 17 is cut to 16 and gets the dots.
  const summary = billName.length > LONGEST_SUMMARY ? `${billName.slice(0, LONGEST_SUMMARY)}...` : billName
  const period = [beginTime, endTime].map(day => formatDay(day)).filter(Boolean)
  function paint(context: CanvasRenderingContext2D) {
    const write = (text: string, x: number, y: number, font: string, color = '#777777') => {
      update(context, { font: `${font} sans-serif`, fillStyle: color })
      // Left-aligned text is squeezed to end at x = 276, so a value at 112 has 164 to itself. For
      // right-aligned text x is already that edge, and no limit is passed.
      context.fillText(text, x, y, context.textAlign === 'right' ? undefined : 276 - x)
    }
    update(context, { textBaseline: 'top', textAlign: 'right' })
    write(billStatus === BillStatus.settled ? '已结清' : '待缴款', 276, 24, 'bold 15px', '#333333')
    // Alignment stays on the context, so it must be reset before the captions, or they would run
    // leftwards from x = 24.
    context.textAlign = 'left'
    write(summary, 24, 72, 'bold 16px')
    for (const [row, caption] of ['账单周期：', '应缴日期：', '应缴金额：'].entries())
      write(caption, 24, 106 + row * 34, 'bold 15px')
    write(orDash(period.join('~')), 112, 106, 'bold 16px')
    write(orDash(formatDay(predictTime)), 112, 140, 'bold 16px')
    write(formatMoney(totalMoney, { symbol: true, plain: !totalMoney }), 112, 174, '24px', '#ff9f43')
  }
  return { width: 300, height: 240, background: ['#ffffff', '#ffffff'], paint }
}

/** Sends the bill to a chat: as a card of the tenants' mini program, or else as the page that leads there. */
export async function shareBill(bill: BillEntry): Promise<void> {
  // A failed drawing becomes undefined here, so that it ends in a toast and not in a rejected
  // promise.
  const cover = await withLoading(drawPoster(cardOf(bill)), '生成中').catch(() => undefined)
  if (!cover) return toast('创建分享画布失败')
  const { tenantMiniPrograms, tenantMiniProgramOriginId: originId } = buildSettings
  const url = `${tenantPageLink(tenantMiniPrograms[0]?.appId ?? '', BILL_PAGE)}&query=billId=${bill.id}$share=1`
  const page = { url, title: bill.billName, description: bill.fullAddress, cover }
  const result = await wechat.shareMiniProgram({
    ...page,
    originId,
    environment: buildSettings.tenantMiniProgramEnvironment,
    path: `${BILL_PAGE}?billId=${bill.id}&billStatus=&share=1`,
  })
  if (!result.ok && result.reason === 'unavailable') await sharePage(page)
  else toast(result.ok ? '发送成功' : '发送失败')
}
