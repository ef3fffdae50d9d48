import type { FileRecord } from '@/core/api/files'
import { parseWebAddress } from '@/core/text'
import type { PictureGroup } from '../api/pictures'

/** What a picture of a house shows, in the order in which the kinds are offered. */
export const housePhotoTypes = [
  { id: 3, name: '卧室' },
  { id: 4, name: '客厅' },
  { id: 5, name: '厨房' },
  { id: 6, name: '卫生间' },
  { id: 7, name: '阳台' },
  { id: 8, name: '吧台' },
  { id: 2, name: '户型图' },
  { id: 10, name: '环境' },
  { id: 12, name: '餐厅' },
  { id: 11, name: '其他' },
] as const

/** Kinds that pictures get elsewhere. */
const otherNames: Record<number, string> = { 9: '楼道', 20: '配置', 21: '装修', 22: '预定', 23: '退租' }

export const pictureKindName = (kind: number | '' | undefined): string =>
  housePhotoTypes.find(({ id }) => id === Number(kind))?.name ?? otherNames[Number(kind)] ?? '房间'

const [BEDROOM, OTHER] = [3, 11]

/** The page of a VR tour, whose address is often typed without "https://". A port isn't taken for a scheme: vr.example.com:8080. */
export function tourAddress(typed: string | null | undefined): string | undefined {
  const text = typed?.trim() ?? ''
  return parseWebAddress(/^[a-z][a-z\d+.-]*:(?!\d)/i.test(text) ? text : `https://${text}`)?.href
}

/** How the pictures of each kind of place are filed, and what a new one is taken to show, if anything. */
export const pictureUploads = {
  house: { bizType: 1, subBizType: BEDROOM },
  publicArea: { bizType: 1, subBizType: OTHER },
  /** Edited by itself, once the house is there. */
  publicAlbum: { bizType: 1, subBizType: '' },
  room: { bizType: 13, subBizType: BEDROOM },
  project: { bizType: 14, subBizType: BEDROOM },
  /** Edited by themselves, without the rest of the project. */
  projectAlbum: { bizType: 14, subBizType: '' },
  roomType: { bizType: 15, subBizType: '' },
  /** Edited beside those of one of its rooms. */
  typeOfRoom: { bizType: 15, subBizType: OTHER },
} as const

/** Photos of certificates are nobody's business. */
const CERTIFICATE = 25
type Kept = Pick<FileRecord, 'subBizType' | 'orderIndex'>
export const withoutCertificates = <Picture extends Kept>(pictures: readonly Picture[]): Picture[] =>
  pictures.filter(({ subBizType }) => Number(subBizType) !== CERTIFICATE)

/** For houses and projects whose pictures may come in any order. */
export const inPictureOrder = <Picture extends Kept>(pictures: readonly Picture[]): Picture[] =>
  withoutCertificates(pictures).toSorted((one, other) => (one.orderIndex ?? 0) - (other.orderIndex ?? 0))

/** The pictures of a library's group, its cover first. */
export const picturesOfGroup = ({ coverPicture, otherPictureList = [] }: PictureGroup) =>
  coverPicture ? [coverPicture, ...otherPictureList] : otherPictureList
