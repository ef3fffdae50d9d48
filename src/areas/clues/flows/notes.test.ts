/*
 * Drives one opener through a closed popup and a saved one, and reads the details that each popup
 * was handed, to show that unsaved entries stay with their own lead and are gone once added.
 */
import { expect, it, vi } from 'vitest'
import { openPopup } from '@/components/overlay/dialogs'
import type { NoteDetails } from '../api'
import { useNoteSheet } from './notes'

vi.mock('@/components/overlay/dialogs', async original => ({ ...(await original<object>()), openPopup: vi.fn() }))

it('keeps an unsaved note whole for its lead, until it is added', async () => {
  const write = useNoteSheet('renter')
  async function noteOn(lead: string, isAdded?: true) {
    vi.mocked(openPopup).mockResolvedValueOnce(isAdded as never)
    expect(await write(lead)).toBe(!!isAdded)
    return (vi.mocked(openPopup).mock.lastCall![1] as { details: NoteDetails }).details
  }
  const note = await noteOn('first')
  // The popup was handed these very details, so setting a field here stands for typing in the
  // sheet.
  note.reserveSeeTime = 1
  expect(await noteOn('second')).toEqual({})
  expect(await noteOn('first', true)).toEqual({ reserveSeeTime: 1 })
  expect(await noteOn('first')).toEqual({})
})
