import { ref } from 'vue'
import { freeLength, lengthUnits } from '@/areas/billPlan/rules/dates'
import { CustomerType } from '@/areas/people/codes'
import { careOf, ownPlace, ownSignature } from '@/areas/people/flows/ownStaff'
import { turnTo } from '@/components/form/turnTo'
import { typedIn } from '@/components/form/typed'
import { copyOf, pick, update, withEmptied } from '@/core/copy'
import { formatDate } from '@/core/date'
import { toast } from '@/core/feedback'
import { isLocked, isShown, type FieldSetting } from '@/core/fieldConfig'
import type { Companion, ContractHouse, ContractRecord, ContractView } from '../../api/record'
import { ContractModel } from '../../codes'
import { emptyForm, toPayload, type ContractForm } from '../../rules/convert'
import { withCustomDefaults } from '@/areas/contracts/rules/customFields'
import { depositCounts, type SignedReservation } from '../../rules/entry'
import { tmallRefusal } from '../../rules/extras'
import { noFramework } from '../../rules/framework'
import { noSegments } from '@/areas/billPlan/rules/periods'
import { withoutProposed, type DraftForm } from '../../rules/proposedTerms'
import { payable } from '../../rules/rent'
import { NO_RENT_FREE } from '../../rules/term'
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
  const rent = useRent(state, periods)
  const term = useTerm(state, tells => Promise.all([periods.refresh(tells), rent.refreshDynamic()]))
  const tenant = useTenant(state)
  /** The department's settings and the houses' prices have had their say. */
  const isReady = ref(false)
  const fillCustomFields = () => update(form, withCustomDefaults(form, state.customFields.value, variant.follows))
  /** What belongs to the present department. Answers what it has taken away. */
  function applySettings(): string[] {
    fillCustomFields()
    // Whoever was chosen under another department doesn't sign where this one has fixed it.
    const { start } = origin
    const { signEmpId } = form
    if (isLocked(fields.value.signEmpId))
      update(form, ownSignature(), start.signEmpId && pick(start, ['signEmpId', 'signEmpName']))
    if (isLocked(fields.value.signType)) form.signType = start.signType
    const lost = signEmpId && signEmpId !== form.signEmpId ? ['签约人'] : []
    // Rent-free time that was picked under another department would go on out of sight.
    if (variant.isMadeAnew || isShown(fields.value.freeOfRent) || !lengthUnits(freeLength(form))) return lost
    void term.pickRentFree({ year: 0, month: 0, day: 0 })
    return [...lost, '免租期']
  }

  /** One text for all of it: only the newest one shows. */
  function tellChanged(cause: '门店' | '房源', ...names: (string | false | undefined)[]) {
    const changed = names.filter(Boolean).join('、')
    if (changed) toast(`${changed}已随${cause}更新，请核对`, 3000)
  }

  /** Waits for the settings and prices of the present department and houses, and then goes on; a later change takes over. */
  const settle = (proceed: () => unknown) => latest.run('settle', rent.loadOffers(), proceed)

  /**
   * The houses are others now. With `before`, the rent starts anew from their prices; it was that. `agreed`: the amounts that
   * somebody had settled for the former ones. `hadReservation`: one of those was taken up.
   */
  function followHouses(
    before?: Pick<ContractForm, 'price' | 'periodMonth'>,
    agreed: Partial<Pick<ContractForm, 'price' | 'deposit'>> = {},
    hadReservation = false,
  ) {
    term.followHouse(Boolean(before))
    return settle(() => {
      const isPaidOtherwise = before && rent.followOffers(before.price, before.periodMonth)
      if (before) {
        void rent.refreshDynamic()
        // The new house's department may lay contracts out in another way.
        void periods.adopt()
      }
      const lost = applySettings()
      const isLost = (amount: 'price' | 'deposit') => amount in agreed && form[amount] !== agreed[amount]
      tellChanged(
        '房源',
        hadReservation && '关联预定',
        isPaidOtherwise && '付款方式',
        isLost('price') && '月租金',
        isLost('deposit') && '押金',
        ...lost,
      )
    })
  }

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
    await (variant.editsSigner
      ? config.loaded()
      : followHouses(view ? undefined : pick(form, ['price', 'periodMonth'])))
    if (view && !variant.editsSigner) {
      await periods.adopt()
      periods.begin()
      tenant.screen()
    }
    if (left) await rent.refreshDynamic()
    isReady.value = true
  }

  /** Without houses, `fullAddress` is an address that was typed. */
  function takeHouses(houses: ContractHouse[], fullAddress = '') {
    const [first] = houses
    const before = pick(form, ['price', 'periodMonth'])
    const { rentBy, deposit } = form
    const hadDeposit = state.isChosen('deposit')
    rent.restart(houses)
    const isRentLost = !!rentBy && rentBy.by !== 'reservation' && rentBy.by !== form.rentBy?.by
    const hadReservation = Boolean(form.reservation)
    dropReservation()
    const isSingle = form.modelType === ContractModel.oneHouse
    // Those who look after one house also look after its contract; several houses needn't be in the same hands.
    const { deptId, deptName } = form
    const place = isSingle && { ...ownPlace(), ...(first && { deptId, deptName, ...careOf(first) }) }
    // Nobody but the signed-in employee vouches for an address that the company doesn't know.
    if (fullAddress) update(form, ownSignature())
    update(form, { houses, fullAddress, isTmallTrade: 0 }, place)
    const isDepositLost = hadDeposit && !state.isChosen('deposit')
    const agreed = { ...(isRentLost && pick(before, ['price'])), ...(isDepositLost && { deposit }) }
    return followHouses(before, agreed, hadReservation)
  }

  async function takeDepartment(deptId: string, deptName: string) {
    if (deptId === form.deptId) return
    const before = pick(form, ['price', 'rentalPeriodMode', 'zeroRentPeriod'])
    update(form, { deptId, deptName })
    return settle(() => {
      const lost = applySettings()
      const isPaidOtherwise = !variant.goesOn && rent.followOffers(before.price)
      tellChanged(
        '门店',
        ...lost,
        isPaidOtherwise && '付款方式',
        form.price !== before.price && '月租金',
        periods.followDepartment(before) && '租期自定义',
      )
      // A price that the contract before was signed for holds on.
      if (!variant.goesOn || form.rentBy?.by === 'dynamic') void rent.refreshDynamic()
      return periods.resume()
    })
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
      ...{ granted: undefined, unlinked: undefined, feeChanges: undefined, ...noFramework() },
      ...(isFramework && { contractFeeBearerDetail: { depositMonth: 1, periodMonth: 3 } }),
    }
  }

  /** Whoever comes back to a kind of contract finds it as it was left. */
  const tenantTypes = new Map<ContractModel, CustomerType>()
  function switchModel(modelType: ContractModel) {
    const { modelType: before, beginTime, endTime } = form
    tenantTypes.set(before, form.signer.customerType)
    // What is still under way was asked for the kind before.
    for (const question of ['price', 'periods', 'framework']) latest.drop(question)
    form.modelType = modelType
    const isKnown = turnTo(typedIn(form), before, modelType, blankModel())
    // Rent-free time and periods come back for the same term alone.
    const inTerm = (kind: ContractModel) => [kind, beginTime, endTime].join()
    const free =
      modelType === ContractModel.framework ? NO_RENT_FREE : pick(form, ['freeYear', 'freeMonth', 'freeDays'])
    turnTo<object>(typedIn(form), inTerm(before), inTerm(modelType), {
      ...free,
      ...noSegments(),
      laidOutFor: undefined,
    })
    const { isTmallTrade } = form
    const usualType = modelType === ContractModel.framework ? CustomerType.enterprise : CustomerType.person
    tenant.switchType(tenantTypes.get(modelType) ?? usualType)
    form.isTmallTrade = isTmallTrade
    if (!isKnown) return takeHouses([])
    return keepAsLeft(fillCustomFields)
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
    tenant.takeHolder(reservation)
    rent.takeReservation(reservation)
    // A house that is handed on is the new tenant's once the one before has left.
    if (reservation.signDate && !variant.keepsHouses) await term.pickBegin(formatDate(reservation.signDate))
    await periods.resume()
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

  /** A subsidy that was filled in where the department asks for one isn't billed where another doesn't. One on record is. */
  function subsidy() {
    const { _mode, talentInfo } = fields.value
    const isAsked = (setting: FieldSetting | undefined) => isShown(_mode.personalTalentInfo) && isShown(setting)
    const { talentCategory, subsidyPrice } = tenant.known
    return {
      ...(!isAsked(talentInfo?.category) && { talentCategory }),
      ...(!isAsked(talentInfo?.subsidyPrice) && { subsidyPrice, payablePrice: payable(form.price, subsidyPrice) }),
    }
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
      { ...form, signer: { ...form.signer, ...subsidy(), togetherList: coResidents() } },
      fields.value,
      state.customFields.value,
      former?.renterContractViewDTO,
    )
    const { contractSignerForm } = payload
    return former ? { ...payload, contractSignerForm: withEmptied(contractSignerForm, former.contractSigner) } : payload
  }

  /** What was filled in before is there again. What belongs to its houses is asked for anew. */
  function keepAsLeft(fill = () => {}) {
    term.followHouse(false)
    return settle(() => {
      fill()
      return Promise.all([periods.resume(), rent.refreshDynamic()])
    })
  }

  return {
    ...state,
    isReady,
    keepAsLeft() {
      // What speaks against the tenant wasn't typed, and so isn't kept.
      tenant.screen()
      return keepAsLeft()
    },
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
