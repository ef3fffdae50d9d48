import {
  dictionaryListDict,
  listEnableDict,
  listEnableDictByLable,
  listEnableDictByPids,
  listFeeSubjectWithoutRentalFee,
  type DictEntry,
  type DictGroup,
} from '@/core/api/dictionaries'
import { dictionary, feeSubjectTag } from '@/core/dictionaries'
import { answer } from '../context'

type DictionaryName = keyof typeof dictionary

/** Entries in their order; a tag stands behind its ":". */
const entries: Record<Exclude<DictionaryName, 'roomGoods'>, string> = {
  payMethod: `现金:CRASH 支付宝:ALIPAY 微信:WECHAT 银行转账:BANK_TRANSFER POS机:ALLINPAY_POS 平台支付:PLATFORMPAY 账单结转:CARRY_OVER
    天猫支付:TMALLPAY 免收:PAY_METHOD_VOID 免付:PAY_METHOD_FREEPAY 关联抵扣:P_M_RELATED`,
  decoration: '毛坯 简装 精装 豪装',
  initialDecoration: '毛坯交付 业主自装 简单装修 精装交付',
  broadbandProvider: '中国电信 中国移动 中国联通 长城宽带 华数宽带',
  lockReason: '房屋维修 保洁整备 业主自住 安全隐患 预留客户 其他',
  houseTag: '近地铁 押一付一 独卫 独立阳台 精装修 拎包入住 可短租 可养宠物 随时看房 首次出租',
  receptionRequirement: '只限女生 只限男生 一家人 作息规律 禁养宠物 不吸烟 半年起租',
  roomLevel: '经济型 舒适型 品质型 豪华型',
  goodsBrand: '海尔 美的 格力 小米 西门子 宜家 林氏木业 顾家 老板 其他',
  businessFormat: '集中式公寓 分散式公寓 服务式公寓 人才公寓 蓝领公寓 商业',
  customerSource: '门店上门 老客户推荐 58同城 贝壳找房 小红书 抖音 企业客户 中介合作 自有小程序 网络获取',
  transactionChannel: '自营成交 中介成交 平台成交 员工推荐',
  education: '初中及以下 高中 中专 大专 本科 硕士 博士',
  talent: 'A类人才 B类人才 C类人才 D类人才 E类人才 应届毕业生',
  hobby: '阅读 音乐 电影 健身 跑步 烹饪 旅行 摄影 游戏 手工',
  tenantContractTag: '企业承租 员工宿舍 长租优惠 转租 重点客户',
  ownerContractTag: '长期托管 保底分成 多套业主 异地业主 续约意向',
  reservationType: '线上预定 到店预定 电话预定 续租预留',
  quitReason: '到期不续 工作地点变更 购房 价格因素 房屋问题 室友矛盾 服务不满意 其他',
  checkOutReason: '合同到期 提前退房 换房 违约清退 其他',
  customerChangeReason: '换房需求 变更租期 变更付款方式 变更承租人 其他',
  otherChangeReason: '房屋维修 业主收房 合同录入有误 政策调整 其他',
  demandHouseType: '单间 一居 二居 三居 四居及以上 loft',
  renterClueFollowUp: '电话沟通 微信沟通 预约看房 带看 报价 签约意向 无意向',
  ownerClueFollowUp: '电话沟通 微信沟通 上门勘房 报价 方案沟通 签约意向 无意向',
  repairObject: '水路 电路 门锁 家电 家具 厨卫 墙面地面 网络 其他',
  cleaningKind: '日常保洁 深度保洁 退房保洁 入住前保洁 公区保洁 家电清洗',
  complaintKind: '服务态度 房屋质量 邻里噪音 费用争议 维修不及时 公共卫生 其他',
  generalOrderKind: '日常事务 搬家协助 钥匙交接 证件办理 快递代收 抄表 安全检查',
  repairSource: '租客报修 员工录入 电话报修 巡检:RP_CHAN_INSPECTION',
  cleaningSource: '租客预约 员工录入 退房触发 巡检:CL_CHAN_INSPECTION',
  complaintSource: '租客小程序 电话投诉 员工录入 第三方平台',
  generalOrderSource: '员工录入 租客申请 电话登记 巡检:US_CHAN_INSPECTION',
  subMeterType: '单相表 三相表 峰谷表',
}

