import { ref } from 'vue'
import { defaultPayday } from '@/areas/billPlan/rules/payday'
import { FeeBearer } from '@/areas/fees/codes'
import { CustomerType } from '@/areas/people/codes'
import { careOf, ownPlace, ownSignature } from '@/areas/people/flows/ownStaff'
import { typedIn } from '@/components/form/typed'
import { update } from '@/core/copy'
import { formatDate } from '@/core/date'
import { toast } from '@/core/feedback'
import type { Fen } from '@/core/money'
import type { Companion, ContractHouse, ContractView } from '../../api/record'
import { AMOUNT_OF_ITS_OWN, ContractModel } from '../../codes'
import { emptyForm, toPayload, type ContractForm } from '../../rules/convert'
import { withCustomDefaults } from '../../rules/customFields'
import { contractDefaults } from '../../rules/defaults'
import { depositCounts, reservedBy, type SignedReservation } from '../../rules/entry'
import { tmallRefusal } from '../../rules/extras'
import type { ContractFields } from '../../rules/fields'
import { noFramework } from '../../rules/framework'
import { withoutRent } from '../../rules/rentChoice'
import { NO_RENT_FREE } from '../../rules/term'
import { isHouseFull } from '../checks'
import { createState, type FormSetup } from './state'
import { useFees } from './useFees'
import { usePeriods } from './usePeriods'
import { useRent } from './useRent'
import { useTenant } from './useTenant'
import { useTerm } from './useTerm'

export type ContractDraft = ReturnType<typeof useContractForm>

