// How records of houses, rooms and projects read in their forms, and what a form sends back of them.
import { CertificateKind } from '@/areas/people/codes'
import { normalizeCertificateNo } from '@/core/certificate'
import { formatDate } from '@/core/date'
import type { RoomType, SentRoomType, ViewedProject } from '../api/projects'
import type { HouseView } from '../api/view'
import { GasSupply } from '../codes'
import { isPerSquareMeter, pricesOf, withSentPrices } from './prices'
import {
  blankCompany,
  blankFiling,
  blankProject,
  blankRoomType,
  reopened,
  SOUTH,
  type CommunityChoice,
  type ProjectCompany,
  type ProjectForm,
  type PropertyOwner,
  type RoomTypeForm,
} from './records'
import { floorText } from './roomNumbers'

// Certificate numbers on record may be older than the form in which they are kept.

export const tidyOwner = (owner: PropertyOwner): PropertyOwner => ({
  ...owner,
  idNo: normalizeCertificateNo(owner.idNo, owner.idType),
})

/** Blanks go whoever holds the line, a person or a company. */
export const tidyBroadband = <Line extends { accountNo?: string | null }>(line: Line) => ({
  ...line,
  accountNo: normalizeCertificateNo(line.accountNo, CertificateKind.identityCard),
})

/** A house's view under the names and in the forms that the forms use. */
export const editableOf = (house: HouseView) => ({
  ...house,
  orientation: house.orientation ?? SOUTH,
  gasType: house.gasType || GasSupply.none,
  purposes: house.purposes || blankFiling().purposes,
  publisherType: house.publisherType || blankFiling().publisherType,
  houseArea: house.houseArea || undefined,
  houseInnerArea: house.houseInnerArea || undefined,
  currentFloor: house.currentFloor ? floorText(house.currentFloor) : '',
  totalFloor: String(house.totalFloor || ''),
  avaliableDate: formatDate(house.avaliableDate),
  firstAvaliableDate: formatDate(house.firstAvaliableDate),
  checkDate: formatDate(house.checkDate),
  checkDueTime: formatDate(house.checkDueTime),
  idCard: normalizeCertificateNo(house.idCard, CertificateKind.identityCard),
  businessLicense: normalizeCertificateNo(house.businessLicense, CertificateKind.creditCode),
})

/** Room types count these choices from 0, where houses and rooms begin with 1. */
const countedChoices = ['viewType', 'waterType', 'electricityType'] as const
export const shiftChoices = <Type extends Partial<Record<(typeof countedChoices)[number], number>>>(
  type: Type,
  by: 1 | -1,
): Type => {
  const set = countedChoices.filter(name => type[name] !== undefined)
  return { ...type, ...Object.fromEntries(set.map(name => [name, Number(type[name]) + by])) }
}

export const roomTypeFormOf = (type: RoomType): RoomTypeForm => ({
  ...reopened(blankRoomType(), {
    ...shiftChoices(type, 1),
    isShortRent: type.isShortRent || 0,
    houseArea: type.area,
    houseInnerArea: type.innerArea || undefined,
    picVideoList: type.picList,
  }),
  ...pricesOf(type, type.rentalPrice ?? 0, type.otherExpensesList),
})

export function toSentRoomType(form: RoomTypeForm, buildingProjectId: string, stored?: RoomType): SentRoomType {
  const { houseArea, houseInnerArea, actualPrice, otherExpenses, ...rest } = withSentPrices(form)
  return {
    ...shiftChoices(rest, -1),
    buildingProjectId,
    area: houseArea,
    innerArea: houseInnerArea,
    propertyFees: form.propertyFees ?? 0,
    rentalPrice: isPerSquareMeter(form) ? stored?.rentalPrice : actualPrice,
    otherExpensesList: otherExpenses,
    goodList: stored?.goodsList.map(({ id }) => id) ?? [],
  }
}

export const projectFormOf = (project: ViewedProject): ProjectForm =>
  reopened(blankProject(), {
    ...project,
    gasType: project.gasType || GasSupply.none,
    projectConfigIdList: project.projectConfig.map(({ id }) => id),
    picVideoList: project.picList,
  })

/** What a form says of the project itself, without its buildings. Choices that the record leaves open stay so. */
export const projectIn = (form: ProjectForm): ProjectForm => ({
  ...reopened(blankProject(), form),
  companyLicenseNo: normalizeCertificateNo(form.companyLicenseNo, CertificateKind.creditCode),
})

/** The view may not tell whose a project is. A company that is empty before and after an edit isn't sent: it may be on record. */
export function untoldCompany(project: ProjectCompany, form: ProjectCompany): object {
  const untold = (Object.keys(blankCompany()) as (keyof ProjectCompany)[]).filter(key => !project[key] && !form[key])
  return Object.fromEntries(untold.map(key => [key, undefined]))
}

/** What a project's edit says of its place besides: as it came, but for what the form has changed of it. */
export function placeOfProject(
  { communityId, address, buildingInfoList, ...project }: ViewedProject,
  form: CommunityChoice,
  buildings: readonly { id?: string; buildingNo: string; unit: string }[],
) {
  const first = buildingInfoList.find(({ buildingNo }) => buildingNo === project.buildingNo) ?? buildingInfoList[0]
  const { buildingNo, unit } = buildings.find(({ id }) => id && id === first?.id) ?? project
  return { buildingNo, unit, address: form.communityId === communityId ? address : form.communityInfo.address }
}
