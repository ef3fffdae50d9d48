/*
 * Pins the titles and addresses that `invitationLines` gives for a subject, in the order of the
 * tabs.
 */
import { expect, it } from 'vitest'
import { invitationLines, type InvitationData, type InvitationSubject } from './invitations'

const record: InvitationData = {
  id: '7',
  name: '王五',
  phone: '139',
  signerName: '张三',
  signerPhone: '138',
  signUrl: 'sign',
  h5PayUrl: 'pay',
}
/**
 * Only `isSendEcontract` differs from `record`, which is what brings in the line for signing.
 */
const out = { ...record, isSendEcontract: 1 }
const transfer =
  'h5/#/pages/transfer/jumpcmas?&MultipleJumps=true&sunvale=true&path=pages/contract/contractDetail&query=id=7$contractType=houseContract'
/**
 * The signer comes from `signerName` and `signerPhone`, the payer below from `name` and `phone`;
 * the different values show up a mix-up.
 */
const signing = ['邀请「张三/138」 签字', 'sign']
const paying = (url: string) => ['邀请「王五/139」 付款', url]

// With both switches off, signing still remains for type 1. Missing names read "-/-" for type 5
// but "/" for type 100.
it.each<[InvitationSubject, string[][]]>([
  [{ type: 1, invitationData: out }, [signing, paying(transfer)]],
  [{ type: 1, invitationData: record }, [paying(transfer)]],
  [{ type: 1, invitationData: out, isOpenInvitationSign: false, isOpenPayment: false }, [signing]],
  [{ type: 2, invitationData: { ...out, signerOrgName: '云栖' } }, [['邀请云栖「张三/138」 签字', 'sign']]],
  [{ type: 3, invitationData: { ...out, bookStatus: 1 } }, [signing, paying('pay')]],
  [{ type: 3, invitationData: { ...out, bookStatus: 2 } }, [signing]],
  [
    {
      type: 4,
      propertyDeliveryId: 'd',
      isMultiRoom: true,
      sceneType: 2,
      contractSigner: { name: '云栖', managerPhone: '137' },
    },
    [['邀请「云栖/137」 签字', 'h5/#/pages/contract/confirmRenterMultipleDelivery?deliveryId=d&scene=2']],
  ],
  [
    { type: 5, invitationData: { id: '7', quiteConfirmId: 'q' } },
    [['邀请「-/-」 确认', 'h5/#/pages/contract/confirmRenterBreakBill?q=q']],
  ],
  [{ type: 61, invitationData: { ...record, templateId: 't' } }, [['邀请入住人「王五/139」签署退房协议', 'sign']]],
  [{ type: 100, invitationData: record }, [['邀请租客「/」支付', 'pay']]],
])('invites %o', (subject, lines) => {
  // 'h5' stands for the site, so it leads the addresses built here but not those taken from the
  // data.
  expect(invitationLines(subject, 'h5').map(({ title, url }) => [title, url])).toEqual(lines)
})
