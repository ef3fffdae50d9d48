/*
 * Answers where a company's projects lie in a city and how well they are let. projectsIn joins
 * each project with its community's position and its lettable rooms; the handler then returns a
 * point for each project or, on the district level, one for each group.
 */
import { getProjectDistribution, type ProjectPoint } from '@/areas/maps/api'
import { MapLayer, ProjectPointType } from '@/areas/maps/codes'
import { answer, type Context } from '../../context'
import { groupBy } from '../houses/boards'
import { figuresOf } from '../houses/figures'
import { communityOf, isLettable } from '../houses/rooms'
import { is } from '../../queries'
import { middle } from './middle'

/** The company's projects in a city, each with the rooms that its board counts. */
function projectsIn({ store, me }: Context, cityId: string) {
  const { tenantId } = me.enterprise
  const rooms = store.houses.rooms.by('tenant', tenantId).filter(isLettable)
  return store.houses.projects
    .by('tenant', tenantId)
    .map(project => ({ ...communityOf(store, project), id: project.id, name: project.name }))
    .filter(project => project.cityId === cityId)
    .map(project => ({ ...project, rooms: rooms.filter(({ home }) => home.projectId === project.id) }))
}

type Placed = ReturnType<typeof projectsIn>

/**
 * count is the number of projects and houseCount that of their rooms; a single project is passed
 * as a list of one and counts as 1.
 */
const totalsOf = (projects: Placed) => ({
  count: projects.length,
  houseCount: projects.reduce((sum, { rooms }) => sum + rooms.length, 0),
})

export const projectMapHandlers = [
  answer(getProjectDistribution, ({ cityId, areaId, layerLevel }, context): ProjectPoint[] => {
    const projects = projectsIn(context, cityId).filter(project => is(areaId, project.areaId))
    if (Number(layerLevel) === MapLayer.districts) {
      return groupBy(projects, project => project.areaId).map(own => {
        const { areaId: id, areaName } = own[0]!
        return { id, type: ProjectPointType.district, name: areaName, areaName, ...middle(own), ...totalsOf(own) }
      })
    }
    return projects.map(project => {
      const { id, name, areaName, lat, lng, rooms } = project
      // parseFloat stops at the percent sign, so '87.5%' becomes 87.5.
      const rentRate = parseFloat(figuresOf(context.store, rooms).rentRate)
      return { id, type: ProjectPointType.project, name, areaName, lat, lng, rentRate, ...totalsOf([project]) }
    })
  }),
]
