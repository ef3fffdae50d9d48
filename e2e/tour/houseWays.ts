/*
 * Builds the table that tells the tour how to reach the screens for houses, their assets and
 * inspections. Sample ids are looked up in the store first. The returned object then pairs a
 * screen with a query, which is put into its own address, or with a walk, a list of steps that
 * opens some screen and taps on from there. Walks that begin alike share constants for their
 * opening steps. A lookup that finds nothing throws while the table is being built, before a walk
 * has started.
 */
import { isLettable } from '../../backend/areas/houses/rooms'
import type { Store } from '../../backend/store'
import type { App } from '../app'
import { first, type Samples } from './samples'
import { at, type Ways } from './way'

/**
 * A step for walks to screens with a map. It has to come before the address in its walk, so that
 * permission and position are in place when the screen loads and asks for them.
 */
async function locate({ page }: App) {
  // Granted for the whole browser context, so the permission outlasts this walk.
  await page.context().grantPermissions(['geolocation'])
  await page.context().setGeolocation({ latitude: 30.28, longitude: 120.13 })
}

/**
 * Takes the let house and the address builder from the samples. The rest is looked up here, since
 * only these screens need it.
 */
export function houseWays(store: Store, { house, site }: Samples): Ways {
  // The same project under several keys, because the screens that share this query read different
  // names. The building id p1b1 belongs to p1.
  const project = { id: 'p1', buildingProjectId: 'p1', buildingInfoId: 'p1b1' }
  // Both conditions matter: the room must lie in project p1 to match the building used with it
  // below, and it must count as lettable.
  const projectRoom = first(store.houses.rooms, room => room.home.projectId === 'p1' && isLettable(room))
  // The id comes from a seeded community, so a search within this city has something to find.
  const city = { cityId: first(store.houses.communities).cityId, cityName: '杭州市' }
  const asset = first(store.goods.records).id
  const detail = at('house/detail', house)
  // A task without a finish time, since the walks below go on to start its inspection and to
  // change its inspector.
  const task = at('plugin/taskDetail', { id: first(store.inspections.tasks, ({ finishTime }) => !finishTime).id })
  // Shared by the form that adds an inspection and by the walk that goes on from that form to the
  // upload, so both concern the same room.
  const inspection = { houseId: projectRoom.id, buildingInfoId: 'p1b1', fullAddress: site(projectRoom.id).fullAddress }
  return {
    'house/index/index': [at('house/index/index'), '我知道了'],
    'house/detail': [detail, '我知道了'],
    'house/associated': [
      at('house/associated', { kind: 'tenantContract', fullAddress: '文鼎苑16幢302' }),
      '房源编号=文鼎苑',
    ],
    'house/top-search-community': { ...city, cityName: '苑' },
    'house/index/editbroadband': [at('houseExd/index/broadband', house), '编辑'],
    'house/index/configPublicArea': { buildingProjectId: 'p1' },
    'house/index/single-building-info': { ...project, dataPermissionFul: 1 },
    'house/addhouse/whole-public': [at('houseExd/addhouse/whole'), '更多信息'],
    'house/addhouse/hezu-room': { type: 'add', housePid: 'h5' },
    'house/addhouse/single-room-item': { housePid: projectRoom.home.id },
    'house/addhouse/single-model': project,
    'house/addhouse/single-project': [at('houseExd/addhouse/single-building'), '更多信息'],
    'house/addMaterial': { type: 1 },
    'houseExd/addhouse/addcompany': [at('houseExd/addhouse/single-building'), '所属公司'],
    'houseExd/addhouse/single-rooms': project,
    'houseExd/addhouse/single-config': [at('houseExd/addhouse/single-rooms', project), '本层', '统一配置(10)'],
    'houseExd/index/addFloor': project,
    'houseExd/index/whole-edit': house,
    'houseExd/index/share-edit-room': { housePid: 'h5', houseId: 'h5a' },
    'houseExd/index/single-edit-room': { housePid: projectRoom.home.id, houseId: projectRoom.id },
    'houseExd/index/edit-photo': [detail, '我知道了', '[class*=carousel] button:text("编辑")'],
    'houseExd/index/achievement': { ...house, type: 1 },
    'houseExd/index/rentAllocation': [at('houseExd/addhouse/whole'), '更多租金方案配置'],
    'houseExd/index/rentAllocationEdit': house,
    'houseExd/index/editPropertyInfo': house,
    'houseExd/index/propertyInfo': house,
    'houseExd/index/followBox': house,
    'houseExd/index/broadband': house,
    'houseExd/desc-edit': house,
    'houseExd/sharingHouse': { ...house, type: 1 },
    'houseSubcontract/materialDetail': { id: first(store.houses.pictureGroups).id, type: 1 },
    'houseSubcontract/propertyOwner': [at('houseExd/index/editPropertyInfo', house), '添加产权人'],
    'houseSubcontract/single/manageProjects': project,
    'houseSubcontract/houseMap/search': city,
    'houseSubcontract/houseMap/indexs': [locate, at('houseSubcontract/houseMap/indexs')],
    'projectPreview/index': [locate, at('projectPreview/index')],
    'houseSubcontract/communityMap': city,

    'houseSubcontract/assets/itemDetail': { ...house, goto: 'wholeDetail' },
    'houseSubcontract/assets/assetsDetail': { id: asset },
    'houseSubcontract/assets/addItem': { ...house, goto: 'wholeDetail' },
    'houseSubcontract/assets/itemDeployment': { ...house, goto: 'wholeDetail' },
    'houseSubcontract/assets/editItem': { goodsId: asset },
    'houseSubcontract/assets/deployment': [at('houseSubcontract/assets/assetsDetail', { id: asset }), '调配'],
    'houseSubcontract/assets/scrapped': [at('houseSubcontract/assets/assetsDetail', { id: asset }), '报废'],
    'houseExd/editGoodsConfig': { ...house, assetHouseId: house.houseId, isPublicArea: 0 },

    'houseInspection/configuration': { id: 'p1b1', name: '1栋' },
    'houseInspection/batch': [at('houseInspection/configuration', { id: 'p1b1', name: '1栋' }), '保存并应用到其他项目'],
    'houseInspection/add': inspection,
    'houseInspection/inspectionUpload': [at('houseInspection/add', inspection), '图片/视频'],
    'houseInspection/detail': { id: first(store.inspections.records).id },
    'houseInspection/historyList': site(first(store.inspections.records).roomId),
    'plugin/taskDetail': [task],
    'houseInspection/taskItemList': [task, '开始巡房'],
    'houseInspection/taskUpload': [task, '开始巡房', '上传照片'],
    'houseInspection/inspectorEdit': [task, '修改巡检人'],
    'houseInspection/pollingList': [task, '巡检人'],
  }
}
