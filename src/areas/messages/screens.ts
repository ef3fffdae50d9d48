import type { Plain } from '@/core/navigation'
import type { MessageTarget } from './flows/places'

/** What a screen is told when a message opens it. */
export type FromMessage = {
  /** "pushMsg" when going back leads to the message centre. */
  source?: string
  /** The list of the message centre that the message stands in. */
  pushMsgType?: string
  /** The message, which is to be marked as read. */
  msgId?: string
}

declare module '@/core/navigation' {
  interface Screens {
    'pages/message/index': { query: { type?: string | number; typeName?: string } }
    'pages/message/noticeDetail': { query: { id: string; openType?: 'message' } & FromMessage }
    'pages/message/setMessage': Plain
    'pages/message/focusOnGZH': Plain
    'pages/message/messageroute': {
      query: {
        tenantId?: string
        pushMsgSubType: string | number
        id: string
        type?: string | number
        bizScene?: string | number
        auditInstanceId?: string
        title?: string
      } & FromMessage
      /** A tapped notification, which can be about more than a link. */
      input?: MessageTarget
    }
    'pages/message/tamsinRentConsult': Plain
    'pages/message/tamsinRentConsultChat': { query: { id: string; userId: string } }
    /** `chatUploadAccept`: extensions, joined by commas. */
    'pages/message/uploadMsg': { query: { maxLength?: number; chatUploadAccept?: string }; result: File[] }
  }
}
