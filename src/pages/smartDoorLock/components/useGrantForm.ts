import { flag } from '@/core/number'
import { computed, reactive, watch } from 'vue'
import { Brand } from '@/areas/devices/rules/brands'
import { HouseType } from '@/areas/houses/codes'
import { nameOfRoom } from '@/areas/houses/rules/identity'
import { sakuraPreAdd, type Grant, type SakuraPreCheck } from '@/areas/locks/api/authorizations'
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
  sakuraRefusal,
  toggleMethod,
  type Occupant,
  type OpenMethod,
} from '@/areas/locks/rules/grant'
import { deletionWarning } from '@/areas/locks/rules/abilities'
import { doorName, flagsOf, isGen2, MAIN_DOOR } from '@/areas/locks/rules/locks'
import { proposeFrom, useChoices } from '@/components/form/useChoices'
import { useKeptDraft } from '@/components/form/useDraft'
import { useForm } from '@/components/form/useForm'
import { useLookup } from '@/components/form/useLookup'
import { useRecord } from '@/components/frame/useRecord'
import type { FileRecord } from '@/core/api/files'
import { update } from '@/core/copy'
import { getDayStartTimestamp, startOfHour } from '@/core/date'
import { toast } from '@/core/feedback'
import { useScreen } from '@/core/navigation'
import { isValidPhone } from '@/core/phone'
import { isOk, type Envelope } from '@/core/request'
import { useHolder, type Person, type PickedHolder } from './useHolder'

/** The doors that can be chosen; of a single lock also the lock itself. */
interface Site {
  doors: HouseDoorLock[]
  lock?: DoorLockView
}

/** Filled in by people alone. */
interface Plain {
  authType: AuthType
  usageLimit: UsageLimit
  comment: string
  isSendNotify: 0 | 1
  doorLockIdList: string[]
  methods: OpenMethod[]
  /** Ways that stay off for this purpose, whatever doors are chosen. */
  takenOff: OpenMethod[]
  isFromPhoto: boolean
  photos: FileRecord[]
  /** Taken from a list, in place of the first on it. */
  picked?: PickedHolder
}

interface Period {
  startTime?: number
  endTime?: number
}

export type GrantForm = ReturnType<typeof useGrantForm>

