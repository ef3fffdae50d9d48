import { notice } from '@/components/overlay/dialogs'
import { toast } from '@/core/feedback'
import { isOk, okReply } from '@/core/request'
import { riskControlRemindIntercept, type RiskFindings, type RiskQuery } from '../api/customers'

const items = {
  domicileAddress: '户籍所在地：',
  birthday: '出生日期：',
  age: '年龄：',
  gender: '性别：',
  nationality: '民族：',
}

/** What the company's rules object to in a tenant; undefined when they couldn't be asked, which isn't worth a word. */
export async function askRisk(query: RiskQuery): Promise<RiskFindings | undefined> {
  const reply = await okReply(riskControlRemindIntercept(query, { silent: true }))
  return reply && (reply.data ?? { sign: 0 })
}

/** Nothing is shown where nothing was found. */
export async function showRisk(findings: RiskFindings): Promise<void> {
  const list = (Object.keys(items) as (keyof typeof items)[]).flatMap(key =>
    findings[key] ? items[key] + findings[key] : [],
  )
  if (list.length || findings.sign)
    await notice({ icon: 'warning', tips: '系统已检测到当前用户触发风险拦截,请核实身份信息及触发的风控条件', list })
}

/** Before a save. True, after telling why, when the rules forbid it or couldn't be asked. */
export async function isIntercepted(query: RiskQuery): Promise<boolean> {
  if (!query.deptId) return false
  // Asked before a save, the question carries the day as the form has it.
  const { birthday, certificateNo } = query
  const asked = { ...query, birthday: birthday?.slice(0, 10) ?? null, certificateNo: certificateNo ?? '' }
  const reply = await riskControlRemindIntercept(asked, { silent: true })
  if (!isOk(reply)) toast(reply.msg || '风控拦截校验失败')
  else if (reply.data?.sign === 1) void showRisk(reply.data)
  return !isOk(reply) || reply.data?.sign === 1
}
