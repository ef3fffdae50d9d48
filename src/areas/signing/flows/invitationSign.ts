/*
 * Turns a saved or loaded record into the tabs of the invitation sheet and ties each to the
 * requests of its type. The subject's type picks one entry of a table, while `invitationLines`
 * decides which tabs there are. The tabs share one `invitationData` variable: making a document
 * anew replaces it, so links and SMS asked for later use the fresh data.
 */
import { webPageBase } from '@/core/edition'
import { okReply } from '@/core/request'
import {
  inviteOwnerDeliveryConfirm,
  inviteRenterDeliveryConfirm,
  inviteRenterMultipleDeliveryConfirm,
  inviteToSignCheckInQuit,
  inviteToSignHouseBook,
  inviteToSignOwnerContract,
  inviteToSignOwnerQuit,
  inviteToSignRenterContract,
  inviteToSignRenterQuit,
  previewEContract,
  sendCheckInQuitSms,
  sendOwnerQuitSms,
} from '../api'
import { InvitationType } from '../codes'
import { invitationLines, resetTip, type InvitationData, type InvitationSubject } from '../rules/invitations'
import { fillCustomContents } from './documents'
import { showInvitation, type Invitation } from './invitation'

/**
 * An action that a type leaves out stays undefined in its `Invitation` too.
 */
interface Requests {
  sms?: (data: InvitationData, subject: InvitationSubject) => ReturnType<NonNullable<Invitation['sms']>['send']>
  regenerate?: (data: InvitationData) => Promise<Awaited<ReturnType<typeof inviteToSignHouseBook>>>
}

const isSendSignUrlSms = 1
const isResign = 1
/**
 * A quit is made anew under its contract: `contractId` goes out as `id`, not the record's own
 * `id`.
 */
const anew =
  (invite: typeof inviteToSignRenterQuit) =>
  ({ contractId = '', templateId }: InvitationData) =>
    invite({ id: contractId, templateId, isResign })

/**
 * Typed as a full `Record`, so a new `InvitationType` doesn't compile until it has an entry, if
 * only an empty one.
 */
const requests: Record<InvitationType, Requests> = {
  [InvitationType.tenantContract]: {
    sms: ({ id }) => inviteToSignRenterContract({ id, isSendSignUrlSms }),
    async regenerate({ id, templateId }) {
      const contents = templateId
        ? await fillCustomContents({ contractId: id, preview: previewEContract }, templateId, { isAnew: true })
        : {}
      // Without filled-in contents nothing is sent. The empty object has no `data`, so `run` ends
      // with undefined and the old link stays.
      return contents ? inviteToSignRenterContract({ id, templateId, isResign, ...contents }) : {}
    },
  },
  [InvitationType.ownerContract]: {
    sms: ({ id }) => inviteToSignOwnerContract({ id, isSendSignUrlSms }),
    regenerate: ({ id, templateId }) => inviteToSignOwnerContract({ id, templateId, isResign }),
  },
  [InvitationType.reservation]: {
    sms: ({ id, templateId }) => inviteToSignHouseBook({ id, templateId, isSendSignUrlSms }),
    regenerate: ({ id, templateId }) => inviteToSignHouseBook({ id, templateId }),
  },
  [InvitationType.delivery]: {
    // Reads the subject and not the data, which a delivery may lack. With `isMultiRoom` and
    // `sceneType` 2 the multiple request gets `scene: 2`; a `contractType` of 2 goes to the
    // owner's request, with the id alone.
    sms(_data, { propertyDeliveryId: id = '', contractType = 1, isMultiRoom, sceneType: scene = 1 }) {
      if (contractType !== 1) return inviteOwnerDeliveryConfirm({ id })
      return (isMultiRoom ? inviteRenterMultipleDeliveryConfirm : inviteRenterDeliveryConfirm)({ id, scene })
    },
  },
  [InvitationType.tenantQuit]: { regenerate: anew(inviteToSignRenterQuit) },
  [InvitationType.ownerQuit]: {
    sms: ({ id }) => sendOwnerQuitSms({ id, isSendSignUrlSms }),
    regenerate: anew(inviteToSignOwnerQuit),
  },
  [InvitationType.checkOut]: {
    sms: ({ id }) => sendCheckInQuitSms({ id, isSendSignUrlSms }),
    regenerate: anew(inviteToSignCheckInQuit),
  },
  [InvitationType.bill]: {},
}

/** Invites the other party of a record that was just saved or loaded. True when the user chose to take the payment offline. */
export async function invitationSign(subject: InvitationSubject & { offlinePay?: boolean }): Promise<boolean> {
  const { sms, regenerate } = requests[subject.type]
  let { invitationData } = subject
  const lines = () => invitationLines({ ...subject, invitationData }, webPageBase())

  const invitations = lines().map(({ purpose, name, caption }, index): Invitation => {
    // Works the lines out again at each call and takes its own by position, so new data must give
    // the same lines in the same order.
    const shown = { purpose, name, caption, link: () => lines()[index] }
    // The SMS and the new document are about signing: under a code for paying they would mislead.
    if (purpose === 'pay') return { ...shown, otherwise: subject.offlinePay ? '线下支付' : undefined }
    return {
      ...shown,
      sms: sms && { send: () => sms(invitationData ?? { id: '' }, subject) },
      regenerate: regenerate && {
        text: resetTip(subject.type),
        async run() {
          // Fields that the reply leaves out keep their old values in the merge below; a reply
          // without data changes nothing.
          const fresh = (await okReply(regenerate(invitationData!)))?.data
          if (!fresh) return undefined
          invitationData = { ...invitationData!, ...fresh }
          return lines()[index]
        },
      },
    }
  })
  return (await showInvitation(...invitations)) === 'otherwise'
}
