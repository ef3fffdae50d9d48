import {
  centralizedMixPicEdit,
  centralizedProjectPicEdit,
  editRoomPic,
  houseSharePicVideoEdit,
} from '@/areas/houses/api/pictures'
import type { HouseView, ProjectView } from '@/areas/houses/api/view'
import { HouseType } from '@/areas/houses/codes'
import { isCentralized, isOwnParent, isSharedPart } from '@/areas/houses/rules/identity'
import type { pictureUploads } from '@/areas/houses/rules/pictures'
import { removedIds } from '@/areas/houses/rules/records'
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
  vrUrl: string
  /** One list for each album. */
  save(lists: FileRecord[][], vrUrl: string): Promise<Envelope>
}

const ofProject = ({ id, picList: files, vrUrl }: ProjectView): PhotoEdit => ({
  albums: [{ of: 'project', label: '项目图片', files }],
  vrUrl,
  save: ([picVideoList = []], link) =>
    centralizedProjectPicEdit({ id, picVideoList, vrUrl: link, rmPicVideoIdList: removedIds(files, picVideoList) }),
})

function ofHouse(house: HouseView): PhotoEdit {
  const { id, roomTypeId, roomTypePicList, roomTypeVrUrl } = house
  const files = house.houseType === HouseType.whole ? house.picList : house.roomPicList
  const own: Album = isSharedPart(house)
    ? { of: 'publicArea', label: '公区图片', files }
    : { of: isOwnParent(house) ? 'house' : 'room', label: '房间图片', files }
  return {
    albums: roomTypeId ? [own, { of: 'roomType', label: '房型图片', files: roomTypePicList }] : [own],
    vrUrl: house.vrUrl,
    save([roomPicVideoList = [], roomTypePicVideoList = []], vrUrl) {
      const rmPicVideoIdList = removedIds(files, roomPicVideoList)
      if (!isCentralized(house))
        return houseSharePicVideoEdit({ houseId: id, vrUrl, roomPicVideoList, rmPicVideoIdList })
      if (!roomTypeId) return editRoomPic({ id, vrUrl, picVideoList: roomPicVideoList, rmPicVideoIdList })
      rmPicVideoIdList.push(...removedIds(roomTypePicList, roomTypePicVideoList))
      return centralizedMixPicEdit({
        id,
        vrUrl,
        roomTypeId,
        roomTypeVrUrl,
        roomPicVideoList,
        roomTypePicVideoList,
        rmPicVideoIdList,
      })
    },
  }
}

export const photoEditOf = (place: { house: HouseView } | { project: ProjectView }): PhotoEdit =>
  'project' in place ? ofProject(place.project) : ofHouse(place.house)
