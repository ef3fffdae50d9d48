import type { Project } from '../api/projects'
import type { HouseCriteria } from '../api/board'

/** A project that a board is narrowed to; without buildings it counts as a whole. */
export interface ChosenProject {
  buildingProjectId: string
  name: string
  buildingInfoId: readonly string[]
}

type Choice = readonly ChosenProject[]

const find = (choice: Choice, { id }: Project) => choice.find(chosen => chosen.buildingProjectId === id)
const without = (choice: Choice, { id }: Project) => choice.filter(chosen => chosen.buildingProjectId !== id)
const buildingIds = ({ buildingInfoList = [] }: Project) => buildingInfoList.map(({ id }) => id)

/** As lists of houses are narrowed by it. */
export const toCriterion = (choice: Choice): NonNullable<HouseCriteria['buildProjectList']> =>
  choice.map(({ buildingProjectId, buildingInfoId }) => ({ buildingProjectId, buildingInfoId: [...buildingInfoId] }))

/** The buildings of the project that are ticked. */
export function chosenBuildings(choice: Choice, project: Project): readonly string[] {
  const chosen = find(choice, project)
  if (!chosen) return []
  return chosen.buildingInfoId.length ? chosen.buildingInfoId : buildingIds(project)
}

export const toggleProject = (choice: Choice, project: Project): Choice =>
  find(choice, project)
    ? without(choice, project)
    : [...choice, { buildingProjectId: project.id, name: project.name, buildingInfoId: [] }]

/** Projects keep the order in which they were chosen. */
export function toggleBuilding(choice: Choice, project: Project, buildingId: string): Choice {
  const before = chosenBuildings(choice, project)
  const after = before.includes(buildingId) ? before.filter(id => id !== buildingId) : [...before, buildingId]
  if (after.length === 0) return without(choice, project)
  const isWhole = after.length === buildingIds(project).length
  const chosen = { buildingProjectId: project.id, name: project.name, buildingInfoId: isWhole ? [] : after }
  return before.length ? choice.map(one => (one.buildingProjectId === project.id ? chosen : one)) : [...choice, chosen]
}
