import type { HeldMarks, Mark } from '@/core/marks'
import { HouseType } from '../codes'
import { isCentralized } from './identity'

/** The same right has one mark for houses in communities and another for centralized ones. */
const marks = {
  edit: ['mk_house_index_bjfy', 'mk_house_centralized_bjfyxx'],
  price: ['mk_house_index_fydjxg', 'mk_house_centralized_fydjxg'],
  rentPlans: ['mk_house_index_fyjgplxg', 'mk_house_centralized_fyjgplxg'],
  basePrice: ['mk_house_index_ckdj', 'mk_house_centralized_ckdj'],
  property: ['mk_house_index_ckcqxx', 'mk_house_centralized_ckcqxx'],
  pictures: ['mk_house_index_scbjtp', 'mk_house_centralized_add_fytp'],
  removePictures: ['mk_house_index_del_tp', 'mk_house_centralized_del_fytp'],
  records: ['mk_house_index_gjjl', 'mk_house_centralized_gjjl'],
  remark: ['mk_house_index_bjfjbz', 'mk_house_centralized_bjfjbz'],
  reminder: ['mk_house_index_szfjtx', 'mk_house_centralized_szfjtx'],
  tags: ['mk_house_index_bjtzhx', 'mk_house_centralized_bjtzhx'],
} as const

export type HouseRight = keyof typeof marks

/** Notes are written by all who hold the right, whoever looks after the house. */
export const isNoteRight = (right: string) => right === 'remark' || right === 'reminder'

export const houseMark = (right: HouseRight, house: { houseType: number }): Mark =>
  marks[right][isCentralized(house) ? 1 : 0]

/** Also whoever may set prices sees the lowest one. */
export const seesBasePrice = (house: { houseType: number }, held: HeldMarks): boolean =>
  held.has(houseMark('basePrice', house)) || held.has(houseMark('price', house))

/** Either will do to change the rent. */
export const rentMarks = (house: { houseType: number }): Mark[] => [
  houseMark('rentPlans', house),
  houseMark('price', house),
]

/** `mayEdit` says whether the house is the person's to change; a centralized room doesn't ask that. */
export function mayEditRent(house: { houseType: number; isCooperation?: number }, mayEdit: boolean, held: HeldMarks) {
  const hasRight = rentMarks(house).some(mark => held.has(mark))
  return hasRight && !house.isCooperation && (mayEdit || isCentralized(house))
}

/** Partners see the numbers of the staff at shared houses alone. */
export const hidesStaffNumbers = ({ houseType, isCooperation }: { houseType: number; isCooperation?: number }) =>
  isCooperation === 1 && houseType !== HouseType.shared
