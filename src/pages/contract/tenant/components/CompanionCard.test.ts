import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { CertificateKind, Sex } from '@/areas/people/codes'
import type { Companion } from '@/areas/tenantContracts/api/record'
import { useCompanion, type CompanionForm } from '@/areas/tenantContracts/flows/useCompanion'
import type { Column } from '@/components/configured/columns'
import { copyOf } from '@/core/copy'
import { connectEndpoints } from '@/core/endpoint'
import CompanionCard from './CompanionCard.vue'

vi.mock(import('@/core/navigation'), async original => ({
  ...(await original()),
  open: (async (_route: string, _query: object, { person }: { person: Companion }) => {
    const edited = copyOf(person)
    await flushPromises()
    return { ...edited, employer: '云帆科技' }
  }) as never,
}))

it('keeps what an identity number tells while further details are open', async () => {
  connectEndpoints(async () => ({ code: 200, data: { isTrue: 1, gender: Sex.female } }))
  const certificateNo = '110101199003074528'
  const known: Companion = {
    ...{ name: '林小满', phone: '13711112220', gender: Sex.male },
    ...{ certificationType: CertificateKind.identityCard, certificateNo },
  }
  const person = useCompanion({ typed: {} }, known).form
  const CustForm = { name: 'CustForm', props: ['options', 'model'], template: '<div />' }
  const card = mount(CompanionCard, { props: { person, title: '', sources: [] }, global: { stubs: { CustForm } } })
  const { columns } = card.getComponent(CustForm).props('options') as { columns: Column<CompanionForm>[] }
  const column = (prop: string) => columns.find(one => one.prop === prop)!
  column('certificateNo').blur!(person)
  await column('_more').click!(person)
  expect(person).toMatchObject({ gender: Sex.female, employer: '云帆科技' })
})
