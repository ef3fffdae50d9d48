/*
 * Tests the way from a saved bulletin through the draft to the form, and the release time in
 * particular.
 */
import { expect, it } from 'vitest'
import type { Bulletin } from '../api/bulletins'
import { BulletinStatus, Readers, SaveAs } from '../codes'
import { newStaffDraft, toBulletinForm, toDraft } from './bulletins'

const saved = {
  ...{ id: '1', status: BulletinStatus.released, type: 1, title: '停水', summary: '', content: '' },
  ...{ releaseTime: 5, fileList: [] },
}

it('sends a changed bulletin back as it came, but the last release of one for staff is no time for the next', () => {
  // Loads and saves without an edit, so a difference from `saved` comes from the conversion
  // itself.
  const sent = (bulletin: Partial<Bulletin>) => {
    const whole = { ...saved, userType: Readers.staff, ...bulletin }
    return toBulletinForm(toDraft(whole), SaveAs.release, whole)
  }
  expect(sent({ userType: Readers.tenants, isAll: 1 })).toMatchObject({ ...saved, roomIdList: [] })
  expect(sent({ isScheduled: 1 })).toMatchObject(saved)
  // The saved time 5 has to be cleared explicitly, hence null and not undefined.
  expect(sent({})).toMatchObject({ isScheduled: 0, releaseTime: null })
})

it('goes out at once when its time was chosen by mistake', () => {
  const timed = { ...newStaffDraft(), isScheduled: 1, releaseTime: 9 } as const
  const times = ([1, 0] as const).map(
    isScheduled => toBulletinForm({ ...timed, isScheduled }, SaveAs.release).releaseTime,
  )
  // Nothing was saved before, so there is no old time to clear and undefined is enough.
  expect(times).toEqual([9, undefined])
})
