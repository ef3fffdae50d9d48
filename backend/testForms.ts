import { mount } from '@vue/test-utils'
import { expect, vi } from 'vitest'
import { connectEndpoints } from '@/core/endpoint'
import { isServiceFailure } from '@/core/request/types'
import { wireReader } from '@/core/request/wireReader'
import { startBackend } from './testBackend'

/**
 * The forms of the app without a browser, against a back end of the test's own. The test itself mocks what belongs to a
 * screen: `useScreenContext` in `@/core/navigation`, and rights and questions where they matter.
 */
export async function startForms() {
  const { store, origin, signIn } = await startBackend()
  const tokens = { admin: (await signIn('13800000001')).token, agent: (await signIn('13800000005')).token }
  let token = tokens.admin
  let asked = 0
  connectEndpoints(async ({ url, path = url, data, method = 'get', read, silent }) => {
    asked++
    try {
      const response = await fetch(`${origin}/gateway${url}`, {
        method: method.toUpperCase(),
        headers: { 'content-type': 'application/json', authorization: `Bearer ${token}` },
        body: method === 'post' ? JSON.stringify(data ?? {}) : undefined,
      })
      const reply = (await response.json()) as { code: string; msg: string; data: unknown }
      if (!silent && isServiceFailure(reply)) throw new Error(reply.msg)
      return { ...reply, data: wireReader.readReply(path, reply.data, read as never) }
    } finally {
      setTimeout(() => asked--)
    }
  })
  return {
    store,
    actAs: (who: keyof typeof tokens) => void (token = tokens[who]),
    /** Once every answer has come, and what was asked because of it. */
    settled: () => vi.waitUntil(() => !asked, { interval: 5, timeout: 20_000 }),
  }
}

interface FilledForm {
  record: { readonly data: unknown }
  settled?(): Promise<unknown>
}

/** Opens a form, does something there, and leaves it. Answers what it would send. */
export async function fillIn<Form extends FilledForm, Sent>(
  use: () => Form,
  acts: readonly ((form: Form) => unknown)[],
  read: (form: Form) => Sent | Promise<Sent>,
): Promise<Sent> {
  let form!: Form
  const screen = mount({ setup: () => void (form = use()), render: () => null })
  await expect.poll(() => form.record.data).toBeTruthy()
  for (const act of acts) {
    await form.settled?.()
    await act(form)
  }
  await form.settled?.()
  const sent = await read(form)
  screen.unmount()
  return sent
}

/** Each act once before all others, and once after them. */
export const everyOrder = <Act>(acts: readonly Act[]): Act[][] =>
  acts.flatMap(act => {
    const others = acts.filter(other => other !== act)
    return [
      [act, ...others],
      [...others, act],
    ]
  })
