/*
 * Saves the pictures, video and tour of rooms, room types and projects, and keeps a library of
 * picture groups. Each picture save names its place, sends the pictures as ids in order and lists
 * the ids to drop separately in `rmPicVideoIdList`. The library is listed by page, viewed by id
 * and saved through a form whose shape differs from the group that is read.
 */
import { change, post, type ById, type Page, type PageQuery } from '@/core/endpoint'
import type { FileRecord } from '@/core/api/files'

/** Pictures and the video of one place, in their order, the video first. */
interface PictureSave {
  rmPicVideoIdList: string[]
}
type WithTour = PictureSave & { vrUrl: string }

type Pictures = Pick<FileRecord, 'id'>[]

/** Unlike elsewhere, the video goes last. */
export const editRoomPic = change<PictureSave & { id: string; picVideoList: Pictures }>('/app2b/house/edit_room_pic')
/**
 * The key of the place and the name of the list change with the endpoint: `houseId` with
 * `roomPicVideoList` here, `roomTypeId` with `roomTypePicVideoList` for a room type, `id` with
 * `picVideoList` for a project.
 */
export const houseSharePicVideoEdit = change<WithTour & { houseId: string; roomPicVideoList: Pictures }>(
  '/app2b/house_share/pic_video_edit',
)
export const centralizedRoomTypePicEdit = change<WithTour & { roomTypeId: string; roomTypePicVideoList: Pictures }>(
  '/app2b/house_centralized/room_type_pic_edit',
)
export const centralizedProjectPicEdit = change<WithTour & { id: string; picVideoList: Pictures }>(
  '/app2b/house_centralized/project_pic_edit',
)

/**
 * Both lists share the one `rmPicVideoIdList`, so ids dropped from either go in there. Only the
 * type's tour is sent.
 */
interface MixedPictures extends PictureSave {
  id: string
  roomTypeId: string
  roomTypeVrUrl: string
  roomPicVideoList: Pictures
  roomTypePicVideoList: Pictures
}

/** A room's pictures together with those of its type. */
export const centralizedMixPicEdit = change<MixedPictures>('/app2b/house_centralized/mix_pic_edit')

// The company's library

export interface PictureGroup {
  id: string
  alias: string
  /**
   * Read apart from the others, while the form sends a single `pictureList` whose entries carry a
   * `subBizType`.
   */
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
  decorationTypeList?: number[]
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

export const pictureLibraryList = post<PictureGroupQuery, Page<PictureGroup>>('/app2b/picture_library/list')
export const pictureLibraryView = post<ById, PictureGroup>('/app2b/picture_library/view')
export const pictureLibraryLableList = post<{ type: number; fuzzyKeyword: string }, string[]>(
  '/app2b/picture_library/lable_list',
)
export const pictureLibraryAdd = change<PictureGroupForm>('/app2b/picture_library/add')
export const pictureLibraryEdit = change<PictureGroupForm & { id: string; deletePictureIdList: string[] }>(
  '/app2b/picture_library/edit',
)
export const pictureLibraryRemove = change<ById>('/app2b/picture_library/remove')
