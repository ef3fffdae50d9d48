import { isRefused, isUnderApproval } from '@/areas/approvals/rules/audit'
import type { HouseEntry } from '@/areas/houses/api/houses'
import { depositCounts, type SignedReservation } from '@/areas/tenantContracts/rules/entry'
import { askDecision } from '@/components/configured/useDecision'
import { confirm } from '@/components/overlay/dialogs'
import { chooseRecord } from '@/components/pickers/chooseRecord'
import { formatDay } from '@/core/date'
import { toast, withLoading } from '@/core/feedback'
import { formatYuan } from '@/core/money'
import { isOk, okReply } from '@/core/request'
import { hasMark } from '@/core/session'
import { listHouseReservations, viewReservation, type BookEntry } from '../api'
import { bookingRule } from '../rules/decisions'

/** A reservation under approval, or one that was refused, can't be made use of. */
const bookingRefusal = (booking: BookEntry) =>
  isUnderApproval(booking) || isRefused(booking) ? '预定审批未通过，不可使用' : ''

/** While its deposit's payment waits for approval, a contract may have to do without the deposit. */
export const acceptsDeposit = async (reservation: SignedReservation): Promise<boolean> =>
  !reservation.billFlowAuditStatus ||
  confirm({
    icon: 'warning',
    title: '定金流水审批中',
    tips: `该预定的定金流水正在审批，现在签约${depositCounts(reservation) ? '仍可' : '将无法'}抵扣定金。`,
    confirmText: '继续签约',
  })

type Rule = ReturnType<typeof bookingRule.read>

/** What staff are about to do with a reserved room. `purpose`: what the reservation becomes; `ban`: why that is the only way. */
const tasks = {
  sign: {
    purpose: '签约',
    otherwise: '不使用预定，直接签约',
    ban: ({ isHolderOnly }: Rule) => isHolderOnly && '仅允许预定人签约',
  },
  reserve: {
    purpose: '签约',
    otherwise: '继续添加预定',
    ban: ({ isExclusive }: Rule) => isExclusive && '已被预定,不可被再次预定',
  },
  moveIn: { purpose: '入住', otherwise: '不使用预定，直接入住', ban: () => false },
}

/** Whoever reserved the room comes first; null when the user goes on without them. */
export async function pickReservation(
  { houseId, deptId }: Pick<HouseEntry, 'houseId' | 'deptId'>,
  task: keyof typeof tasks,
): Promise<BookEntry | null | undefined> {
  const { purpose, otherwise } = tasks[task]
  const reply = await okReply(listHouseReservations({ houseId }))
  if (!reply) return undefined
  const reservations = reply.data ?? []
  if (reservations.length === 0) return null
  const rule = await askDecision(bookingRule, deptId).catch(() => undefined)
  if (!rule) return undefined
  const ban = tasks[task].ban(rule)
  // Whoever came to reserve may have no right to sign.
  const mayUse = task !== 'reserve' || hasMark('mk_contract_tenant_tjdfyht')
  const chosen = await chooseRecord({
    title: '该房源已有预定',
    tips: [ban, mayUse && `选择预定后，将由预定转${purpose}`].filter(Boolean).join('；'),
    choices: reservations.map(reservation => ({
      value: reservation,
      title: `${reservation.name} ${reservation.phone}`,
      lines: [
        `预计入住 ${formatDay(reservation.signDate)}${reservation.money ? ` · 定金${formatYuan(reservation.money)}` : ''}`,
      ],
      tag: { tone: 'due' as const, text: reservation.bookStatusName },
      refusal: mayUse ? bookingRefusal(reservation) : '暂无签约权限',
    })),
    otherwise: ban ? undefined : otherwise,
  })
  if (!chosen) return chosen
  // A house's list may leave out what was agreed, and that deposit or reservation wait for approval. Whoever may not read the
  // reservation itself goes on with what is listed.
  const record = await withLoading(viewReservation({ id: chosen.id }, { silent: true })).catch(() => undefined)
  if (!record) return undefined
  const whole = { ...chosen, ...(isOk(record) && record.data) }
  const refusal = bookingRefusal(whole)
  if (refusal) return void toast(refusal)
  return task === 'moveIn' || (await acceptsDeposit(whole)) ? whole : undefined
}
