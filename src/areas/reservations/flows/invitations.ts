/*
 * Asks a tenant to pay the deposit or to sign the agreement, by SMS or with a code on the screen.
 * Each flow starts from the reservation's record, fetches what the record can't tell, and then
 * opens the dialog or popup that finishes the job. Where a dialog sends a message on submit,
 * `succeeds` does it and tells the dialog how it went.
 */
import { bizView } from '@/areas/bills/api/bills'
import { showPayCode } from '@/areas/bills/flows/payCode'
import { askSignLink, inviteToSignHouseBook } from '@/areas/signing/api'
import { TemplateType } from '@/areas/signing/codes'
import { showInvitation } from '@/areas/signing/flows/invitation'
import { chooseTemplate } from '@/areas/signing/flows/templates'
import { confirm } from '@/components/overlay/dialogs'
import { toast, withLoading } from '@/core/feedback'
import { okReply, type Envelope } from '@/core/request'
import { getSecondsToPay, sendPaymentInvitation, type BookRecord } from '../api'
import { isInvitedToSign } from '../rules/menu'
import { timeToPayText } from '../rules/record'

export const personOf = ({ name, phone }: BookRecord) => `${name}/${phone}`

/**
 * An undefined reply means failure; a reply without data still counts as success.
 */
export async function succeeds(request: Promise<Envelope<unknown>>, done = '操作成功'): Promise<boolean> {
  const reply = await okReply(request)
  if (reply) toast(done)
  return reply !== undefined
}

/**
 * The time left is asked for at the moment of inviting. When `timeToPayText` has no text for it, a
 * toast takes the place of the dialog and nothing is sent.
 */
export async function inviteToPay(record: BookRecord): Promise<void> {
  const { id } = record
  const reply = await okReply(getSecondsToPay({ id }))
  if (!reply) return
  const time = timeToPayText(reply.data?.seconds)
  if (time === undefined) return toast('剩余支付时间不足3分钟，租客不足以完成支付，请电话联系', 2000)
  await confirm({
    title: `短信邀请「${personOf(record)}」支付定金？`,
    tips: time,
    confirmText: '发送',
    submit: () => succeeds(sendPaymentInvitation({ id }), '发送成功'),
  })
}

/** What was added to a deposit has a bill of its own, so `money` may be more than is owed. */
export async function showDepositCode({ billId, name, phone, houseAddress, money }: BookRecord): Promise<unknown> {
  // A bill that can't be loaded isn't fatal, as `money` stands in below. `??` keeps an open amount
  // of 0, which `||` would replace with the whole `money`.
  const bill = (await withLoading(okReply(bizView({ id: billId }, { silent: true }))))?.data
  return showPayCode({
    id: billId,
    billName: '预定定金',
    payerName: name,
    payerPhone: phone,
    fullAddress: houseAddress,
    notOccurredMoney: bill?.notOccurredMoney ?? money,
  })
}

/** Sends the agreement by SMS, or shows the code of the one that is out. */
export async function inviteToSign(record: BookRecord): Promise<unknown> {
  const { id, deptId } = record
  const signer = personOf(record)
  const send = (templateId = '') => inviteToSignHouseBook({ id, templateId, isSendSignUrlSms: 1 })
  // The cases exclude each other: without a template one is chosen and sent at once, with one that
  // isn't out yet a confirmation sends it, and after that the existing link is shown.
  if (!record.templateId)
    return chooseTemplate(
      { deptId, type: TemplateType.reservation },
      {
        title: '请选择预定协议模板',
        confirmText: '发送',
        submit: template => succeeds(send(template.id), '发送成功'),
      },
    )
  if (!isInvitedToSign(record)) {
    const submit = () => succeeds(send(), '发送成功')
    return confirm({ title: '邀请签字', tips: `将向「${signer}」发送签署预定协议的短信`, confirmText: '发送', submit })
  }
  const reply = await withLoading(okReply(askSignLink(inviteToSignHouseBook, id)))
  const link = () => ({ url: reply?.data?.signUrl, signer, title: `邀请租客「${signer}」签字` })
  return reply && showInvitation({ purpose: 'sign', link, sms: { send, done: '发送成功' } })
}
