/*
 * Turns an operation chosen on a lead or an enquiry into its effect: a table maps each operation
 * to a function, and the chosen one alone is run. Some entries just open a screen, with the
 * record's id or a prefilled prospect; others ask first, send the request from inside the dialog
 * and show a toast after success. Leads and enquiries have tables of their own but share
 * `confirmed`. Taking a lead also needs a slide check, whose last success is kept in storage.
 */
import { ask, confirm, openPopup, type MessageOptions } from '@/components/overlay/dialogs'
import { nameOfDepartment } from '@/components/pickers/useDeptTree'
import { toast } from '@/core/feedback'
import { open } from '@/core/navigation'
import { wholePhone } from '@/core/phone'
import { isOk, okReply, type Envelope } from '@/core/request'
import { session } from '@/core/session'
import { storage } from '@/core/storage'
import { clueApi, enquiryApi, type Clue, type Enquiry } from '../api'
import { clueKindOf, ClueStatus, Pool, poolNames, type ClueKind, type EnquiryKind } from '../codes'
import SlideVerifyModal from '../components/SlideVerifyModal.vue'
import type { ClueOperation, EnquiryOperation } from '../rules/operations'

export const clueRoutes = {
  renter: { detail: 'pages/source/detail', form: 'pages/source/addsource/index' },
  owner: { detail: 'pages/source/ownerDetail', form: 'pages/source/addsource/addOwner' },
} as const

const PASS_LASTS = 30 * 60_000

/** A pass is remembered for half an hour, or until the person signs out. */
async function passesSlideCheck(): Promise<boolean> {
  // The key carries the employee's id, so a pass of one employee doesn't count for another on the
  // same device.
  const key = `slideVerify_${session.employee.value?.empId}`
  // With nothing stored the 0 makes the age the whole time since 1970, far beyond 1,800,000 ms, so
  // the check is shown. A pass exactly half an hour old no longer counts.
  if (Date.now() - (storage.get<number>(key) ?? 0) < PASS_LASTS) return true
  if (!(await openPopup(SlideVerifyModal, {}))) return false
  storage.set(key, Date.now())
  return true
}

async function confirmed(question: MessageOptions, send: () => Promise<Envelope>, done: string): Promise<boolean> {
  // The request is sent from the dialog's own `submit`, which reports whether it went through. The
  // toast waits for the dialog's answer, not for the reply itself.
  const isDone = await confirm({ ...question, submit: async () => !!(await okReply(send())) })
  if (isDone) toast(done)
  return isDone
}

