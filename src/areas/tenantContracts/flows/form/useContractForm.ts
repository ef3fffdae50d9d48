import { freeLength, lengthUnits } from '@/areas/billPlan/rules/dates'
import { CustomerType } from '@/areas/people/codes'
import { careOf, ownPlace, ownSignature } from '@/areas/people/flows/ownStaff'
import { turnTo } from '@/components/form/turnTo'
import { typedIn } from '@/components/form/typed'
import { copyOf, update, withEmptied } from '@/core/copy'
import { formatDate } from '@/core/date'
import { toast } from '@/core/feedback'
import { isShown } from '@/core/fieldConfig'
import type { Companion, ContractHouse, ContractRecord, ContractView } from '../../api/record'
import { ContractModel } from '../../codes'
import { emptyForm, toPayload, type ContractForm } from '../../rules/convert'
import { withCustomDefaults } from '@/areas/contracts/rules/customFields'
import type { SignedReservation } from '../../rules/entry'
import { tmallRefusal } from '../../rules/extras'
import { noFramework } from '../../rules/framework'
import { paymentText } from '@/areas/billPlan/rules/payment'
import { noSegments } from '@/areas/billPlan/rules/periods'
import { withoutProposed, type DraftForm } from '../../rules/proposedTerms'
import type { FormVariant } from '../../rules/variant'
import { isHouseFull } from '../checks'
import { askAboutFees } from './askAboutFees'
import { createState } from './state'
import { usePeriods } from './usePeriods'
import { useRent } from './useRent'
import { useTenant } from './useTenant'
import { useTerm } from './useTerm'

export type ContractDraft = ReturnType<typeof useContractForm>

