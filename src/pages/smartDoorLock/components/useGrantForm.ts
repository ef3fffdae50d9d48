import { flag } from '@/core/number'
import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { Brand } from '@/areas/devices/rules/brands'
import { HouseType } from '@/areas/houses/codes'
import {
  getHouseCurrentRenter,
  listOrderHandlers,
  sakuraPreAdd,
  type Grant,
  type SakuraPreCheck,
} from '@/areas/locks/api/authorizations'
import {
  listCentralizedHouseDoorLocks,
  listHouseDoorLocks,
  viewDoorLock,
  type DoorLockView,
  type HouseDoorLock,
} from '@/areas/locks/api/locks'
import { AuthType, UsageLimit } from '@/areas/locks/codes'
import {
  defaultMethods,
  holderOf,
  isCollected,
  offeredMethods,
  orderKinds,
  renterAsOccupant,
  sakuraRefusal,
  toggleMethod,
  type Occupant,
  type OpenMethod,
} from '@/areas/locks/rules/grant'
import { lockCan } from '@/areas/locks/rules/abilities'
import { doorName, flagsOf, isGen2, MAIN_DOOR } from '@/areas/locks/rules/locks'
import { useForm } from '@/components/form/useForm'
import { useRecord } from '@/components/frame/useRecord'
import type { FileRecord } from '@/core/api/files'
import { update } from '@/core/copy'
import { getDayStartTimestamp, startOfHour } from '@/core/date'
import { toast } from '@/core/feedback'
import { useScreen } from '@/core/navigation'
import { isGoodPhone, isValidPhone } from '@/core/phone'
import { isOk, okReply, type Envelope } from '@/core/request'
import { session } from '@/core/session'

/** The doors that can be chosen; of a single lock also the lock itself. */
interface Site {
  doors: HouseDoorLock[]
  lock?: DoorLockView
}

interface Person {
  personName: string
  personPhone: string
}

const myself = (): Person => ({
  personName: session.employee.value?.name ?? '',
  personPhone: session.employee.value?.phone ?? '',
})

export type GrantForm = ReturnType<typeof useGrantForm>