/** Carries an operation out; those that ask a question answer whether it was done. `isListed`: from its row in a list. */
export function operateClue(
  kind: ClueKind,
  clue: Clue,
  operation: ClueOperation,
  { isListed = false } = {},
): Promise<unknown> {
  const { id, clueType, deptId } = clue
  const [api, { form }, isRenter] = [clueApi[kind], clueRoutes[kind], kind === 'renter']
  // A masked number would be signed for, and nobody could be invited to it.
  const phone = clue.originPhone || wholePhone(clue.phone)
  // A function, not a value: the department's name is looked up when reserving or signing needs
  // it, and the other operations don't wait for it.
  const prospect = async () => ({ ...clue, phone, deptName: await nameOfDepartment(deptId) })
  // A lead without a lease period of its own takes that of its first house; with no house either
  // it stays undefined.
  const lead = async () => ({
    ...clue,
    originPhone: phone,
    leasePeriod: clue.leasePeriod ?? clue.houseList?.[0]?.leasePeriod,
    deptName: await nameOfDepartment(deptId),
  })
  // `Record` over the union makes the compiler ask for an entry here whenever an operation is
  // added.
  const actions: Record<ClueOperation, () => Promise<unknown>> = {
    remind: () => open('pages/source/follow-box/remindUp', { sourceId: id, sourceOwner: isRenter ? undefined : 1 }),
    edit: () => open(form, { id, clueType }),
    reactivate: () => open(form, { reactivate: id, clueType }),
    assign: () => open('pages/source/appoint', { type: kind, id, deptId }),
    // Closing and voiding go to the same screen; the status in the query tells it which is meant.
    close: () => open('pages/source/closesource/index', { type: kind, id, status: ClueStatus.won }),
    void: () => open('pages/source/closesource/index', { type: kind, id, status: ClueStatus.void }),
    share: () => open('pages/source/shareList/index', { type: kind, id }),
    reserve: async () => open('pages/reserve/addReserve', { type: 'sourceTenant' }, { prospect: await prospect() }),
    sign: async () =>
      isRenter
        ? open('pages/contract/tenant/addTenantContract', { type: 'sourceTenant' }, { prospect: await prospect() })
        : open('pages/ownerContract/addOwnerContract', { type: 'sourceOwner' }, { lead: await lead() }),
    async take() {
      if (!(await passesSlideCheck())) return false
      // Kept apart from the answer of `confirm`, which from a list can't tell a refusal from a
      // success. Toast and result go by this.
      let isTaken = false
      // Where a colleague was quicker, a list goes on to the next lead: there a refusal closes the question too.
      async function submit() {
        // A request that throws leaves `reply` undefined, so even from a list `submit` answers
        // false; a refusal that did arrive answers true there.
        const reply = await api.take({ id }).catch(() => undefined)
        isTaken = isOk(reply)
        return isListed ? !!reply : isTaken
      }
      await confirm({ title: `确定将该线索转为您的${poolNames[kind][Pool.private]}吗？`, submit })
      if (isTaken) toast(isRenter ? '抢单成功' : '转入成功')
      return isTaken
    },
    release: () =>
      confirmed(
        { title: `确定转入${poolNames[kind][Pool.public]}吗？`, tips: '转入后其他同事可以领取该线索' },
        () => api.release({ id }),
        '转入成功',
      ),
    delete: () =>
      confirmed(
        { title: '确定删除该线索吗？', tips: '删除后将不可恢复', danger: '删除' },
        () => api.remove({ id }),
        '删除成功',
      ),
  }
  return actions[operation]()
}

export function operateEnquiry(kind: EnquiryKind, enquiry: Enquiry, operation: EnquiryOperation): Promise<unknown> {
  const { id, deptId } = enquiry
  // Built at once, as nothing has to be awaited here: unlike a lead's prospect it gets no
  // department name.
  const prospect = { ...enquiry, phone: wholePhone(enquiry.phone) }
  const api = enquiryApi[kind]
  // Both directions share the question and the toast. Pools are named by the kind of lead, so the
  // enquiry's kind is mapped to that first.
  function turn(pool: Pool) {
    const name = poolNames[clueKindOf[kind]][pool]
    return confirmed(
      { title: `确定转入${name}吗？` },
      () => (pool === Pool.public ? api.toPublic : api.toPrivate)({ id }),
      `转入${name}成功`,
    )
  }
  const actions: Record<EnquiryOperation, () => Promise<unknown>> = {
    // A viewing may go to the same colleagues as a batch of them: those whom the user's own department allows.
    assign: () =>
      open('pages/source/assigned/assigned', { type: kind, id, deptId: kind === 'delegate' ? deptId : undefined }),
    toPublic: () => turn(Pool.public),
    toPrivate: () => turn(Pool.private),
    reserve: () => open('pages/reserve/addReserve', { type: 'onlineResDetail' }, { prospect }),
    sign: () => open('pages/contract/tenant/addTenantContract', { type: 'onlineResDetail' }, { prospect }),
    async cancel() {
      const title = kind === 'online' ? '取消预约' : '取消委托'
      const reason = await ask({
        title,
        danger: title,
        cancelText: '返回',
        input: { type: 'textarea', placeholder: '请输入取消原因（选填）' },
        submit: async reason => !!(await okReply(api.cancel({ id, reason }))),
      })
      // Compared with undefined, not tested for truth: the reason is optional, and an empty text
      // must still bring the toast.
      if (reason !== undefined) toast('取消成功')
    },
  }
  return actions[operation]()
}
