import { apiChange, apiPost, type Page, type PageQuery } from '@/core/request'
import type { FileRecord } from '@/core/api/common'

/** Pictures and the video of one place, in their order, the video first. */
interface PictureSave {
  rmPicVideoIdList: string[]
  vrUrl?: string
}

type Pictures = Pick<FileRecord, 'id'>[]

export const editRoomPic = (body: PictureSave & { id: string; picVideoList: Pictures }) =>
  apiChange('/app2b/house/edit_room_pic', body)
export const houseSharePicVideoEdit = (body: PictureSave & { houseId: string; roomPicVideoList: Pictures }) =>
  apiChange('/app2b/house_share/pic_video_edit', body)
export const centralizedRoomTypePicEdit = (
  body: PictureSave & { roomTypeId: string; roomTypePicVideoList: Pictures },
) => apiChange('/app2b/house_centralized/room_type_pic_edit', body)
export const centralizedProjectPicEdit = (body: PictureSave & { id: string; picVideoList: Pictures }) =>
  apiChange('/app2b/house_centralized/project_pic_edit', body)

interface MixedPictures extends PictureSave {
  id: string
  roomTypeId: string
  roomTypeVrUrl?: string
  roomPicVideoList: Pictures
  roomTypePicVideoList: Pictures
}

/** A room's pictures together with those of its type. */
export const centralizedMixPicEdit = (body: MixedPictures) => apiChange('/app2b/house_centralized/mix_pic_edit', body)

// The company's library

export interface PictureGroup {
  id: string
  alias: string
  coverPicture?: FileRecord
  otherPictureList?: FileRecord[]
  houseType?: number
  rooms?: number
  decorationTypeId?: string
  lableList?: string[]
}

export interface PictureGroupQuery extends PageQuery {
  type: number
  alias?: string
  fuzzyKeyword?: string
  houseTypeList?: number[]
  roomsList?: number[]
  decorationTypeList?: string[]
}

export interface PictureGroupForm {
  alias: string
  type: number
  houseType?: number
  rooms?: number
  decorationTypeId?: string
  lableList: string[]
  pictureList: { id: string; subBizType: number; bizType: 1 }[]
}

export const pictureLibraryList = (query: PictureGroupQuery) =>
  apiPost<Page<PictureGroup>>('/app2b/picture_library/list', query)
export const pictureLibraryView = (id: string) => apiPost<PictureGroup>('/app2b/picture_library/view', { id })
export const pictureLibraryLableList = (query: { type: number; fuzzyKeyword: string }) =>
  apiPost<string[]>('/app2b/picture_library/lable_list', query)
export const pictureLibraryAdd = (group: PictureGroupForm) => apiChange('/app2b/picture_library/add', group)
export const pictureLibraryEdit = (group: PictureGroupForm & { id: string; deletePictureIdList: string[] }) =>
  apiChange('/app2b/picture_library/edit', group)
export const pictureLibraryRemove = (id: string) => apiChange('/app2b/picture_library/remove', { id })
