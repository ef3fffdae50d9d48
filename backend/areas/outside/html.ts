import { formatMoney } from '@/core/money'
import { FileReply } from '../../context'
import { shownOn, type OutsideView, type Visit } from './pages'

export const escapeHtml = (text: string) => text.replace(/[&<>"']/g, character => `&#${character.charCodeAt(0)};`)

const style = `
body { max-width: 480px; margin: 0 auto; padding: 16px; background: #f4f6f9; color: #1d2129; font: 15px/1.6 system-ui, sans-serif }
main { padding: 20px 16px; border-radius: 8px; background: #fff }
h1 { margin: 0 0 12px; font-size: 19px; text-align: center }
strong { display: block; margin-bottom: 12px; font-size: 32px; text-align: center }
dl { display: grid; grid-template-columns: auto 1fr; gap: 6px 16px; margin: 0 }
dt, label, footer { color: #86909c }
dd { margin: 0; text-align: right }
label { display: block; margin-top: 12px }
input, button { box-sizing: border-box; width: 100%; height: 44px; padding: 0 12px; border: 1px solid #dcdfe6; border-radius: 6px; font: inherit }
button { margin-top: 12px; border-color: #165dff; background: #165dff; color: #fff }
button.declines { border-color: #dcdfe6; background: #fff; color: #fb4246 }
output { display: block; margin-top: 16px; padding: 12px; border-radius: 6px; background: #f4f6f9; font-weight: 600; text-align: center }
output:empty { display: none }
footer { padding: 16px; font-size: 12px; text-align: center }`

const script = `
for (const button of document.querySelectorAll('button')) button.onclick = async () => {
  const form = document.querySelector('fieldset')
  const typed = Object.fromEntries([...form.querySelectorAll('input')].map(input => [input.name, input.value]))
  const body = JSON.stringify({ ...JSON.parse(form.dataset.visit), action: button.value, typed })
  form.disabled = true
  const reply = await fetch('/gateway/isc/outside/act', { method: 'POST', body })
    .then(response => response.json())
    .catch(() => ({ msg: '网络错误，请刷新后查看' }))
  document.querySelector('output').textContent = reply.data ?? reply.msg
  if (reply.code === '200') form.remove()
  else form.disabled = false
}`

function page(title: string, body: string, status = 200): FileReply {
  const head = `<meta charset="utf-8"><meta name="viewport" content="width=device-width, initial-scale=1">`
  const html = `<!doctype html><html lang="zh-CN">${head}<title>${escapeHtml(title)}</title><style>${style}</style>${body}</html>`
  return new FileReply(Buffer.from(html), 'text/html; charset=utf-8', status)
}

function formOf(view: OutsideView, visit: Visit): string {
  const { fields = [], actions = {} } = view
  const inputs = fields.map(
    ({ name, label, isSecret }) =>
      `<label>${escapeHtml(label)}<input name="${escapeHtml(name)}"${isSecret ? ' type="password"' : ''}></label>`,
  )
  const buttons = Object.entries(actions)
    .toSorted(([, one], [, other]) => Number(!!one.declines) - Number(!!other.declines))
    .map(
      ([name, { label, declines }]) =>
        `<button value="${escapeHtml(name)}"${declines ? ' class="declines"' : ''}>${escapeHtml(label)}</button>`,
    )
  const about = escapeHtml(JSON.stringify({ ...visit, shown: shownOn(view) }))
  return `<fieldset data-visit="${about}" style="margin: 0; padding: 0; border: 0">${inputs.join('')}${buttons.join('')}</fieldset>`
}

export function drawView(view: OutsideView, visit: Visit, status?: number): FileReply {
  const { title, amount, facts = [], paragraphs = [], closed } = view
  const parts = [
    `<h1>${escapeHtml(title)}</h1>`,
    amount === undefined ? '' : `<strong>${formatMoney(amount, { symbol: true })}</strong>`,
    `<dl>${facts.map(([label, text]) => `<dt>${escapeHtml(label)}</dt><dd>${escapeHtml(text)}</dd>`).join('')}</dl>`,
    ...paragraphs.map(text => `<p>${escapeHtml(text)}</p>`),
    closed ? '' : formOf(view, visit),
    `<output>${escapeHtml(closed ?? '')}</output>`,
  ]
  const footer = '<footer>本地后台的演示页面，不产生真实的签署或扣款</footer>'
  return page(title, `<main>${parts.join('')}</main>${footer}<script>${script}</script>`, status)
}

/** The web site keeps its pages' addresses behind "#", which only the browser sees. */
export const siteEntry = page(
  '正在打开',
  `<script>location.replace('/gateway/isc/outside/site?at=' + encodeURIComponent(location.hash.slice(1)))</script>`,
)
