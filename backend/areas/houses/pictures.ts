import type { Handlers } from '../../context'
import { fail, type Context } from '../../context'
import type { Store } from '../../store'
import { mayManage } from '../accounts/departments'
import type { Picture } from './model'
import { findToChange, type MarkPair } from './rooms'

type SentPicture = { id: string; subBizType?: number | string }

const marks: MarkPair = ['mk_house_index_scbjtp', 'mk_house_centralized_add_fytp']

/** In the order in which they were sent, but for the video, which comes first; each keeps the kind that it was given. */
function toPictures({ common }: Store, pictures: SentPicture[] = []): Picture[] {
  const isVideo = ({ id }: SentPicture) => common.files.get(id)?.fileExt === 'mp4'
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
  const room = findToChange(context, id, marks)
  room.pictures = toPictures(context.store, picVideoList)
  if (vrUrl !== undefined) room.vrUrl = vrUrl
}

function editRoomType({ store, me }: Context, id: string, pictures: SentPicture[]): void {
  const type = store.houses.roomTypes.get(id)
  const project = store.houses.projects.get(type?.projectId)
  if (!type || project?.tenantId !== me.enterprise.tenantId) fail('房型不存在')
  if (!mayManage(me, marks[1], project.maintainerId)) fail('您无权限修改')
  type.pictures = toPictures(store, pictures)
}

export const pictureHandlers: Handlers = {
  '/app2b/house/edit_room_pic': (query: PlacePictures, context) => editRoom(context, query),
  '/app2b/house_share/pic_video_edit': (
    { houseId, roomPicVideoList, vrUrl }: { houseId: string; roomPicVideoList: SentPicture[]; vrUrl?: string },
    context,
  ) => editRoom(context, { id: houseId, picVideoList: roomPicVideoList, vrUrl }),
  '/app2b/house_centralized/room_type_pic_edit': (
    { roomTypeId, roomTypePicVideoList }: { roomTypeId: string; roomTypePicVideoList: SentPicture[] },
    context,
  ) => editRoomType(context, roomTypeId, roomTypePicVideoList),
  '/app2b/house_centralized/mix_pic_edit': (
    query: {
      id: string
      vrUrl?: string
      roomPicVideoList: SentPicture[]
      roomTypeId: string
      roomTypePicVideoList: SentPicture[]
    },
    context,
  ) => {
    editRoom(context, { id: query.id, picVideoList: query.roomPicVideoList, vrUrl: query.vrUrl })
    editRoomType(context, query.roomTypeId, query.roomTypePicVideoList)
  },
  '/app2b/house_centralized/project_pic_edit': ({ id, picVideoList }: PlacePictures, { store, me }) => {
    const project =
      store.houses.projects.by('tenant', me.enterprise.tenantId).find(candidate => candidate.id === id) ??
      fail('项目不存在')
    if (!mayManage(me, marks[1], project.maintainerId)) fail('您无权限修改')
    project.pictures = toPictures(store, picVideoList)
  },
}
