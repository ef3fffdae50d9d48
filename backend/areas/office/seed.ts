/*
 * Fills a new store with sample to-dos, bulletins, articles and a feedback, all in the name of the
 * administrator. Where possible it calls the functions that the handlers use, so the records get
 * the same side effects, such as messages to staff. To date something in the past it passes them a
 * store whose clock is set back with `at`. Times are relative to the current day, so the examples
 * keep their age whenever the store is filled.
 */
import {
  Audience,
  BulletinScope,
  BulletinStatus,
  EjectMode,
  Readers,
  RemindWay,
  TodoStatus,
} from '@/areas/office/codes'
import { addDays, at, DAY, HOUR, today } from '../../clock'
import type { Store } from '../../store'
import type { Employee } from '../accounts/model'
import { release, type KeptBulletin } from './bulletins'
import { answerFeedback, raiseFeedback } from './feedback'
import { addTodo } from './todos'

export function seedOffice(store: Store): void {
  // An administrator must already be among the employees, as everything below takes its ids from
  // that record.
  const administrator = store.accounts.employees.find(({ isAdmin }) => isAdmin)!
  seedTodos(store, administrator)
  seedBulletins(store, administrator)
  seedKnowledge(store, administrator)

  // Raised six days ago and answered five days ago. The answer sets `isNewMessage`, so the
  // administrator starts with an unread reply.
  const lastWeek = at(store, store.now() - 6 * DAY)
  const problemDesc = '希望账单列表可以按收款人筛选，月底对账时很需要。'
  const feedback = raiseFeedback(lastWeek, administrator.empId, {
    problemType: 2,
    terminalType: 1,
    problemDesc,
    picVideoList: [],
  })
  answerFeedback(at(store, store.now() - 5 * DAY), feedback, '感谢建议。目前可以在流水列表的“更多”里按经办人筛选。')
}

function seedTodos(store: Store, { empId }: Employee): void {
  const remindDate = addDays(today(store), 2) + 10 * HOUR
  // `addTodo` creates open to-dos only, so the status is changed on the stored record that it
  // returns.
  addTodo(at(store, store.now() - 3 * DAY), empId, { content: '整理上月的退租押金明细', remindWayList: [] }).status =
    TodoStatus.done
  addTodo(store, empId, { content: '回访本周新入住的租客', remindWayList: [] })
  // The only one with a reminder, at 10:00 two days from today; it goes out once the clock gets
  // there.
  addTodo(store, empId, { content: '和业主确认续约条件', remindDate, remindWayList: [RemindWay.message] })
}

function seedBulletins(store: Store, { tenantId, empId, name, deptId }: Employee): void {
  // `more` is spread last and so overrides the defaults, which describe a draft for staff without
  // targets, files or rooms.
  const add = (daysAgo: number, title: string, summary: string, content: string, more: Partial<KeptBulletin> = {}) =>
    store.bulletins.add({
      id: store.newId(),
      tenantId,
      author: { empId, name, deptId },
      createTime: store.now() - daysAgo * DAY,
      status: BulletinStatus.draft,
      userType: Readers.staff,
      type: 1,
      title,
      summary,
      content,
      fileIds: [],
      buildings: [],
      roomIds: [],
      ...more,
    })

  const rounds = add(
    2,
    '消防安全检查安排',
    '各门店请在两周内完成在管房源的消防检查。',
    '<p>检查重点：</p><ol><li>灭火器是否在有效期内</li><li>楼道是否堆放杂物</li><li><b>严禁电动车入户充电</b></li></ol>',
  )
  // Goes through `release` so that staff really get the message, dated two days back like the
  // bulletin. The others have their status set directly and send nothing.
  release(at(store, rounds.createTime), rounds)
  add(9, '上月签约冠军', '方圆上月签约12单，特此表扬。', '<p>感谢每一位同事的付出。</p>', {
    type: 2,
    status: BulletinStatus.withdrawn,
    releaseTime: store.now() - 9 * DAY,
  })
  // The release time must lie ahead, or the next check for due bulletins would send it out at
  // once. Here it is 9:00 in twenty days.
  add(1, '月度例会通知', '各门店店长参加。', '<p>地点：总部三楼会议室。</p>', {
    status: BulletinStatus.waiting,
    isScheduled: 1,
    releaseTime: addDays(today(store), 20) + 9 * HOUR,
  })
  // No status is given, so it stays a draft and no tenant gets an SMS, though its readers and
  // display period are filled in.
  add(0, '水箱清洗停水通知', '清洗期间暂停供水，请提前储水。', '<p>给您带来不便，敬请谅解。</p>', {
    userType: Readers.tenants,
    isAll: BulletinScope.all,
    notifyPersonnelList: [Audience.tenant, Audience.occupant],
    ejectMode: EjectMode.once,
    beginTime: today(store) + 12 * HOUR,
    endTime: addDays(today(store), 7) + 12 * HOUR,
  })
}

/**
 * The outer keys are the top labels; each row names a label below that, then the article's title
 * and its steps.
 */
const articles: Record<string, [label: string, title: string, steps: string[]][]> = {
  租赁业务: [
    [
      '带看',
      '带看前要做的五件事',
      ['确认房间仍然空置', '提前取得门锁临时密码', '开窗通风，打开照明', '备好周边交通和配套信息', '带上合同样本'],
    ],
    ['签约', '签约时如何核验租客身份', ['核对身份证原件与本人', '登记全部同住人', '企业租客需提供营业执照']],
    ['签约', '押金和定金有什么区别', ['定金用于保留房间，签约时抵作房款', '押金在退租结算后退还']],
  ],
  租后服务: [
    ['维修', '漏水报修的处理流程', ['先请租客关闭角阀', '两小时内上门查看', '拍照留证后再派单']],
    ['退租', '退租验房清单', ['对照入住交割单清点物品', '抄录水电表读数', '收回钥匙和门卡']],
  ],
}

function seedKnowledge(store: Store, { tenantId }: Employee): void {
  const { labels } = store.knowledge
  // Reuses a label of the same name, so both articles under 签约 share one. Names have to differ
  // across both levels, because the search ignores the parent.
  const labelOf = (labelName: string, parentId?: string) =>
    (
      labels.all().find(label => label.labelName === labelName) ??
      labels.add({ id: store.newId(), tenantId, labelName, parentId })
    ).id
  const pictures = [...store.common.files.values()].filter(
    file => !file.isPrivate && ['', tenantId].includes(file.tenantId) && file.fileExt === 'png',
  )
  for (const [group, rows] of Object.entries(articles))
    for (const [label, title, steps] of rows) {
      // The number of articles stored so far spaces them out in time: the first is 11 days old,
      // the second 22, the fifth 55. It also picks the cover, and once the pictures run out an
      // article simply has none.
      const index = store.knowledge.articles.size
      const coverId = pictures[index]?.id
      store.knowledge.articles.add({
        id: store.newId(),
        tenantId,
        labelId: labelOf(label, labelOf(group)),
        title,
        description: `<ol>${steps.map(step => `<li>${step}</li>`).join('')}</ol>`,
        createTime: store.now() - (index + 1) * 11 * DAY,
        coverId,
        annexIds: coverId && label === '退租' ? [coverId] : [],
      })
    }
}
