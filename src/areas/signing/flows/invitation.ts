import { lazy } from '@/components/common/lazy'
import { settleDrafts } from '@/components/form/useDraft'
import { openPopup } from '@/components/overlay/dialogs'
import { forgetReplies, type Envelope } from '@/core/request'
import type { InvitationPurpose, PosterBill } from '../components/posters'

export interface InvitationLink {
  /** Missing where there is nothing left to sign or pay. */
  url: string | undefined
  title: string
  /** Whom an SMS goes to: "name/phone". */
  signer: string
  /** With it the poster names the house and the amount. */
  bill?: PosterBill
}

/** One thing that somebody is invited to do. Several stand side by side as tabs. */
export interface Invitation {
  purpose: InvitationPurpose
  /** Of its tab. */
  name?: string
  /** Asked whenever it is shown; undefined when the request failed. */
  link: () => InvitationLink | undefined | Promise<InvitationLink | undefined>
  /** Under the code. */
  caption?: string
  /** Stands in place of the code where there is no link, and answers the buttons. */
  noLink?: string
  /** Answers the buttons instead, where that differs. */
  noLinkTip?: string
  sms?: {
    send: () => Promise<Envelope<unknown>>
    question?: (signer: string) => string
    tips?: string
    done?: string
    /** Sending makes a new link, so it works without one and the code is loaded again. */
    renews?: boolean
  }
  /** Makes the document anew and brings its link. */
  regenerate?: { text: string; run: () => Promise<InvitationLink | undefined>; done?: string }
  /** A way on of the host's own, such as paying offline. It closes the sheet. */
  otherwise?: string
}

const InviteSheet = lazy(() => import('../components/InviteSheet.vue'))

/** Shows the code until the user closes it; the record may have changed by then. "otherwise" when they took that way. */
export async function showInvitation(...invitations: Invitation[]): Promise<'otherwise' | undefined> {
  settleDrafts()
  const way = await openPopup(InviteSheet, { invitations })
  // What the other party did on their own phone has passed by the kept replies.
  forgetReplies()
  return way
}