/** The form of a new authorization: its doors, its ways of opening, and whom and when it proposes for each purpose. */
export function useGrantForm() {
  const { query } = useScreen<'pages/smartDoorLock/addAuthorization'>()
  const isShared = Number(query.houseType) === HouseType.shared

  const form = reactive({
    ...myself(),
    authType: AuthType.viewing as AuthType,
    bizId: '',
    startTime: startOfHour() as number | undefined,
    endTime: undefined as number | undefined,
    usageLimit: UsageLimit.untilEnd as UsageLimit,
    comment: '',
    isSendNotify: flag(true),
    doorLockIdList: [] as string[],
    methods: ['password'] as OpenMethod[],
    isFromPhoto: false,
    photos: [] as FileRecord[],
  })

  async function loadSite(): Promise<Envelope<Site>> {
    if (query.id) {
      const { data: lock, ...reply } = await viewDoorLock({ id: query.id })
      if (!isOk(reply) || !lock) return reply
      const { houseId, id: doorLockId, brand } = lock
      const door = { houseId, doorLockId, brand, roomName: doorName(lock), isBindDoorLock: flag(true), houseStatus: 0 }
      return { ...reply, data: { lock, doors: [door] } }
    }
    const { data, ...reply } = await (isShared ? listHouseDoorLocks : listCentralizedHouseDoorLocks)({
      id: query.housePid,
    })
    const doors = data?.map(door => ({
      ...door,
      ...(door.doorLock && { ...door.doorLock, doorLockId: door.doorLock.id }),
      roomName: isShared && door.roomName !== MAIN_DOOR ? `${door.roomName}间` : door.roomName,
    }))
    return { ...reply, data: doors && { doors } }
  }
  const site = useRecord(loadSite)
  const lock = computed(() => site.data?.lock)
  const chosenDoors = computed(
    () => site.data?.doors.filter(door => form.doorLockIdList.includes(door.doorLockId ?? '')) ?? [],
  )
  /** The single lock that the app can talk to itself. */
  const gen2Lock = computed(() => (lock.value && isGen2(lock.value) ? lock.value : undefined))

  const offer = computed(() => ({
    brands: chosenDoors.value.flatMap(door => door.brand ?? []),
    authType: form.authType,
    lockType: lock.value?.type,
    flags: gen2Lock.value && flagsOf(gen2Lock.value),
  }))
  const collected = computed(() => form.methods.find(isCollected))
  const usesPhoto = computed(() => collected.value === 'lumioFace' && form.isFromPhoto)

  function resetMethods() {
    form.methods = defaultMethods(offer.value)
    form.usageLimit = UsageLimit.untilEnd
  }

  watch(
    () => !!site.data,
    () => {
      const isOnTheWay = ({ houseId, roomName }: HouseDoorLock) => houseId === query.houseId || roomName === MAIN_DOOR
      const doors = site.data!.doors.filter(door => query.id || !isShared || isOnTheWay(door))
      form.doorLockIdList = doors.flatMap(door => door.doorLockId || [])
      resetMethods()
    },
    { once: true },
  )

  // Whom, and when

  /** Those who have work of the chosen kind to do in the house. */
  const handlers = shallowRef<Person[]>([])
  /** A Sakura lock's own say about a check-in; it fixes the period. */
  const preCheck = shallowRef<SakuraPreCheck>()
  /** Counts the proposals: a late answer to an earlier one changes nothing. */
  let proposal = 0
  const isProposing = ref(false)

  /** The house whose occupants are meant; none while the doors of several rooms are chosen. */
  const homeId = computed(() => {
    if (query.id || query.houseId === query.housePid) return query.houseId
    return chosenDoors.value.length === 1 ? chosenDoors.value[0]!.houseId : undefined
  })

  /** With `keepsOthers` undefined for a house without a renter, so that whoever was typed in stays. */
  async function renterProposal(keepsOthers = false) {
    if (!homeId.value)
      return { personName: '', personPhone: '', bizId: '', startTime: startOfHour(), endTime: undefined }
    const isRoom = !query.id && query.houseId !== query.housePid
    const renter = (await okReply(getHouseCurrentRenter({ id: homeId.value })))?.data
    if (keepsOthers && !isRoom && !renter) return undefined
    return holderOf(renterAsOccupant(renter), isRoom ? Date.now() : getDayStartTimestamp())
  }

  const asksSakura = () => lock.value?.brand === Brand.sakura && form.authType === AuthType.checkIn

  async function askSakura(): Promise<SakuraPreCheck | undefined> {
    const { personPhone } = form
    if (!lock.value || !asksSakura() || !personPhone) return undefined
    const reply = await okReply(sakuraPreAdd({ doorLockId: lock.value.id, houseId: query.houseId, personPhone }))
    return reply?.data ?? {}
  }

  async function applySakura(mine = ++proposal): Promise<void> {
    const check = await askSakura()
    if (mine !== proposal) return
    preCheck.value = check
    if (!check) return
    if (sakuraRefusal(check)) toast(sakuraRefusal(check))
    else update(form, { startTime: check.startTime, endTime: check.endTime })
  }

  async function findHandlers(): Promise<Person[]> {
    const kind = orderKinds[form.authType as keyof typeof orderKinds]
    const found = kind && (await okReply(listOrderHandlers[kind]({ id: query.houseId })))?.data
    return (found ?? []).map(({ handlerName, handlerPhone }) => ({
      personName: handlerName,
      personPhone: handlerPhone,
    }))
  }

  async function propose({ isRenter = form.authType === AuthType.checkIn, keepsPeriod = false } = {}): Promise<void> {
    const mine = ++proposal
    isProposing.value = true
    preCheck.value = undefined
    if (!isRenter)
      update(form, myself(), { bizId: '' }, keepsPeriod ? {} : { startTime: startOfHour(), endTime: undefined })
    const [renter, found] = await Promise.all([isRenter ? renterProposal(keepsPeriod) : undefined, findHandlers()])
    if (mine !== proposal) return
    isProposing.value = false
    handlers.value = found
    update(form, renter ?? found[0])
    await applySakura(mine)
  }

  watch(
    () => form.personPhone,
    phone => !isProposing.value && asksSakura() && (!phone || isValidPhone(phone)) && applySakura(),
  )

  function takeOccupant(occupant: Occupant) {
    const { startTime, endTime, ...person } = holderOf(occupant, form.startTime ?? getDayStartTimestamp())
    update(form, person, !isPeriodFixed.value && { startTime, endTime })
  }

  function chooseType(authType: AuthType) {
    form.authType = authType
    resetMethods()
    void propose()
  }

  function toggleDoor({ doorLockId }: HouseDoorLock) {
    if (!doorLockId) return
    const others = form.doorLockIdList.filter(id => id !== doorLockId)
    form.doorLockIdList = others.length < form.doorLockIdList.length ? others : [...others, doorLockId]
    resetMethods()
    void propose({ keepsPeriod: true })
  }

  /** Whoever was typed in stays. */
  async function takePeriod() {
    const mine = proposal
    const renter = await renterProposal()
    if (mine === proposal && renter) update(form, { startTime: renter.startTime, endTime: renter.endTime })
  }

  function chooseMethod(method: OpenMethod) {
    // Only what is collected at the lock may be without an end.
    if (!isCollected(method) && form.usageLimit === UsageLimit.openEnded) {
      form.usageLimit = UsageLimit.untilEnd
      void (form.authType === AuthType.checkIn ? propose() : takePeriod())
    }
    form.methods = toggleMethod(form.methods, method)
  }

  const isLimited = () => form.usageLimit === UsageLimit.untilEnd
  const { check } = useForm(form, () => [
    { field: 'doorLockIdList', message: '请选择授权房间' },
    { field: 'authType', message: '请选择授权类型!' },
    { field: 'personName', message: '请输入被授权人姓名!' },
    { field: 'personPhone', message: '请输入被授权人手机号!', when: () => usesPhoto.value && form.photos.length > 0 },
    {
      field: 'personPhone',
      message: '请输入正确的手机号!',
      test: ({ personPhone }) => !personPhone || isGoodPhone(personPhone),
    },
    { field: 'personPhone', message: sakuraRefusal(preCheck.value), test: () => !sakuraRefusal(preCheck.value) },
    { field: 'startTime', message: '请输入授权开始时间!' },
    { field: 'endTime', message: '请输入授权结束时间!', when: isLimited },
    {
      field: 'endTime',
      message: '授权结束时间须晚于开始时间和当前时间',
      when: isLimited,
      test: ({ startTime = 0, endTime = Infinity }) => endTime > Math.max(startTime, Date.now()),
    },
    { field: 'methods', message: '请选择授权开门方式!' },
  ])

  const isPeriodFixed = computed(() => !!preCheck.value && !sakuraRefusal(preCheck.value))

  /** As it is sent. */
  function grant(): Grant {
    const { authType, personName, personPhone, comment, bizId, startTime = 0 } = form
    const write = (time: number) => (isPeriodFixed.value ? new Date(time).toISOString() : time)
    const endTime = isLimited() && form.endTime ? write(form.endTime) : undefined
    return { authType, personName, personPhone, comment, bizId, startTime: write(startTime), endTime }
  }

  return {
    form,
    site,
    gen2Lock,
    chosenDoors,
    offered: computed(() => offeredMethods(offer.value)),
    deletesAtTheDoor: computed(() => offer.value.brands.some(brand => lockCan(brand, 'deletesAtTheDoor'))),
    collected,
    usesPhoto,
    handlers,
    isPeriodFixed,
    chooseType,
    chooseMethod,
    takeOccupant,
    toggleDoor,
    check,
    grant,
  }
}