/** A tenant contract while it is drawn up. The sections in `components/form` draw it; the screen begins and saves it. */
export function useContractForm(setup: FormSetup) {
  const state = createState(setup)
  const { form, fields, origin, latest, chosen, config, isStored } = state
  const isMadeAnew = setup.mode === 'reset' || setup.mode === 'resubmission'
  const periods = usePeriods(state)
  const fees = useFees(state)
  const rent = useRent(state, periods, fees)
  const term = useTerm(state, tells => Promise.all([periods.refresh(tells), rent.refreshDynamic()]))
  const tenant = useTenant(state)
  /** The department's settings and the houses' prices have had their say. */
  const isReady = ref(false)
  /** The settings whose defaults the form has taken last. */
  let formerFields: ContractFields | undefined

  function applyDefaults() {
    form.customValues = withCustomDefaults(form.customValues, state.customFields.value, Boolean(origin.view))
    if (isStored) return
    const { payPattern, costBearer } = fields.value
    term.proposeBegin()
    tenant.takeDefaults(formerFields)
    update(form, contractDefaults(form, fields.value, formerFields))
    formerFields = fields.value
    if (!chosen.has('payday') && !form.frameworkId)
      update(form, defaultPayday(payPattern.payPatternList, form.periodMonth))
    if (!chosen.has('feeBearer') && form.modelType !== ContractModel.oneHouse)
      form.feeBearer = Number(costBearer?.default) || (state.isFramework.value ? FeeBearer.occupant : FeeBearer.tenant)
  }

  /** Waits for the settings and prices of the present department and houses, and then goes on; a later change takes over. */
  const settle = (proceed: () => unknown) => latest.run('settle', config.loaded().then(rent.loadOffers), proceed)

  /** The houses are others now. With `proposes`, the rent starts anew from their prices; it was `before`. */
  function followHouses(proposes: boolean, before?: Fen) {
    void term.followHouse(proposes || setup.mode === 'renewal')
    return settle(() => {
      if (proposes) rent.propose(before)
      applyDefaults()
      // The new house's department may not offer the rent periods of the contract before.
      if (proposes && origin.view && setup.variant.claim === 'changeRoom') void periods.adopt(false)
      return fees.recount()
    })
  }

  /**
   * Starts the form. With a `view`, the terms in `start` are those of that contract, and no price list replaces them.
   * `asLeft`: they are those of a form that was filled in before, so its periods and pay day stay too.
   * `left`: that form itself, with what people chose in it.
   */
  async function begin(
    start: Partial<ContractForm>,
    view?: ContractView,
    { left, asLeft = Boolean(left) }: { left?: ContractForm; asLeft?: boolean } = {},
  ) {
    update(origin, { view, terms: view && { ...emptyForm(''), ...start } })
    if (view && setup.variant.keepsPayment) chosen.add('payment')
    if (asLeft) chosen.add('begin').add('payment').add('payday').add('feeBearer').add('invoices')
    if (asLeft || isMadeAnew) chosen.add('template')
    update(form, ownPlace(), ownSignature(), withoutRent(start), left && typedIn(left))
    if (start.signer && !setup.editsSigner) tenant.adopt()
    state.isBegun.value = true
    await (setup.editsSigner ? config.loaded() : followHouses(!view))
    if (view && !setup.editsSigner) {
      fees.inherit()
      await periods.adopt(!asLeft && !isMadeAnew)
      tenant.screen()
    }
    if (left) await rent.refreshDynamic()
    isReady.value = true
  }

  /** Without houses, `fullAddress` is an address that was typed. */
  function takeHouses(houses: ContractHouse[], fullAddress = '') {
    const [first] = houses
    const { price } = form
    rent.restart(houses)
    dropReservation()
    const isSingle = form.modelType === ContractModel.oneHouse
    // Those who look after one house also look after its contract; several houses needn't be in the same hands.
    const { deptId, deptName } = form
    const place = isSingle && { ...ownPlace(), ...(first && { deptId, deptName, ...careOf(first) }) }
    // Nobody but the signed-in employee vouches for an address that the company doesn't know.
    if (fullAddress) update(form, ownSignature())
    update(form, { houses, fullAddress, isTmallTrade: 0 }, place)
    return followHouses(true, price)
  }

  function takeDepartment(deptId: string, deptName: string) {
    if (deptId === form.deptId) return
    const { price } = form
    update(form, { deptId, deptName })
    return settle(() => {
      applyDefaults()
      if (!isStored && !form.frameworkId) fees.preset(rent.scheme)
      if (!isStored) rent.followDepartment(price)
      void fees.recount()
      return periods.followDepartment()
    })
  }

  function switchModel(modelType: ContractModel) {
    const { depositMonth, periodMonth, contractType, signType } = emptyForm('')
    const isFramework = modelType === ContractModel.framework
    chosen.clear()
    dropReservation()
    periods.restart()
    update(form, ownPlace(), ownSignature(), {
      modelType,
      contractType,
      signType,
      depositMonth,
      periodMonth,
    })
    update(form, noFramework(), { rentBy: undefined, otherExpenses: [] })
    state.release('deposit')
    tenant.switchType(isFramework ? CustomerType.enterprise : CustomerType.person)
    if (isFramework) {
      update(form, NO_RENT_FREE)
      form.depositMonth = AMOUNT_OF_ITS_OWN
      form.contractFeeBearerDetail = {
        depositMonth: 1,
        periodMonth: 3,
        ...defaultPayday(fields.value.payPattern.payPatternList, 3),
      }
    }
    return takeHouses([])
  }

  function dropReservation() {
    if (form.rentBy?.by === 'reservation') form.rentBy = undefined
    update(form, { reservation: undefined, bookId: undefined, isRevertSign: undefined })
  }

  function leaveReservation() {
    rent.keepReserved()
    dropReservation()
  }

  async function takeReservation(reservation: SignedReservation) {
    form.bookId = depositCounts(reservation) ? reservation.id : undefined
    form.isRevertSign = form.bookId && reservation.isRevertSign === 1 ? 1 : undefined
    tenant.takeOver(reservedBy(reservation, form.signer))
    rent.takeReservation(reservation)
    if (reservation.signDate) await term.pickBegin(formatDate(reservation.signDate))
    await periods.refresh(false)
  }

  async function hasRoomFor(togetherList: readonly Companion[]): Promise<boolean> {
    const { customerType } = form.signer
    const houseId = state.house.value?.houseId
    if (!houseId || !togetherList.length) return true
    const contractId = origin.view?.renterContractViewDTO.id
    return !(await isHouseFull({ houseId, contractId, customerType, togetherList: togetherList.length, isAdd: false }))
  }

  /** The contract as a request carries it, once `check` and the back end's questions have passed. */
  async function finish(check: () => boolean) {
    rent.finishTyping()
    await latest.settled()
    const refusal = form.isTmallTrade ? tmallRefusal(form) : ''
    if (refusal) return void toast(refusal)
    if (!check() || !(await tenant.isAdmitted()) || !(await hasRoomFor(form.signer.togetherList))) return undefined
    return toPayload(
      form,
      fields.value,
      state.customFields.value,
      isMadeAnew ? origin.view?.renterContractViewDTO : undefined,
    )
  }

  /** The fields hold what was filled in before, which no default replaces. What belongs to their houses is asked for anew. */
  function keepAsLeft() {
    chosen.add('begin').add('payment').add('payday').add('feeBearer').add('invoices').add('template')
    periods.keepAsLeft()
    void term.followHouse(false)
    return settle(rent.refreshDynamic)
  }

  return {
    ...state,
    isReady,
    keepAsLeft,
    term,
    rent,
    periods,
    tenant,
    begin,
    takeHouses,
    takeDepartment,
    switchModel,
    takeReservation,
    leaveReservation,
    hasRoomFor,
    finish,
  }
}
