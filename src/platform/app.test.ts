import { expect, it, vi } from 'vitest'
import { openUrl } from './app'

it('hands on web pages, and no address that is code or a file', async () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  for (const url of ['javascript:alert(1)', ' JavaScript:alert(1)', 'data:text/html,1', 'file:///etc/hosts', 'http://'])
    expect(await openUrl(url), url).toEqual({ ok: false, reason: 'failed' })
  expect(await openUrl('https://example.com/')).toMatchObject({ ok: true })
  expect(open).toHaveBeenCalledOnce()
})
