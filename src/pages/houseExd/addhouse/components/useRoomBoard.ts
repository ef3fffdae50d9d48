/*
 * Loads the buildings of a project with the floor plan of one of them, and sends the changes made
 * to its rooms. `load` chooses the building, `useRecord` keeps the result, and the shown floor is
 * derived from that and `floorNumber`. Most changes go through `send`, which reloads after a
 * success; each load also drops ticks whose rooms are gone. Ticked rooms are of one level at a
 * time, because a batch is sent with a single level. Actions on a floor or building may run only
 * once one is loaded.
 */
import { computed, reactive, ref } from 'vue'
import {
  addBuildingHouseRoom,
  batchDelete,
  deleteFloor,
  houseBatchEnableDisable,
  isSaveEntranceGuard,
  listFloorRoomForMultiBuilding,
  listSimpleByProjectId,
  type Building,
  type FloorPlan,
  type PlanRoom,
  type PlanSuite,
} from '@/areas/houses/api/projects'
import { OpenOrClose, RoomLevel } from '@/areas/houses/codes'
import { showBoard } from '@/areas/houses/flows/board'
import { floorText, parseFloor } from '@/areas/houses/rules/roomNumbers'
import { useSubmit } from '@/components/form/useSubmit'
import { useRecord } from '@/components/frame/useRecord'
import { confirm } from '@/components/overlay/dialogs'
import { toast, withLoading } from '@/core/feedback'
import { open } from '@/core/navigation'
import { isOk, okReply, type Envelope } from '@/core/request'

/**
 * These words are shown as well as compared: they go into the question and the success message.
 */
type BatchAction = '启用' | '禁用' | '删除'

const mixed = (chosen: string) => `子间不可和合租公区、整租房源一同配置，请分开配置。您当前已选择了${chosen}`

