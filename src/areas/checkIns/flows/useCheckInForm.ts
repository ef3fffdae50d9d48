import { reactive, ref, shallowRef, watch } from 'vue'
import { getContractFeeBearPercent, type CheckInFee } from '@/areas/fees/api'
import { WHOLE_SHARE } from '@/areas/fees/codes'
import { isDeposit, subjectsOf } from '@/areas/fees/rules/subjects'
import { getOtherExpenses, type HouseEntry } from '@/areas/houses/api/houses'
import { searchContracts, type ContractHouseEntry } from '@/areas/houses/api/links'
import { SearchPurpose } from '@/areas/houses/codes'
import { CertificateKind } from '@/areas/people/codes'
import { verifyIdCard } from '@/areas/people/flows/identity'
import { signedNewAddCheck } from '@/areas/tenantContracts/api/contracts'
import { addDays, later } from '@/areas/billPlan/rules/dates'
import { useLatest } from '@/components/form/useLatest'
import { formatDate, getNowDay } from '@/core/date'
import { listFeeSubjectWithoutRentalFee } from '@/core/api/dictionaries'
import { depositGroup, feeSubjectTag } from '@/core/dictionaries'
import { toast } from '@/core/feedback'
import { isRequired } from '@/core/fieldConfig'
import { isOk, okReply } from '@/core/request'
import { session } from '@/core/session'
import { viewCheckIn, type CheckInPayload, type CheckInRecord } from '../api'
import { fromStayFields, usualFields } from '../rules/fields'
import {
  carriedFees,
  carriedOver,
  contractOf,
  fromRecord,
  fromReservation,
  heldOn,
  moveFees,
  newForm,
  settledBy,
  toPayload,
  withHouseFees,
  type CheckInForm,
} from '../rules/form'
import type { CheckInFormInput } from '../screens'
import { loadCheckInFields, loadStayFields } from './fields'
import { pickReservation } from '@/areas/reservations/flows/pickReservation'
import { update } from '@/core/copy'

export type CheckInMode = 'new' | 'resubmit' | 'changeRoom'
export type CheckInDraft = ReturnType<typeof useCheckInForm>

export interface CheckInStart extends CheckInFormInput {
  deptId?: string
  /** The check-in that is submitted anew, or that moves. */
  checkInId?: string
}

export const listContractsOfHouse = (houseId: string) =>
  searchContracts({ fuzzyKeyword: '', useBiz: SearchPurpose.bill, houseId })

