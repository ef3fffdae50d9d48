import type { Endpoint } from '@/core/endpoint'
import { startBackend } from '../../testBackend'

const phones = {
  administrator: '13800000001',
  steward: '13800000002',
  agent: '13800000005',
  bookkeeper: '13800000006',
  deputy: '13900010001',
  chiefAccountant: '13900010010',
}

/** A back end, and for each of the sample staff a way to call it: `await agent(operationRevoke, { … })`. */
export async function startWithStaff() {
  const backend = await startBackend()
  const callerFor = (phone: string) => {
    let token: Promise<string> | undefined
    return async <Query, Reply>({ path }: Endpoint<Query, Reply>, query: NoInfer<Query>) => {
      token ??= backend.signIn(phone).then(session => session.token)
      return backend.post<Reply>(path, query as object, await token)
    }
  }
  const callers = Object.entries(phones).map(([who, phone]) => [who, callerFor(phone)])
  return { ...backend, ...(Object.fromEntries(callers) as Record<keyof typeof phones, ReturnType<typeof callerFor>>) }
}