/** The rooms of a project, one building and one floor at a time, and what is done with those that are ticked. */
export function useRoomBoard(buildingProjectId: string, firstBuildingId = '') {
  const buildingId = ref(firstBuildingId)
  /** The floor that is shown, if there is one of that number. A building opens above its basement. */
  const floorNumber = ref<number | undefined>(1)
  /** It holds across the floors of a building. */
  const chosen = ref<{ id: string; name: string; typeName?: string; level: RoomLevel }[]>([])
  // The first one speaks for all, since `toggle` refuses to mix levels.
  const level = computed(() => chosen.value[0]?.level)

  // The requests run in turn, as the plan needs a building. A failure of either comes back without
  // data; a project without buildings is a success with an empty list and no plan.
  async function load(): Promise<Envelope<{ buildings: Building[]; building?: Building; plan?: FloorPlan }>> {
    const { data: buildings = [], ...reply } = await listSimpleByProjectId({ id: buildingProjectId })
    if (!isOk(reply)) return reply
    // An id that isn't in the list, such as that of a deleted building, falls back to the first
    // one. `buildingId` keeps the old value, so the building really shown is the one in the
    // record.
    const building = buildings.find(({ id }) => id === buildingId.value) ?? buildings[0]
    if (!building) return { ...reply, data: { buildings } }
    const { data: plan, ...planReply } = await listFloorRoomForMultiBuilding({
      buildingProjectId,
      buildingInfoId: building.id,
    })
    return { ...planReply, data: plan && { buildings, building, plan } }
  }

  const isGuarded = ref(false)
  const record = useRecord(load, ({ building, plan }) => {
    // Rooms and the sub-rooms within them are both gathered, since ticks may be of either level.
    const rooms = plan?.floorList.flatMap(({ roomList }) => roomList.flatMap(room => [room, ...room.roomList])) ?? []
    chosen.value = chosen.value.filter(({ id }) => rooms.some(room => room.id === id))
    isGuarded.value = building?.isHasEntranceGuard === 1
  })
  const floors = computed(() => record.data?.plan?.floorList ?? [])
  // With `floorNumber` 1 and floors listed as 3 and 4, floor 3 is shown. It is undefined only when
  // there are no floors.
  const floor = computed(() => floors.value.find(one => one.floor === floorNumber.value) ?? floors.value[0])
  const place = () => ({ buildingProjectId, buildingInfoId: record.data!.building!.id })

  function showBuilding(id: string) {
    // Both values are set before the reload, because `load` reads `buildingId` when it runs.
    buildingId.value = id
    floorNumber.value = 1
    void withLoading(record.reload())
  }

  const has = ({ id }: PlanRoom) => chosen.value.some(room => room.id === id)
  // `every` is true for an empty list, so the length is tested first: a floor without rooms never
  // counts as ticked.
  const isFloorChosen = computed(() => Boolean(floor.value?.roomList.length) && floor.value!.roomList.every(has))

  /** Ticks the rooms, or takes them out when all of them are ticked. `suite` is the one that they lie in. */
  function toggle(rooms: readonly (PlanRoom & Pick<PlanSuite, 'roomTypeName'>)[], suite?: PlanSuite) {
    const wanted = suite ? RoomLevel.subRooms : RoomLevel.rooms
    // The message names the kind already ticked, which is the opposite of the one just pressed.
    if (level.value && level.value !== wanted) return toast(mixed(suite ? '公区/整租间' : '子间'))
    const added = rooms
      .filter(room => !has(room))
      .map(({ id, roomName, roomTypeName: typeName }) => ({
        id,
        name: suite ? `${suite.roomName}-${roomName}` : roomName,
        typeName,
        level: wanted,
      }))
    // With A ticked and B not, pressing both adds B; pressing them again finds nothing to add and
    // takes out both.
    chosen.value = added.length
      ? [...chosen.value, ...added]
      : chosen.value.filter(({ id }) => !rooms.some(room => room.id === id))
  }

  /** Sends a change and shows what became of it. */
  async function send(request: Promise<Envelope>, done: string): Promise<boolean> {
    // A failed request leaves the board as it was. After a success the promise waits for the
    // reload, so the new plan is there when it gives true.
    if (!(await okReply(request))) return false
    toast(done)
    await record.reload()
    return true
  }
  // The request comes as a function, so that it isn't sent before this handler runs.
  const { submit: change } = useSubmit(
    async (request: () => Promise<Envelope>, done: string) => void (await withLoading(send(request(), done))),
  )

  async function applyToChosen(action: BatchAction) {
    if (!level.value) return toast('请选择房间')
    const rooms = { idList: chosen.value.map(({ id }) => id), level: level.value }
    const isDone = await confirm({
      title: `确定${action}所选的${rooms.idList.length}个房间吗？`,
      tips: chosen.value.map(({ name }) => name).join('、'),
      danger: action !== '启用' && action,
      submit: () =>
        action === '删除'
          ? send(batchDelete(rooms), '操作成功')
          : send(
              houseBatchEnableDisable({ ...rooms, op: action === '启用' ? OpenOrClose.open : OpenOrClose.close }),
              `${action}成功`,
            ),
    })
    // Enabled or disabled rooms are still in the plan and outlast the reload, so their ticks are
    // cleared here.
    if (isDone) chosen.value = []
  }

  async function configure() {
    if (!level.value) return toast('请选择房间')
    // The ticks stay when that screen gives nothing back, and the user can go on from the same
    // choice.
    if (await open('pages/houseExd/addhouse/single-config', { buildingProjectId, level: level.value }, chosen.value))
      chosen.value = []
  }

  function removeFloor() {
    const { floor: number } = floor.value!
    // The last floor takes its building along, and the last building its project. One floor in one
    // of two buildings warns of the 楼栋单元, one floor in a sole building of the 项目.
    const isLast = floors.value.length === 1
    const isProjectsLast = isLast && record.data!.buildings.length === 1
    const whole = isProjectsLast ? '项目' : '楼栋单元'
    void confirm({
      icon: 'warning',
      title: `确定要删除「${floorText(number)}F」吗?`,
      tips: isLast
        ? `本楼层为该${whole}下最后一个楼层，删除后将会同步删除该${whole}`
        : '删除楼层也会同步删除该楼层下的所有房间',
      danger: '删除',
      async submit() {
        const request = deleteFloor({ ...place(), floor: number })
        if (!isProjectsLast) return send(request, '删除成功')
        // With the project gone there is nothing to reload, so this bypasses `send` and moves on
        // to the board.
        if (!(await okReply(request))) return false
        toast('删除成功')
        showBoard()
        return true
      },
    })
  }

  async function guard(isOn: boolean) {
    if (!(await okReply(isSaveEntranceGuard({ id: place().buildingInfoId, isHasEntranceGuard: isOn ? 1 : 0 })))) return
    // Set only after the reply is good, so a failure leaves the switch as it was. No reload is
    // needed for it.
    isGuarded.value = isOn
    toast('操作成功')
  }

  /** Adds a floor or renames one, and then shows it. */
  async function nameFloor(known?: { originalFloor: number; roomQuantity: number }) {
    const name = await open('pages/houseExd/index/addFloor', { ...place(), ...known })
    if (name) floorNumber.value = parseFloor(name)
  }

  const ofFloor = {
    addFloor: () => nameFloor(),
    editFloor: () => nameFloor({ originalFloor: floor.value!.floor, roomQuantity: floor.value!.roomList.length }),
    removeFloor,
    addRoom: () => change(() => addBuildingHouseRoom({ ...place(), floorNo: floor.value!.floor }), '添加成功'),
    enableFloor() {
      // Only the floor's own rooms are sent, not the sub-rooms within them, which matches the
      // level given below.
      const idList = floor.value!.roomList.map(({ id }) => id)
      return change(
        () => houseBatchEnableDisable({ idList, level: RoomLevel.rooms, op: OpenOrClose.open }),
        '本层启用成功',
      )
    },
  }
  const selection = { chosen, isFloorChosen, has, toggle, applyToChosen, configure }
  // `reactive` unwraps the refs: `board.floor` reads without `.value`, and setting
  // `board.floorNumber` sets the ref above.
  return {
    record,
    board: reactive({ floors, floor, floorNumber, isGuarded, guard, showBuilding, change, ...ofFloor, ...selection }),
  }
}
