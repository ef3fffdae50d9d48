/*
 * Works out which albums of a project or a house are shown for editing, and sends the edited lists
 * to the request that fits the place. `albums` and `save` belong together: the lists come back in
 * the order of the albums. What was removed is found by comparing them with the files first shown,
 * so both must start from the same list.
 */
import {
  centralizedMixPicEdit,
  centralizedProjectPicEdit,
  editRoomPic,
  houseSharePicVideoEdit,
} from '@/areas/houses/api/pictures'
import type { HouseView, ProjectView } from '@/areas/houses/api/view'
import { HouseType } from '@/areas/houses/codes'
import { isCentralized, isOwnParent, isSharedPart } from '@/areas/houses/rules/identity'
import { inPictureOrder, withoutCertificates, type pictureUploads } from '@/areas/houses/rules/pictures'
import { removedIds } from '@/areas/houses/rules/records'
import { picturesThenVideo } from '@/components/media/files'
import type { FileRecord } from '@/core/api/files'
import type { Envelope } from '@/core/request'

interface Album {
  of: keyof typeof pictureUploads
  label: string
  files: FileRecord[]
}

/** What the picture editor shows of a place, and how it saves that. */
interface PhotoEdit {
  albums: Album[]
  /** Missing where it can't be changed. */
  vrUrl?: string
  vrNote?: string
  /** One list for each album. */
  save(lists: FileRecord[][], vrUrl: string): Promise<Envelope>
}

const ofProject = ({ id, picList: files, vrUrl }: ProjectView): PhotoEdit => ({
  albums: [{ of: 'projectAlbum', label: '项目图片', files }],
  vrUrl,
  save: ([picVideoList = []], link) =>
    centralizedProjectPicEdit({ id, picVideoList, vrUrl: link, rmPicVideoIdList: removedIds(files, picVideoList) }),
})

function filesOf(house: HouseView): FileRecord[] {
  if (house.houseType === HouseType.whole) return inPictureOrder(house.picList)
  const shared = isSharedPart(house) ? house.houseInfo.pubAreaPicList : undefined
  // An empty public album falls back to the room's pictures. Certificates are left out before
  // anything is shown, so their absence from an edited list isn't taken for a removal.
  return withoutCertificates(shared?.length ? shared : house.roomPicList)
}

function ofHouse(house: HouseView): PhotoEdit {
  const { id, roomTypeId, roomTypePicList } = house
  const files = filesOf(house)
  const own: Album = isSharedPart(house)
    ? { of: isCentralized(house) ? 'house' : 'publicAlbum', label: '公区图片', files }
    : { of: isOwnParent(house) ? 'house' : 'room', label: '房间图片', files }
  // Those of a project's room without a type are filed as a type's are.
  if (isCentralized(house) && !roomTypeId) own.of = 'roomType'
  // A type id adds a second album, and `save` branches on the same id; the two conditions must
  // stay in step.
  return {
    albums: roomTypeId ? [own, { of: 'typeOfRoom', label: '房型图片', files: roomTypePicList }] : [own],
    // A centralized room shares that of its type.
    vrUrl: !isCentralized(house) ? house.vrUrl : roomTypeId ? house.roomTypeVrUrl : undefined,
    vrNote: isCentralized(house) ? '同房型的房间共用' : undefined,
    save([roomPicVideoList = [], roomTypePicVideoList = []], vrUrl) {
      const rmPicVideoIdList = removedIds(files, roomPicVideoList)
      if (!isCentralized(house))
        return houseSharePicVideoEdit({ houseId: id, vrUrl, roomPicVideoList, rmPicVideoIdList })
      // Without a type there is one album and no VR link to send, so only the room's pictures go
      // out.
      if (!roomTypeId) return editRoomPic({ id, picVideoList: picturesThenVideo(roomPicVideoList), rmPicVideoIdList })
      // One list carries the removals of both albums, as the request takes room and type together.
      rmPicVideoIdList.push(...removedIds(roomTypePicList, roomTypePicVideoList))
      return centralizedMixPicEdit({
        id,
        roomTypeId,
        roomTypeVrUrl: vrUrl,
        roomPicVideoList,
        roomTypePicVideoList,
        rmPicVideoIdList,
      })
    },
  }
}

export const photoEditOf = (place: { house: HouseView } | { project: ProjectView }): PhotoEdit =>
  'project' in place ? ofProject(place.project) : ofHouse(place.house)
