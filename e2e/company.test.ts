/*
 * Walks through the app as a newly registered company, from the account over the first house to a
 * repair order and a tenant contract. Each stage uses what the one before has made, so their order
 * can't be changed: room 101 has to exist before the order and the contract can find it.
 */
import { expect, test } from './app'
import { enterCode, take, watchRequests } from './tour/look'
import { from, type Step } from './tour/way'

test.use({ reducedMotion: 'reduce' })

test('a new company in any city has all that its first week needs', async ({ app }) => {
  test.setTimeout(240_000)
  const { page, screen } = app
  const { settled } = watchRequests(page)
  async function walk(...steps: Step[]) {
    for (const step of steps) {
      // Waits for the requests of each step to settle before the next is taken.
      await take(app, step)
      await settled()
    }
  }

  await walk('注册账号', '请输入手机号=13700000001', enterCode, '请输入密码=abc12345', '注册')
  await walk('请输入负责人姓名=柳青', '请输入公寓名称=新居公寓', '请输入城市关键字选择城市')
  await walk('输入城市名称=苏州', '苏州市', '确定', '确定创建')

  await walk(...from('分散式房源'), '我知道了', '新增', '整租', '小区地址', '输入小区名称搜索=湖畔花园')
  await walk('点击这里添加小区', '.place', '保存小区')
  await walk(
    '楼栋=8',
    '单元=2',
    '门牌号=101',
    '所在楼层=1',
    '总楼层=11',
    '建筑面积=80',
    '出租价格=3000',
    '最多入住人数=3',
  )
  await walk('更多租金方案配置', '添加费用', '费用科目', '物业费', '确认', '金额=150.5', '保存', '确定', '保存')
  await expect(screen).toContainText('中心城区')
  await page.goBack()
  await expect(page).toHaveURL(/pages\/index\/home/)

  await walk(...from('维修工单'), '新增', '公司', '报修地址', '房源编号/房源地址=101', '.sheet li')
  await walk('上门日期', '确定', '上门时间段', '13:00 - 18:00', '维修物件类型', '确定')
  await screen.locator('textarea').first().fill('水龙头漏水')
  await walk('派单', '处理人', '柳青 - 13700000001', '确认')

  await walk(...from('租客合同'), '新增', '房源地址', '房源编号/房源地址=101', '.sheet li')
  // The fee was set up with the house, and has to appear in the contract by itself.
  await expect(screen).toContainText('物业费')
})
