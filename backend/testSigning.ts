import { effectScope } from 'vue'
import { expect } from 'vitest'
import { schemeRent } from '@/areas/houses/rules/prices'
import { beginRoomChange, beginSublet } from '@/areas/moves/flows/opening'
import type { ContractPayload } from '@/areas/tenantContracts/api/drafting'
import { listHousesByIds } from '@/areas/tenantContracts/api/houses'
import { getTenantContractView } from '@/areas/tenantContracts/api/record'
import { ContractModel } from '@/areas/tenantContracts/codes'
import { openForm } from '@/areas/tenantContracts/flows/form/opening'
import { useContractForm, type ContractDraft } from '@/areas/tenantContracts/flows/form/useContractForm'
import type { ContractForm } from '@/areas/tenantContracts/rules/convert'
import { modeOf, type SignedReservation } from '@/areas/tenantContracts/rules/entry'
import { formVariants } from '@/areas/tenantContracts/rules/variant'
import type { ContractFormQuery } from '@/areas/tenantContracts/screens'
import { typedIn } from '@/components/form/typed'
import { isRestored, useKeptDraft } from '@/components/form/useDraft'
import { toastText } from '@/core/feedback'
import { getNowDay } from '@/core/date'
import type { Fen } from '@/core/money'
import { session } from '@/core/session'
import { today } from './clock'
import { startForms } from './testForms'
import { sayOther } from './testPeople'
import { feeSubjects } from './areas/billPlan/generator'
import { vacantRooms } from './areas/houses/testRooms'

export type Act = (draft: ContractDraft) => unknown

export type Kind = 'new' | 'renewal' | 'sublet' | 'roomChange'

/** The form of a contract as staff fill it in, against a back end of the test's own. */
export async function startSigning() {
  const { store } = await startForms()
  const rooms = store.houses.rooms.all().filter(({ price, terms }) => price && terms.rentSchemeList.length > 3)
  const contract = store.tenantContracts
    .all()
    .find(
      ({ ended, renewedBy, end, modelType, roomIds }) =>
        !ended &&
        !renewedBy &&
        end > today(store) &&
        modelType === ContractModel.oneHouse &&
        rooms.some(({ id }) => id === roomIds[0]),
    )!
  const vacant = vacantRooms(store).find(room => rooms.includes(room))!
  const home = rooms.find(({ id }) => id === contract.roomIds[0])!
  const view = (await getTenantContractView({ id: contract.id })).data!
  const target = (await listHousesByIds({ houseIdList: [vacant.id], current: 1, size: 1 })).data!.records[0]!

  const ways: Record<
    Kind,
    { query?: ContractFormQuery; begin?: (draft: ContractDraft, left?: ContractForm, quiteDate?: string) => unknown }
  > = {
    new: { query: { houseId: vacant.id } },
    renewal: { query: { id: contract.id } },
    sublet: {
      begin: (draft, form, quiteDate = getNowDay()) =>
        beginSublet(draft, view, quiteDate, { kept: form ? { chosen: typedIn(form), quiteDate: getNowDay() } : {} }),
    },
    roomChange: {
      begin: draft =>
        beginRoomChange(draft, view, { contractId: contract.id, target, changeReasonId: '', changeReasonType: 1 }),
    },
  }

  interface Entry {
    query?: ContractFormQuery
    reservation?: SignedReservation
    /** The form of a step that was gone back from. */
    left?: ContractForm
    /** When the old tenant leaves, by now. */
    quiteDate?: string
  }

  /** Opens the form, does something there, and leaves it. Answers what it would send. */
  async function fill(
    kind: Kind,
    acts: readonly Act[],
    { query = ways[kind].query ?? {}, reservation, left, quiteDate }: Entry = {},
  ) {
    const begun = session.number()
    const scope = effectScope()
    const isMove = kind === 'sublet' || kind === 'roomChange'
    const draft = scope.run(() => useContractForm(formVariants[isMove ? kind : modeOf(query)]))!
    const restore = scope.run(() => useKeptDraft(`${kind}/${query.id ?? ''}`, draft.form))!
    await (ways[kind].begin?.(draft, left, quiteDate) ?? openForm(draft, query, { reservation }))
    await draft.latest.settled()
    restore()
    if (isRestored(draft.form)) await draft.keepAsLeft()
    for (const act of acts) {
      await draft.latest.settled()
      await act(draft)
    }
    // Nobody waits for anything once the session has ended.
    if (session.number() !== begun) return void scope.stop() as never
    const sent = await draft.finish(() => sayOther(draft.form.signer))
    expect(sent, toastText.value).toBeTruthy()
    scope.stop()
    return { ...sent!, form: draft.form }
  }
  const priceOf = (room: typeof vacant, periodMonth: number): Fen =>
    schemeRent(
      room.price,
      room.terms.rentSchemeList.find(scheme => scheme.periodMonth === periodMonth)!,
    )
  return {
    ...{ store, fill, vacant, home, contract, view },
    listed: (kind: Kind, periodMonth: number) =>
      priceOf(kind === 'renewal' || kind === 'sublet' ? home : vacant, periodMonth),
  }
}

export const pay =
  (periodMonth: number): Act =>
  ({ form, rent }) =>
    rent.pickPayment({ depositMonth: form.depositMonth, periodMonth })

export const parking = feeSubjects.find(({ name }) => name === '停车费') ?? feeSubjects.at(-1)!

export const ownFee = { feeSubjectId: parking.id, feeSubjectName: parking.name, type: 1, price: 12_345, periodMonth: 1 }

/** What staff choose in a contract. None of it depends on another. */
export const choices = {
  payment: pay(6),
  discount: ({ rent }) => rent.pickDiscount('9.5'),
  async term({ form, term }) {
    if (!form.beginTime) await term.pickBegin(getNowDay())
    await term.pickQuick(6)
  },
  tenant: ({ form }) => void Object.assign(form.signer, { name: '沈佳宜', phone: '13612345678' }),
  deposit: ({ form }) => void (form.deposit = 555_500),
  comment: ({ form }) => void (form.internalComment = '钥匙在前台'),
  fee: ({ form, fees }) => fees.edit([...form.otherExpenses, ownFee]),
  firstBill: ({ form }) => void (form.isProduceRentDeposit = 0),
} satisfies Record<string, Act>

export const all = Object.values<Act>(choices)

export const sorted = ({ form: _form, ...payload }: ContractPayload & { form: ContractForm }) =>
  JSON.parse(JSON.stringify(payload)) as unknown

export const retype =
  (change: (price: Fen) => Fen): Act =>
  ({ form, rent }) => {
    rent.type(change(form.price!))
    rent.finishTyping()
  }

export const turn =
  (modelType: ContractModel): Act =>
  draft =>
    draft.switchModel(modelType)
