/*
 * Replaces the pictures of rooms, room types and projects. The handlers map their differently
 * named fields onto editRoom and editRoomType, or change a project directly, and all of them
 * convert the sent files with toPictures. The target and the caller's right to it are settled
 * before anything is assigned to it.
 */
import {
  centralizedMixPicEdit,
  centralizedProjectPicEdit,
  centralizedRoomTypePicEdit,
  editRoomPic,
  houseSharePicVideoEdit,
} from '@/areas/houses/api/pictures'
import { HouseType } from '@/areas/houses/codes'
import { houseMark } from '@/areas/houses/rules/rights'
import { answer, fail, type Context } from '../../context'
import type { Store } from '../../store'
import { mayManage } from '../accounts/departments'
import type { Picture } from './model'
import { findToChange } from './rooms'

type SentPicture = { id: string; subBizType?: number | string }

/** Projects and room types are centralized. */
const EDIT_PICTURES = houseMark('pictures', { houseType: HouseType.centralized })

/** In the order in which they were sent, but for the video, which comes first; each keeps the kind that it was given. */
export function toPictures({ common }: Store, pictures: readonly SentPicture[] = []): Picture[] {
  // The extension comes from the stored file, not from the request; a file that is not found
  // counts as a picture.
  const isVideo = ({ id }: SentPicture) => ['mp4', 'avi', 'mov'].includes(common.files.get(id)?.fileExt ?? '')
  // Sent as a.jpg, b.mp4, c.jpg, they are stored as b, a, c. The kind sent with a picture wins,
  // even if it is 0; then comes the file's own, then 0.
  return [...pictures.filter(isVideo), ...pictures.filter(picture => !isVideo(picture))].map(({ id, subBizType }) => ({
    fileId: id,
    kind: Number(subBizType ?? common.files.get(id)?.subBizType ?? 0),
  }))
}

interface PlacePictures {
  id: string
  picVideoList: SentPicture[]
  vrUrl?: string
}

function editRoom(context: Context, { id, picVideoList, vrUrl }: PlacePictures): void {
  const room = findToChange(context, id, 'pictures')
  // The sent list replaces the old one entirely, so a picture left out of it is dropped from the
  // room.
  room.pictures = toPictures(context.store, picVideoList)
  // Undefined means not sent and keeps the old value, whereas an empty string overwrites it.
  if (vrUrl !== undefined) room.vrUrl = vrUrl
}

function editRoomType({ store, me }: Context, id: string, pictures: SentPicture[], vrUrl?: string): void {
  const type = store.houses.roomTypes.get(id)
  const project = store.houses.projects.get(type?.projectId)
  // A room type carries no tenant itself, so ownership is read from its project. Another company's
  // type gets the same message as one that does not exist.
  if (!type || project?.tenantId !== me.enterprise.tenantId) fail('房型不存在')
  // Room types have no maintainer either; the project's decides who may edit.
  if (!mayManage(me, EDIT_PICTURES, project.maintainerId)) fail('您无权限修改')
  type.pictures = toPictures(store, pictures)
  if (vrUrl !== undefined) type.details.vrUrl = vrUrl
}

export const pictureHandlers = [
  answer(editRoomPic, (query, context) => editRoom(context, query)),
  answer(houseSharePicVideoEdit, ({ houseId, roomPicVideoList, vrUrl }, context) =>
    editRoom(context, { id: houseId, picVideoList: roomPicVideoList, vrUrl }),
  ),
  answer(centralizedRoomTypePicEdit, ({ roomTypeId, roomTypePicVideoList, vrUrl }, context) =>
    editRoomType(context, roomTypeId, roomTypePicVideoList, vrUrl),
  ),
  answer(centralizedMixPicEdit, (query, context) => {
    // The room's vrUrl is not passed on and so stays as it is; the one in the query belongs to the
    // room type.
    editRoom(context, { id: query.id, picVideoList: query.roomPicVideoList })
    editRoomType(context, query.roomTypeId, query.roomTypePicVideoList, query.roomTypeVrUrl)
  }),
  answer(centralizedProjectPicEdit, ({ id, picVideoList, vrUrl }, { store, me }) => {
    // Searching only the company's own projects makes a foreign id look like a missing one.
    const project =
      store.houses.projects.by('tenant', me.enterprise.tenantId).find(candidate => candidate.id === id) ??
      fail('项目不存在')
    if (!mayManage(me, EDIT_PICTURES, project.maintainerId)) fail('您无权限修改')
    project.pictures = toPictures(store, picVideoList)
    if (vrUrl !== undefined) project.details.vrUrl = vrUrl
  }),
]
