import { expect, it } from 'vitest'
import { formatPath } from '@/core/navigation'
import { placeOfMessage, type MessageEntry, type MessageTarget } from './places'

it.each<[MessageEntry, Partial<MessageTarget>, string | undefined]>([
  ['push', { subType: 21 }, '/pages/bill/billDetail?id=7&goType=message'],
  ['push', { subType: 41, type: 2 }, '/pages/house/index/share-detail?houseId=7&pageType=1'],
  ['push', { subType: 41, type: 4 }, undefined],
  ['push', { subType: 57 }, '/pages/source/ownerDetail?id=7'],
  ['push', { subType: 301 }, undefined],
  ['push', { subType: 72, scene: 101 }, '/pages/approve/checkInDetail?id=7&bizScene=101&listType=4'],
  ['push', { subType: 72, scene: 53 }, '/pages/plugin/cleaningDetail?id=7'],
  ['push', { subType: 71, scene: 42, bizId: '8' }, '/pages/approve/houseBookDetail?id=8&listType=1'],
  [
    'push',
    { subType: 71, scene: 42, pushMsgType: '7', source: 'pushMsg', msgId: 'm' },
    '/pages/approve/houseBookDetail?id=7&listType=1&pushMsgType=7&msgId=m&bizScene=42',
  ],
  ['push', { subType: 76, scene: 23 }, '/pages/ownerContract/detail?id=7&goType=message'],
  [
    'list',
    { subType: 71, scene: 52, title: '换锁&修门' },
    '/pages/plugin/repairDetail?id=7&isApprove=1&tit=%E6%8D%A2%E9%94%81%26%E4%BF%AE%E9%97%A8',
  ],
  ['list', { subType: 63, scene: 52 }, '/pages/workorder/complaint/detail?id=7'],
  ['list', { subType: 0, scene: 74 }, '/pages/workorder/universal/detail?id=7'],
  [
    'link',
    { subType: 75, scene: 31, auditInstanceId: 'a' },
    '/pages/approve/billDetail?id=7&auditInstanceId=a&listType=0',
  ],
  [
    'link',
    { subType: 42, type: 2, pushMsgType: '4', source: 'pushMsg', msgId: 'm' },
    '/pages/house/index/share-detail?houseId=7&pageType=1&pushMsgType=4&source=pushMsg&msgId=m',
  ],
  ['link', { subType: 86 }, undefined],
  ['list', { subType: 71, scene: 99, pushMsgType: '1' }, undefined],
  ['list', { subType: 21, id: '' }, undefined],
])('%s %o leads to %s', (entry, message, path) => {
  const place = placeOfMessage({ id: '7', subType: 0, scene: 0, ...message }, entry)
  expect(place && formatPath(place)).toBe(path)
})
