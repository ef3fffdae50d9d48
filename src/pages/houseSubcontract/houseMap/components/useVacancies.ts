import { computed } from 'vue'
import type { HouseRow } from '@/areas/houses/api/board'
import { HouseType, InventoryLayout } from '@/areas/houses/codes'
import { openHouseDetail } from '@/areas/houses/flows/houseDetail'
import { isCentralized } from '@/areas/houses/rules/identity'
import { diagramVacantHouseQuick, listVacantHouseQuick, type VacancyGroup, type VacancyQuery } from '@/areas/maps/api'
import { Vacancy, VacancyLayout } from '@/areas/maps/codes'
import { roomsOf } from '@/areas/maps/rules/vacantRoom'
import { useFigures } from '@/components/list/useFigures'
import { usePagedList } from '@/components/list/usePagedList'
import { okReply, type Envelope, type PageQuery } from '@/core/request'
import type { VacancyFilters } from './useVacancyFilters'

/** How many rooms there are, and how many for each `Vacancy`: the length of its own list, where that has come. */
async function countStates(query: VacancyQuery): Promise<Envelope<(number | undefined)[]>> {
  const counts = ['' as const, ...Object.values(Vacancy)].map(async statusList => {
    const page = { ...query, statusList, current: 1, size: 1 }
    const found = (await okReply(listVacantHouseQuick(page, { silent: statusList !== '' })))?.data
    // Of one room each, there are as many pages as rooms, and every list tells its pages.
    return found?.total ?? found?.pages
  })
  return { code: 200, data: await Promise.all(counts) }
}

/** The vacant rooms in both views, with their counts. Only the view on the screen asks. */
export function useVacancies(choice: VacancyFilters) {
  const isByArea = computed(() => choice.layout === VacancyLayout.byArea)
  const isOfProjects = computed(() => choice.houseTypes.includes(HouseType.centralized))
  const whileShown = (layout: VacancyLayout) => ({
    get query() {
      return choice.query
    },
    get isReady() {
      return choice.isReady && choice.layout === layout
    },
  })

  const rows = usePagedList({
    fetch: page => listVacantHouseQuick({ ...choice.query, ...page }),
    restartOn: whileShown(VacancyLayout.list),
    idField: 'houseId',
  })
  const groups = usePagedList({
    fetch({ groupId, ...page }: PageQuery & { groupId?: string }) {
      const group = { [isOfProjects.value ? 'buildingProjectId' : 'communityId']: groupId }
      return diagramVacantHouseQuick({ ...choice.query, ...group, ...page })
    },
    restartOn: whileShown(VacancyLayout.byArea),
    size: 5,
    idField: 'groupId',
  })
  const { figures } = useFigures(() => choice.query, countStates, { statusList: '' })

  async function openRoom(room: HouseRow, group?: VacancyGroup): Promise<void> {
    await openHouseDetail(room, {
      pageType: InventoryLayout.byHouse,
      houseType: isCentralized(room) ? undefined : HouseType.whole,
      isCooperation: room.isCooperation,
      fromPage: 'vacantSearch',
      houseCannotView: true,
    })
    await (group ? groups.refreshRow(group.groupId) : rows.refreshRow(room.houseId))
  }

  return {
    isByArea,
    rows,
    groups,
    figures,
    openRoom,
    /** The rooms that have been loaded into the view on the screen. */
    listed: () => (isByArea.value ? groups.rows.flatMap(roomsOf) : rows.rows),
    reload: () => (isByArea.value ? groups : rows).reload(),
  }
}