/** A tenant contract while it is drawn up. The sections in `components/form` draw it; the screen begins and saves it. */
export function useContractForm(variant: FormVariant) {
  const state = createState(variant)
  const { form, fields, origin, latest, config } = state
  const periods = usePeriods(state)
  askAboutFees(state)
  const rent = useRent(state)
  const term = useTerm(state)
  const tenant = useTenant(state)

  /** What belongs to the present department. */
  function applySettings() {
    update(form, withCustomDefaults(form, state.customFields.value, variant.follows))
    // Rent-free time that was picked under another department would go on out of sight.
    const isOffered = isShown(fields.value.freeOfRent) && !state.isFramework.value
    if (!variant.isMadeAnew && !isOffered && lengthUnits(freeLength(form)))
      void term.pickRentFree({ year: 0, month: 0, day: 0 })
  }

  /** What people have settled of the terms. */
  const settled = (): Record<string, unknown> => ({
    关联预定: form.reservation?.id,
    付款方式: state.isChosen('periodMonth') && paymentText(form),
    月租金: form.rentBy?.by === 'typed' && form.price,
    签约折扣: form.rentBy?.by === 'discount' && form.discount,
    押金: state.isChosen('deposit') && form.deposit,
    免租期: lengthUnits(freeLength(form)),
  })

  /** Goes by the settings and prices of the present department and houses, once they have come; a later change takes over. */
  const follow = (cause?: '门店' | '房源', before: Record<string, unknown> = {}) =>
    latest.run('settle', rent.loadOffers(), () => {
      const isLeftOut = state.offered.value?.every(payment => paymentText(payment) !== paymentText(form))
      if (isLeftOut && !variant.isSettled) state.release('periodMonth')
      if (cause === '门店') rent.followDepartment()
      applySettings()
      const now = settled()
      const lost = Object.keys(before).filter(name => before[name] && before[name] !== now[name])
      // One text for all of it: only the newest one shows.
      if (lost.length) toast(`${lost.join('、')}已随${cause}更新，请核对`, 3000)
    })

  /**
   * Starts the form. With a `view`, the terms in `start` are those of that contract, and no price list replaces them.
   * `left`: what people had chosen when they went back from it.
   */
  async function begin(
    start: Partial<ContractForm>,
    view?: ContractView,
    { left, renewed }: { left?: object; renewed?: ContractRecord } = {},
  ) {
    update(origin, { start: copyOf({ ...emptyForm(''), ...start }), view, renewed })
    update(form, ownPlace(), ownSignature(), withoutProposed(start))
    if (start.signer) tenant.adopt(start.signer)
    Object.assign(typedIn(form), left)
    state.isBegun.value = true
    if (variant.editsSigner) await config.loaded()
    else {
      term.followHouse(!view)
      await follow()
      if (view) tenant.screen()
    }
    if (view) periods.begin()
    state.isReady.value = true
  }

  /** Without houses, `fullAddress` is an address that was typed. */
  function takeHouses(houses: ContractHouse[], fullAddress = '') {
    const [first] = houses
    const before = settled()
    rent.restart(houses)
    const isSingle = form.modelType === ContractModel.oneHouse
    // Those who look after one house also look after its contract; several houses needn't be in the same hands.
    const { deptId, deptName } = form
    const place = isSingle && { ...ownPlace(), ...(first && { deptId, deptName, ...careOf(first) }) }
    // Nobody but the signed-in employee vouches for an address that the company doesn't know.
    if (fullAddress) update(form, ownSignature())
    update(form, { houses, fullAddress, isTmallTrade: 0 }, place)
    term.followHouse(true)
    return follow('房源', before)
  }

  async function takeDepartment(deptId: string, deptName: string) {
    if (deptId === form.deptId) return
    const before = settled()
    update(form, { deptId, deptName })
    state.release('rentalPeriodMode')
    return follow('门店', before)
  }

  /** What belongs to the kind of contract; the term, the tenant and the remarks don't. */
  function blankModel(): Partial<DraftForm> {
    const { contractType, signType } = emptyForm('')
    const isFramework = form.modelType === ContractModel.framework
    return {
      ...{ houses: [], fullAddress: '', isTmallTrade: 0, ...ownPlace(), ...ownSignature(), contractType, signType },
      ...{ reservation: undefined, bookId: undefined, isRevertSign: undefined },
      ...{ rentBy: undefined, depositMonth: undefined, periodMonth: undefined },
      ...{ payPattern: undefined, payPatternValue: undefined, rentalPeriodMode: undefined, zeroRentPeriod: undefined },
      ...{ ...noSegments(), laidOutFor: undefined, granted: undefined, feeChanges: undefined, ...noFramework() },
      ...(isFramework && { contractFeeBearerDetail: { depositMonth: 1, periodMonth: 3 } }),
    }
  }

  /** Whoever comes back to a kind of contract finds it as it was left. */
  function switchModel(modelType: ContractModel) {
    const { modelType: before } = form
    // What is still under way was asked for the kind before.
    for (const question of ['price', 'periods', 'framework', 'rentFree']) latest.drop(question)
    tenant.switchType(modelType === ContractModel.framework ? CustomerType.enterprise : CustomerType.person)
    form.modelType = modelType
    return turnTo(typedIn(form), before, modelType, blankModel()) ? keepAsLeft() : takeHouses([])
  }

  async function takeReservation(reservation: SignedReservation) {
    tenant.takeHolder(reservation)
    rent.takeReservation(reservation)
    // A house that is handed on is the new tenant's once the one before has left.
    if (reservation.signDate && !variant.keepsHouses) await term.pickBegin(formatDate(reservation.signDate))
  }

  async function hasRoomFor(togetherList: readonly Companion[]): Promise<boolean> {
    const { customerType } = form.signer
    const houseId = state.house.value?.houseId
    if (!houseId || !togetherList.length) return true
    const contractId = origin.view?.renterContractViewDTO.id
    return !(await isHouseFull({ houseId, contractId, customerType, togetherList: togetherList.length, isAdd: false }))
  }

  /**
   * Whoever was named before the contract became one of another kind is out of sight, and doesn't go out with it. Those
   * who lived with the tenant before stay.
   */
  function coResidents(): Companion[] {
    const isShown = fields.value._mode.togetherBasic?.isShow
    return isShown || origin.start.signer.togetherList.length ? form.signer.togetherList : []
  }

  /** The contract as a request carries it, once `check` and the back end's questions have passed. */
  async function finish(check: () => boolean) {
    rent.finishTyping()
    await latest.settled()
    if (!(await rent.hadOffers())) return undefined
    const refusal = form.isTmallTrade ? tmallRefusal(form) : ''
    if (refusal) return void toast(refusal)
    if (!check() || !(await tenant.isAdmitted()) || !(await hasRoomFor(coResidents()))) return undefined
    const former = variant.isMadeAnew ? origin.view : undefined
    const payload = toPayload(
      { ...form, signer: { ...form.signer, togetherList: coResidents() } },
      fields.value,
      state.customFields.value,
      former?.renterContractViewDTO,
    )
    const { contractSignerForm } = payload
    return former ? { ...payload, contractSignerForm: withEmptied(contractSignerForm, former.contractSigner) } : payload
  }

  /** What was filled in before is there again. What belongs to its houses is asked for anew. */
  function keepAsLeft() {
    // What speaks against the tenant wasn't typed, and so isn't kept.
    tenant.screen()
    term.followHouse(false)
    return follow().then(periods.follow)
  }

  return {
    ...state,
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
    hasRoomFor,
    finish,
  }
}
