import { expect, it, vi } from 'vitest'
import { AuthType } from '@/areas/locks/codes'
import { session, type Employee } from '@/core/session'
import { useGrantForm } from '@/pages/smartDoorLock/components/useGrantForm'
import { fillIn, startForms } from '../../testForms'
import { sampleEmployee } from '../approvals/seed'
import { occupantsOf } from './people'

const houseId = 'h2'
vi.mock('@/core/navigation', async original => ({
  ...(await original<object>()),
  useScreen: () => ({ query: { id: `lock_${houseId}`, houseId, housePid: houseId } }),
  useScreenContext: () => undefined,
}))

type Act = (form: ReturnType<typeof useGrantForm>) => unknown

it('ends when somebody has said, whoever gets the key and whatever for', async () => {
  const { store, settled } = await startForms()
  const { empId, name } = sampleEmployee(store, 'administrator')
  session.employee.value = { empId, name } as Employee
  const [renter] = occupantsOf(store, houseId)
  const lodger = { ...renter!, personName: '林小满', personPhone: '13500001111', endTime: renter!.endTime! - 5e9 }
  const grantedBy = (...acts: Act[]) =>
    fillIn(
      () => {
        const form = useGrantForm()
        return { ...form, record: form.site, settled }
      },
      acts,
      ({ grant }) => grant(),
    )

  const endTime = store.now() + 86_400_000
  const choices: Act[] = [
    ({ form }) => void (form.endTime = endTime),
    ({ chooseType }) => chooseType(AuthType.checkIn),
    ({ takeOccupant }) => takeOccupant(lodger),
  ]
  const [forDay, toLiveThere, toLodger] = choices as [Act, Act, Act]
  const whole = { authType: AuthType.checkIn, personName: lodger.personName, endTime }
  for (const acts of [
    [forDay, toLiveThere, toLodger],
    [toLiveThere, forDay, toLodger],
    [toLiveThere, toLodger, forDay],
  ])
    expect(await grantedBy(...acts)).toMatchObject(whole)

  // Another day to begin with says nothing of the end.
  const startTime = store.now() + 3_600_000
  const later: Act = ({ form }) => void (form.startTime = startTime)
  expect(await grantedBy(toLiveThere, later, toLodger)).toMatchObject({ startTime, endTime: lodger.endTime })
})
