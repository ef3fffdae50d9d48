import { expect, it, vi } from 'vitest'
import { session } from '@/core/session'
import { useNewHouse } from '@/pages/houseExd/addhouse/components/useNewHouse'
import { fillIn, startForms } from '../../testForms'

vi.mock('@/core/navigation', async original => ({ ...(await original<object>()), useScreenContext: () => undefined }))

type Form = ReturnType<typeof useNewHouse>

it('makes as many rooms as a new house has, and brings none back that was taken out', async () => {
  const { settled } = await startForms()
  const open = (...acts: ((form: Form) => unknown)[]) =>
    fillIn(
      () => {
        const form = useNewHouse(true)
        return { ...form, record: form.settings, settled }
      },
      acts,
      ({ house, rooms }) => [house.doorplate, rooms.value.map(({ roomName }) => roomName).join()],
    )
  const enter = ({ house, removeRoom }: Form) => {
    house.doorplate = '502'
    removeRoom(1)
  }
  // As after a save without a reply.
  const renew = ({ settings }: Form) => settings.renew(fill => fill())
  const endSession = () => session.end()

  expect(await open()).toEqual(['', 'A,B'])
  expect(await open(({ house }) => void (house.room = 4))).toEqual(['', 'A,B,C,D'])
  expect(await open(enter, renew, endSession)).toEqual(['502', 'A'])
  expect(await open()).toEqual(['502', 'A'])
})
