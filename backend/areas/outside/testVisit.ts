/** What somebody outside does in a test: opens the link, or presses one of its buttons. */
export const readPage = async (link: string) => (await fetch(link)).text()

export async function pressOnPage(link: string, action: string, typed: Record<string, string> = {}) {
  const { origin, pathname, hash } = new URL(link)
  const visit = hash ? { at: hash.slice(1) } : { key: pathname.split('/').at(-1) }
  const response = await fetch(`${origin}/gateway/isc/outside/act`, {
    method: 'POST',
    body: JSON.stringify({ ...visit, action, typed }),
  })
  return (await response.json()) as { code: string; msg: string; data?: string }
}