/** The form of a new authorization: its doors, its ways of opening, and whom and when it proposes for each purpose. */
export function useGrantForm() {
  const { query } = useScreen<'pages/smartDoorLock/addAuthorization'>()
  const isShared = Number(query.houseType) === HouseType.shared

  const chosen = reactive<Plain & Partial<Person & Period>>({
    authType: AuthType.viewing,
    usageLimit: UsageLimit.untilEnd,
    comment: '',
    isSendNotify: flag(true),
    doorLockIdList: [],
    methods: ['password'],
    takenOff: [],
    isFromPhoto: false,
    photos: [],
  })
  const restore = useKeptDraft(`authorization/${query.id ?? query.housePid}/${query.houseId}`, chosen)
  const { form, release } = useChoices<Plain, Person & Period>(
    chosen,
    {
      ...proposeFrom(['personName', 'personPhone'], () => holder.value),
      ...proposeFrom(['startTime', 'endTime'], () => period.value),
    },
    {
      together: [['personName', 'personPhone']],
      isFixed: field => isPeriodFixed.value && (field === 'startTime' || field === 'endTime'),
    },
  )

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
    // Of the doors of a project's suite only the names are told, and the only door of a house leads to it.
    const leadsHere = ({ roomName }: HouseDoorLock) => data?.length === 1 || roomName === query.roomName
    const doors = data?.map(door => ({
      ...door,
      ...(door.doorLock && { ...door.doorLock, doorLockId: door.doorLock.id }),
      houseId: door.doorLock?.houseId || door.houseId || (leadsHere(door) ? query.houseId : ''),
      roomName: isShared ? nameOfRoom(door.roomName) : door.roomName,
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

  const proposeMethods = () =>
    void (form.methods = defaultMethods(offer.value).filter(method => !form.takenOff.includes(method)))

  function resetMethods() {
    proposeMethods()
    form.usageLimit = UsageLimit.untilEnd
  }

  watch(
    () => !!site.data,
    () => {
      const { doors } = site.data!
      // The other rooms are other people's homes.
      const isOnTheWay = ({ houseId, roomName }: HouseDoorLock) =>
        query.id || roomName === MAIN_DOOR || [query.houseId, query.housePid].includes(houseId)
      form.doorLockIdList = doors.filter(isOnTheWay).flatMap(door => door.doorLockId || [])
      resetMethods()
      restore()
    },
    { once: true },
  )

  const isForOccupant = () => form.authType === AuthType.checkIn

  /** The house whose occupants are meant; none while the doors of several rooms are chosen. */
  const homeId = computed(() => {
    if (query.id || query.houseId === query.housePid) return query.houseId
    return chosenDoors.value.length === 1 ? chosenDoors.value[0]!.houseId : undefined
  })
  /** A room's key often comes with that of the main door. */
  const room = computed(() => chosenDoors.value.find(({ roomName }) => roomName !== MAIN_DOOR))
  const { handlers, holder } = useHolder(form, query, homeId)

  /** Whoever is named in place of the proposed one doesn't have their phone, to which the password would go. */
  const personName = computed({
    get: () => form.personName,
    set(name) {
      const { personName, personPhone } = holder.value
      if (name === personName && !form.personPhone) return release('personName')
      const wasTheirs = form.personName === personName && form.personPhone === personPhone
      form.personName = name
      if (wasTheirs && name !== personName) form.personPhone = ''
    },
  })

  /** A Sakura lock is asked about whoever is to live there, and fixes the period. */
  const asksSakura = () => lock.value?.brand === Brand.sakura && isForOccupant() && isValidPhone(form.personPhone)
  const checked = useLookup(
    () => (asksSakura() ? form.personPhone : ''),
    (personPhone, options) =>
      personPhone
        ? sakuraPreAdd({ doorLockId: lock.value!.id, houseId: query.houseId, personPhone }, options)
        : undefined,
  )
  const preCheck = computed((): SakuraPreCheck | undefined => checked.value && (checked.value.data ?? {}))
  /** A check that was refused, or tells no period, leaves it to be chosen. */
  const isPeriodFixed = computed(
    (): boolean => !!preCheck.value?.startTime && !!preCheck.value.endTime && !sakuraRefusal(preCheck.value),
  )
  const period = computed((): Period =>
    isPeriodFixed.value ? preCheck.value! : { startTime: startOfHour(), ...holder.value },
  )
  watch(preCheck, check => sakuraRefusal(check) && toast(sakuraRefusal(check)))

  function takeOccupant(occupant: Occupant) {
    // A whole flat lists whoever lives in any of its rooms.
    const isFlat = query.houseId === query.housePid
    const door = isFlat ? chosenDoors.value.find(({ houseId }) => houseId === occupant.houseId) : room.value
    form.picked = { ...holderOf(occupant, form.startTime ?? getDayStartTimestamp()), doorLockId: door?.doorLockId }
    release('personName')
  }

  function takeHandler(handler: Person) {
    form.picked = handler
    release('personName')
  }

  function chooseType(authType: AuthType) {
    update(form, { authType, picked: undefined, takenOff: [] })
    resetMethods()
  }

  function toggleDoor({ doorLockId }: HouseDoorLock) {
    if (!doorLockId) return
    const others = form.doorLockIdList.filter(id => id !== doorLockId)
    form.doorLockIdList = others.length < form.doorLockIdList.length ? others : [...others, doorLockId]
    proposeMethods()
  }

  function chooseMethod(method: OpenMethod) {
    // Only what is collected at the lock may be without an end.
    if (!isCollected(method)) form.usageLimit = UsageLimit.untilEnd
    form.methods = toggleMethod(form.methods, method)
    const others = form.takenOff.filter(other => other !== method)
    form.takenOff = form.methods.includes(method) ? others : [...others, method]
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
      test: ({ personPhone }) => !personPhone || isValidPhone(personPhone),
    },
    { field: 'personPhone', message: '正在核对入住信息，请稍候', test: () => !asksSakura() || !!preCheck.value },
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

  /** As it is sent. */
  function grant(): Grant {
    const { authType, personName, personPhone, comment, startTime = 0 } = form
    const bizId = (isForOccupant() && holder.value.bizId) || ''
    const write = (time: number) => (isPeriodFixed.value ? new Date(time).toISOString() : time)
    const endTime = isLimited() && form.endTime ? write(form.endTime) : undefined
    return { authType, personName, personPhone, comment, bizId, startTime: write(startTime), endTime }
  }

  return {
    form,
    personName,
    site,
    gen2Lock,
    chosenDoors,
    offered: computed(() => offeredMethods(offer.value)),
    deletionWarning: computed(() => deletionWarning(offer.value.brands)),
    collected,
    usesPhoto,
    handlers,
    homeId,
    room,
    isPeriodFixed,
    chooseType,
    chooseMethod,
    takeOccupant,
    takeHandler,
    toggleDoor,
    check,
    grant,
  }
}