/** A registration with what follows from each change; `CheckInSections` draws it. `isApplied`: it carries out an application. */
export function useCheckInForm(mode: CheckInMode, { isApplied = false } = {}) {
  const fields = shallowRef(usualFields())
  const form = reactive<CheckInForm>(newForm(fields.value, getNowDay()))
  const latest = useLatest<'contracts' | 'shares'>()
  const isReady = ref(false)
  const isHouseFixed = ref(false)
  /** The form was opened for a reservation, which it keeps whatever the house. */
  let isReservedAhead = false
  /** Why nobody can move into the house. */
  const obstacle = ref('')
  /** Whether the house's contracts came. */
  let isLookedUp = false
  /** The day of a move is still paid for in the old room. */
  let left: CheckInRecord | undefined
  const firstDay = () => (left ? addDays(later(getNowDay(), formatDate(left.beginTime)), 1) : getNowDay())

  watch(
    () => ({ beginTime: form.beginTime, endTime: form.endTime }),
    (after, before) => (form.otherFeeList = moveFees(form.otherFeeList, before, after)),
    { flush: 'sync' },
  )

  async function askShares(contractId: string) {
    const ask = async (subject: object) => (await okReply(getContractFeeBearPercent({ contractId, ...subject })))?.data
    const ids = form.otherFeeList.map(fee => fee.feeSubjectId)
    const [rent, ...fees] = await Promise.all([
      ask({ feeSubjectTag: feeSubjectTag.rent }),
      ...ids.map(feeSubjectId => ask({ feeSubjectId })),
    ])
    return { rent, fees: new Map(ids.map((id, index) => [id, fees[index]])) }
  }

  /** The contract that the days go with, also while it is looked up for another of its houses. */
  let datedBy = ''
  function chooseContract({ bizId, beginTime }: ContractHouseEntry) {
    if (bizId === form.contractId) return
    if (bizId !== datedBy) update(form, { endTime: '', beginTime: later(firstDay(), formatDate(beginTime)) })
    form.contractId = bizId
    return latest.run('shares', askShares(bizId), ({ rent, fees }) => {
      form.priceBearPercent = rent ?? form.priceBearPercent
      for (const fee of form.otherFeeList) fee.bearPercent = fees.get(fee.feeSubjectId) ?? fee.bearPercent
    })
  }

  async function askHolders(houseId: string) {
    const reply = await okReply(listContractsOfHouse(houseId))
    const contracts = reply?.data ?? []
    const held = contracts.length ? undefined : (await okReply(signedNewAddCheck({ houseId })))?.data
    return { contracts, isKnown: !!reply, isLivedIn: !!held?.houseCheckIdList?.some(id => id !== form.id) }
  }

  const lookUpContracts = ({ houseId, actualPrice }: HouseEntry) =>
    latest.run('contracts', askHolders(houseId), ({ contracts, isKnown, isLivedIn }) => {
      const open = contracts.filter(({ disabled }) => !disabled)
      form.contracts = contracts
      isLookedUp = isKnown
      // A check-in that is submitted anew may have outlived its contract.
      if (isKnown && !contractOf(form)) update(form, { contractId: '', priceBearPercent: undefined })
      if (isLivedIn) obstacle.value = '所选房源已有入住信息，无法办理入住'
      else if (contracts.length && !open.length) obstacle.value = '所选房源已有租客入住，请在其合同中添加同住人'
      if (!contracts.length) form.price ??= actualPrice
      if (contracts.length === 1 && open[0]) return chooseContract(open[0])
    })

  function setHouse(house: HouseEntry) {
    latest.drop('shares')
    obstacle.value = ''
    datedBy = form.contractId || datedBy
    // The rent of the house before is no proposal for this one.
    if (form.house && form.price === form.house.actualPrice) form.price = undefined
    update(form, { house, contracts: [], contractId: '', priceBearPercent: undefined })
    for (const fee of form.otherFeeList) fee.bearPercent = WHOLE_SHARE
    return lookUpContracts(house)
  }

  /** A house that the user picks may be held by a reservation, which the stay then takes up. */
  async function chooseHouse(house: HouseEntry) {
    const asks = mode === 'new' && !isReservedAhead
    const reservation = asks ? await pickReservation(house.houseId, '入住', '不使用预定，直接入住') : null
    if (reservation === undefined) return
    const holders = setHouse(house)
    if (asks) update(form, reservation ? fromReservation(reservation, form) : { reservationId: undefined })
    await holders
  }

  /** In a room change. An application empties them, for those of the house that it names. */
  async function takeFeesFrom(left: CheckInRecord) {
    const groups = (await okReply(listFeeSubjectWithoutRentalFee()))?.data ?? []
    const deposits = subjectsOf(groups).filter(isDeposit)
    const isHeld = (fee: CheckInFee) =>
      fee.feeSubjectLable === depositGroup || deposits.some(({ id }) => id === fee.feeSubjectId)
    form.otherFeeList = carriedFees(left, form.beginTime, isHeld)
  }

  async function takeFeesOf({ houseId }: HouseEntry) {
    const reply = await getOtherExpenses({ houseId }).catch(() => undefined)
    if (isOk(reply)) form.otherFeeList = withHouseFees(form, reply?.data?.otherExpenses ?? [])
    else toast(reply?.msg || '未能带入房源的其他费用')
  }

  /** False when the saved check-in didn't come. */
  async function begin({ deptId, checkInId, house, reservation }: CheckInStart): Promise<boolean> {
    const [settings, saved] = await Promise.all([
      isApplied ? loadStayFields(deptId).then(fromStayFields) : loadCheckInFields(deptId),
      checkInId ? okReply(viewCheckIn({ id: checkInId })) : undefined,
    ])
    if (checkInId && !saved?.data) return false
    fields.value = settings
    left = mode === 'changeRoom' ? saved?.data : undefined
    update(form, newForm(settings, getNowDay(), session.employee.value), { beginTime: firstDay() })
    if (saved?.data) update(form, (mode === 'resubmit' ? fromRecord : carriedOver)(saved.data, settings))
    if (saved?.data && settings.terms) update(form, settledBy(settings.terms, saved.data))
    else if (left) {
      update(form, heldOn(left, form.beginTime))
      await takeFeesFrom(left)
    }
    if (reservation) update(form, fromReservation(reservation, form))
    isReservedAhead = !!reservation
    const reserved = reservation?.houseId ? { ...reservation, fullAddress: reservation.houseAddress } : undefined
    const given = house ?? reserved
    if (given && isApplied) await takeFeesOf(given)
    if (given) await setHouse(given)
    else if (form.house) await lookUpContracts(form.house)
    isHouseFixed.value = !!form.house
    return (isReady.value = true)
  }

  /** Waits for what is still being asked, and answers the request unless `check` objects. */
  async function finish(check: () => boolean): Promise<CheckInPayload | undefined> {
    await latest.settled()
    if (form.house && !isLookedUp) {
      await lookUpContracts(form.house)
      if (isLookedUp && form.contracts.length) toast('已载入房源的合同，请核对后再提交')
      if (!isLookedUp || form.contracts.length) return undefined
    }
    if (!check()) return undefined
    const payload = toPayload(form, getNowDay())
    const { idType, idNo } = payload
    const { terms, checkInInfo } = fields.value
    const isAsked = terms && isRequired(checkInInfo.idNo) && Number(idType) === CertificateKind.identityCard
    if (isAsked && !(await verifyIdCard(idNo))) return undefined
    return payload
  }

  return { mode, isApplied, form, fields, isReady, isHouseFixed, obstacle, begin, chooseHouse, chooseContract, finish }
}
