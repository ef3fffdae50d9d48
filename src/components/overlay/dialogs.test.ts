import { expect, it } from 'vitest'
import { nothingAsked, notice, openedPopups } from './dialogs'

it('brings what waits for another question one after the other', async () => {
  const shown = () => openedPopups.length
  void notice('asked')
  for (const text of ['first', 'second']) void nothingAsked().then(() => notice(text))
  for (const _ of ['first', 'second']) {
    openedPopups.splice(0)
    await expect.poll(shown).toBe(1)
  }
  openedPopups.splice(0)
})
