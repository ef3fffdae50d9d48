/*
 * Runs `pickReservation` for a signing against a fake server. The cases differ only in how the
 * request for the reservation's own record ends, and expect the merged record, the listed entry or
 * undefined.
 */
import { expect, it, vi } from 'vitest'
import { connectEndpoints } from '@/core/endpoint'
import { listHouseReservations, viewReservation } from '../api'
import { pickReservation } from './pickReservation'

// Takes the first choice without looking at its refusal, so that the checks after choosing are
// what gets tested.
vi.mock('@/components/pickers/chooseRecord', () => ({
  chooseRecord: async ({ choices }: { choices: { value: unknown }[] }) => choices[0]!.value,
}))

// Agrees unless the tips say that the deposit can't be deducted, which is how the case with
// `feeInProcessAllDeduction: 0` ends in undefined.
vi.mock('@/components/overlay/dialogs', () => ({ confirm: async ({ tips = '' }) => !tips.includes('将无法') }))

const listed = { id: 'b1', name: '林小满' }
const agreed = { agreePrice: 300_000, billFlowAuditStatus: 1, feeInProcessAllDeduction: 1 }

it.each([
  ['with what its record tells besides', async () => ({ code: 200, data: agreed }), { ...listed, ...agreed }],
  ['as listed for those who may not read its record', async () => ({ code: 403 }), listed],
  ['not at all while it waits for approval', async () => ({ code: 200, data: { auditStatus: 1 } }), undefined],
  [
    'not at all where the user minds that its deposit won’t count yet',
    async () => ({ code: 200, data: { ...agreed, feeInProcessAllDeduction: 0 } }),
    undefined,
  ],
  ['not at all while nobody knows what was agreed', () => Promise.reject(new Error('lost')), undefined],
])('takes a reservation %s', async (_how, view, expected) => {
  connectEndpoints(async ({ path }) => {
    if (viewReservation.path.startsWith(path!)) return view()
    // Other requests succeed without data. A rejected decision would end the flow before anything
    // is chosen.
    return { code: 200, data: path === listHouseReservations.path ? [listed] : undefined }
  })
  expect(await pickReservation({ houseId: 'h1' }, 'sign')).toEqual(expected)
})
