import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import type { HouseEntry } from '@/areas/houses/api/houses'
import type { Member } from '@/areas/people/api/customers'
import { CustomerType } from '@/areas/people/codes'
import { pickReservation } from '@/areas/reservations/flows/pickReservation'
import { connectEndpoints } from '@/core/endpoint'
import { fromMember } from '../rules/person'
import { useCheckInForm, type CheckInDraft } from './useCheckInForm'

vi.mock('@/core/session', async original => ({ ...(await original<object>()), hasMark: () => true }))
vi.mock('@/areas/reservations/flows/pickReservation', () => ({ pickReservation: vi.fn() }))

it('shows nothing of whoever holds a reservation once somebody else moves in', async () => {
  connectEndpoints(async () => ({ code: 200 }))
  let draft!: CheckInDraft
  mount({ setup: () => void (draft = useCheckInForm('new', {})), render: () => null })
  await vi.waitUntil(() => draft.record.data)
  draft.switchType(CustomerType.enterprise)

  vi.mocked(pickReservation).mockResolvedValueOnce({ id: 'r1', name: '王芳', phone: '13800000011' } as never)
  await draft.chooseHouse({ houseId: 'h1' } as HouseEntry)
  expect(draft.form.person.name).toBe('王芳')

  vi.mocked(pickReservation).mockResolvedValueOnce(null)
  await draft.chooseHouse({ houseId: 'h2' } as HouseEntry)
  expect(draft.form.person.name).toBe('')
  await flushPromises()
})

it('has the papers that came with a reservation also once whoever moves in is taken from the books', async () => {
  connectEndpoints(async () => ({ code: 200 }))
  const card = { id: 'card', bizType: 12, subBizType: 3 }
  const reservation = { id: 'r1', name: '王芳', phone: '13800000011', certificateNo: 'E12345678', picList: [card] }
  let draft!: CheckInDraft
  const setup = () => void (draft = useCheckInForm('new', { reservation: reservation as never }))
  mount({ setup, render: () => null })
  await vi.waitUntil(() => draft.record.data)
  draft.takePerson(fromMember({ name: '王芳', phone: '13800000012', certificateNo: '' } as Member))
  expect(draft.form.person).toMatchObject({ phone: '13800000012', idNo: 'E12345678', photos: { front: [card] } })
  await flushPromises()
})
