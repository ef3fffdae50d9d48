import type { GeneratedCommand, RelayReply } from '@/areas/devices/api/commands'
import { change } from '@/core/endpoint'

/** `id` is empty for a lock that isn't bound yet. */
export const lockCommandGenerate = change<{ cmdScene: number; id: string; extraParam?: object }, GeneratedCommand>(
  '/app2b/sd/door_lock/cmd_generate',
  { repeatable: true },
)

export interface LockAnswer {
  respContent: string
  id: string
  preLockId?: string
  deviceId?: string
  extraParam?: { authAccountId?: string }
}

export const lockCommandResponse = change<LockAnswer, RelayReply>('/app2b/sd/door_lock/cmd_response', {
  silent: true,
  repeatable: true,
})
