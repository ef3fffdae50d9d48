/** What tells the kinds of houses apart. */
export interface HouseIdentity {
  id: string
  /** The house that it belongs to: its own id for a house let whole and for what the rooms of a house share. */
  housePid: string
  /** 1 whole house, 2 shared house, 3 centralized; 5 to 7 public areas of a project, a building and a floor. */
  houseType: number
  /** 1 let whole, 2 by room. */
  rentalMode: number
}

export const isCentralized = ({ houseType }: Pick<HouseIdentity, 'houseType'>) => houseType >= 3
export const isPublicPlace = ({ houseType }: Pick<HouseIdentity, 'houseType'>) => houseType > 3
export const isOwnParent = ({ id, housePid }: Pick<HouseIdentity, 'id' | 'housePid'>) => id === housePid
/** The part of a house that its rooms share: it stands for the house as a whole. */
export const isSharedPart = (house: HouseIdentity) =>
  !isPublicPlace(house) && isOwnParent(house) && house.rentalMode === 2

/** What a list is asked for: the records of one room, or those of a house with everything under it. */
export const houseScope = (houseId: string, housePid: string) =>
  houseId === housePid ? { houseId: '', housePid } : { houseId, housePid: '' }

export const PUBLIC_AREA = '公区'

/** How the screens that bind devices call the detail that opened them. */
export const detailSource = ({ houseType }: Pick<HouseIdentity, 'houseType'>) =>
  ({ 1: 'wholeDetailHouse', 2: 'shareDetaiHouse' })[houseType] ?? 'singleDetailHouse'
