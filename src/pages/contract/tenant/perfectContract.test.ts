/*
 * Checks that a seal chosen earlier is not accepted once its company is missing from the companies
 * on offer. The screen opens with a stored choice, loads the offered companies, and its button is
 * pressed.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { connectEndpoints } from '@/core/endpoint'
import PerfectContract from './perfectContract.vue'

/**
 * The stored choice names "withdrawn", while the endpoint offers just the company with id "c", so
 * the two cannot match.
 */
const { finish, contents } = vi.hoisted(() => ({
  finish: vi.fn(),
  contents: { customEnterpriseSealContentList: ['withdrawn', 'someone'] },
}))
vi.mock(import('@/core/navigation'), async original => ({
  ...(await original()),
  useScreen: (() => ({ query: { templateId: 't' }, input: { html: '<p>‡</p>', contents }, finish })) as never,
}))

it('asks for the company’s seal again where the one that was chosen is no longer offered', async () => {
  connectEndpoints(async () => ({ code: 200, data: [{ id: 'c', name: '甲公司', personList: [] }] }))
  const AppScreen = { template: '<div><slot /><slot name="footer" /></div>' }
  const screen = mount(PerfectContract, { global: { stubs: { AppScreen } } })
  await flushPromises()
  await screen.get('button').trigger('click')
  // The screen must stay open, since finishing would hand on a seal that can no longer be used.
  expect(finish).not.toHaveBeenCalled()
})
