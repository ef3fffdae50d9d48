import { ref } from 'vue'
import { inBackground } from '@/core/background'
import { problemNewReplyQuery } from '../api/help'

/** Whether the platform has answered a feedback since the user last looked. */
export function useNewReplies() {
  const isNewMessage = ref(false)
  async function askForReplies(): Promise<void> {
    const reply = await inBackground(problemNewReplyQuery())
    if (reply) isNewMessage.value = Boolean(reply.data)
  }
  return { isNewMessage, askForReplies }
}