/** Entries that forms choose by themselves are known by a fixed id. */
const fixedIds: Record<string, string> = {
  'roomLevel 舒适型': 'cd8c862c816ffab0cc31504c92a79f9e',
  'generalOrderSource 员工录入': '258a315725755fc5b9391d96f1bee46e',
  'generalOrderKind 日常事务': '0a47bbdc84c2b6706b0ee514b1d0fb3f',
}

const feeSubjects: [lable: string, name: string, subjects: string][] = [
  ['FEESUBJECT@RENT', '租金', `租金:${feeSubjectTag.rent} 车位租金 商铺租金`],
  ['FEESUBJECT@DEPOSIT', '押金', `房屋押金:${feeSubjectTag.deposit} 门卡押金 钥匙押金 水电押金 装修押金`],
  ['FEESUBJECT@ENERGY', '能耗', '水费:WATER_FEE 电费:ELECTRIC_FEE 热水费 燃气费 暖气费'],
  ['FEESUBJECT@SERVICE', '服务', '管理费 服务费 佣金 物业费:PROPERTY_FEE 保洁费:HOUSE_CLEANING_FEE 维修费 宽带费'],
  ['FEESUBJECT@OTHER', '其他', '违约金 赔偿金 滞纳金 换房手续费 转租手续费 停车费 杂费'],
]
/** Forms know the deposits by this id: they are paid once. */
const DEPOSIT_GROUP = 'ad529d66773648fe89ce063267b069b6'

const goods: [lable: string, name: string, kinds: string][] = [
  ['ITEMCONFIGURATION@FURNITURE', '家具', '床 床垫 衣柜 书桌 椅子 沙发 茶几 餐桌 鞋柜'],
  ['ITEMCONFIGURATION@APPLIANCE', '家电', '空调 冰箱 洗衣机 热水器 电视 微波炉 油烟机 路由器'],
  ['ITEMCONFIGURATION@KITCHEN', '厨卫', '燃气灶 橱柜 马桶 淋浴房 洗手台 晾衣架'],
  ['ITEMCONFIGURATION@OTHER', '其他', '窗帘 灯具 门锁 灭火器 烟雾报警器'],
]

const toEntries = (text: string, idOf: (name: string, index: number) => string): DictEntry[] =>
  text
    .trim()
    .split(/\s+/)
    .map((item, index) => {
      const [name = '', tag] = item.split(':')
      return { id: idOf(name, index), name, ...(tag && { tag }) }
    })

const toGroups = (rows: [string, string, string][], idOf: (lable: string) => string): DictGroup[] =>
  rows.map(([lable, name, items]) => {
    const id = idOf(lable)
    return {
      id,
      name,
      lable,
      metaList: toEntries(items, (_name, index) => `${id}-${index + 1}`).map(entry => ({ ...entry, pId: id })),
    }
  })

export const feeSubjectGroups = toGroups(feeSubjects, lable =>
  lable === 'FEESUBJECT@DEPOSIT' ? DEPOSIT_GROUP : lable.slice(11).toLowerCase(),
)
export const goodsGroups = toGroups(goods, lable => `goods-${lable.slice(18).toLowerCase()}`)

/** The entries of a dictionary by its name, for the records of other areas. */
export const dictionaryEntries = (name: DictionaryName): DictEntry[] =>
  name === 'roomGoods'
    ? goodsGroups.flatMap(group => group.metaList)
    : toEntries(entries[name], (entry, index) => fixedIds[`${name} ${entry}`] ?? `${name}-${index + 1}`)

export const entryId = (name: DictionaryName, entry: string) =>
  dictionaryEntries(name).find(row => row.name === entry)?.id

export function entriesBelow(pid: string): DictEntry[] {
  const name = (Object.keys(dictionary) as DictionaryName[]).find(key => dictionary[key] === pid)
  return name ? dictionaryEntries(name) : []
}

const groups = [...feeSubjectGroups, ...goodsGroups]

export const dictionaryHandlers = [
  answer(listEnableDict, ({ pid }) => entriesBelow(pid)),
  answer(listEnableDictByPids, ({ idList }) => idList.map(pid => ({ pid, eleList: entriesBelow(pid) }))),
  answer(listEnableDictByLable, ({ lable }) => groups.filter(group => group.lable.startsWith(`${lable}@`))),
  answer(dictionaryListDict, ({ lableList }) => groups.filter(group => lableList.includes(group.lable))),
  answer(listFeeSubjectWithoutRentalFee, () =>
    feeSubjectGroups.map(group => ({
      ...group,
      metaList: group.metaList.filter(({ tag }) => tag !== feeSubjectTag.rent),
    })),
  ),
]
