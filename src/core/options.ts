/** One fixed choice, as pickers list it. */
export interface OptionRow {
  /**
   * The value that is stored and looked up, so it has to be unique within its list. It is no
   * position: in `idTypeData` 6 stands last, after 7 and 8.
   */
  id: number
  name: string
}

const row = (id: number, name: string): OptionRow => ({ id, name })
/**
 * Ids follow from position, so a name put in or moved anywhere but at the end renumbers those
 * after it, and stored values then read as other choices. Counting from 0, the sixteen professions
 * get 0 to 15.
 */
const named = (names: string[], first = 1) => names.map((name, index) => row(index + first, name))
/**
 * Twelve rows with ids 1 to 12; the prefix '付' names them 付1 to 付12.
 */
const numbered = (prefix = '') => Array.from({ length: 12 }, (_, index) => row(index + 1, `${prefix}${index + 1}`))

/**
 * The id is the number of months between payments, 3 for a quarter. Two lists spread these same
 * rows in, beside ids from 99 up that count no months.
 */
const payCycles = [row(1, '月付'), row(2, '二月付'), row(3, '季付'), row(6, '半年付'), row(12, '年付')]

/** The choices that never come from the back end, in the order in which pickers list them. */
export const optionLists = {
  professionData: named(
    [
      'IT（计算机/互联网/通讯）',
      '制造（生产/工艺/制造）',
      '房产（房产/建筑）',
      '金融（金融/银行/投资/保险）',
      '医疗(医疗/护理/制药)',
      '文化（文化/广告/传媒）',
      '法律（律师/法务）',
      '教育（教育/培训）',
      '行政（公务员/行政/事业单位）',
      '个体经营',
      '贸易',
      '物流',
      '模特',
      '空姐',
      '学生',
      '其它',
    ],
    0,
  ),
  politicalData: named(['中共党员', '中共预备党员', '共青团员', '其他党派', '无党派人士', '群众']),
  relationData: named(['父母', '兄弟姐妹', '同事', '同学', '朋友', '亲属', '配偶', '其他']),
  idTypeData: [
    row(1, '身份证'),
    row(2, '护照'),
    row(3, '港澳通行证'),
    row(4, '台湾同胞证'),
    row(5, '统一社会信用代码'),
    row(7, '工号'),
    row(8, '学生证'),
    row(6, '其他'),
  ],
  payData: named(['银联', '支付宝', '微信']),
  bankAccountTypeData: named(['借记卡', '存折', '对公卡', '单位结算卡', '贷记卡', '准贷卡']),
  costBearingData: [row(1, '入住人全部承担'), row(2, '承租人全部承担'), row(9, '自定义设置')],
  costPayData: [row(99, '一次性付'), ...payCycles],
  contractTypeData: [row(1, '新签'), row(2, '续签'), row(3, '换签'), row(4, '转租'), row(9, '其他')],
  payDeposit: [row(90, '自定义'), ...numbered()],
  payDeliver: [...numbered(), row(99, '一次性付')],
  zeroRentPeriodData: [row(4, '不设置'), row(1, '零散租期前置'), row(2, '零散租期后置'), row(3, '零散租期前后置')],
  orientationData: [
    row(0, '无'),
    row(1, '东'),
    row(2, '南'),
    row(3, '西'),
    row(4, '北'),
    row(5, '南北'),
    row(6, '东南'),
    row(10, '东西'),
    row(7, '东北'),
    row(8, '西南'),
    row(9, '西北'),
  ],
  marriageData: [row(1, '已婚'), row(0, '未婚'), row(2, '离异')],
  checkIntPayData: [row(99, '一次性付清'), row(100, '随房租付'), row(101, '首期付'), ...payCycles],
  checkIntPayType: numbered('付'),
  nationData: named(
    [
      '汉族',
      '蒙古族',
      '回族',
      '藏族',
      '维吾尔族',
      '苗族',
      '彝族',
      '壮族',
      '布依族',
      '朝鲜族',
      '满族',
      '侗族',
      '瑶族',
      '白族',
      '土家族',
      '哈尼族',
      '哈萨克族',
      '傣族',
      '黎族',
      '傈僳族',
      '佤族',
      '畲族',
      '高山族',
      '拉祜族',
      '水族',
      '东乡族',
      '纳西族',
      '景颇族',
      '柯尔克孜族',
      '土族',
      '达斡尔族',
      '仫佬族',
      '羌族',
      '布朗族',
      '撒拉族',
      '毛南族',
      '仡佬族',
      '锡伯族',
      '阿昌族',
      '普米族',
      '塔吉克族',
      '怒族',
      '乌孜别克族',
      '俄罗斯族',
      '鄂温克族',
      '德昂族',
      '保安族',
      '裕固族',
      '京族',
      '塔塔尔族',
      '独龙族',
      '鄂伦春族',
      '赫哲族',
      '门巴族',
      '珞巴族',
      '基诺族',
    ],
    0,
  ),
} satisfies Record<string, readonly OptionRow[]>

/**
 * `satisfies` checks the rows yet keeps the literal keys, so a misspelled list name fails to
 * compile.
 */
export type OptionList = keyof typeof optionLists

/** The name of a stored choice; empty when nothing is stored or the list doesn't hold it. */
export function getOptionLabel(list: OptionList, value: number | string | null | undefined): string {
  // Must come before `Number`, which turns null and '' into 0, a real id in some lists: a missing
  // marital status would read 未婚.
  if (value === null || value === undefined || value === '') return ''
  // The conversion lets "3" find 3; text that is no number becomes NaN, which equals no id, and
  // gives ''.
  return optionLists[list].find(option => option.id === Number(value))?.name ?? ''
}

/**
 * Kept apart from the picker rows, whose wording differs: 2 is 二月付 there and 2月付 here. A new cycle
 * has to be added in both. There is no key 0, so null, which converts to 0, ends as '-'.
 */
const payCycleTexts: Record<number, string> = {
  1: '月付',
  2: '2月付',
  3: '季付',
  6: '半年付',
  12: '年付',
  99: '一次性付清',
  100: '随房租付',
  101: '首期付',
}

/** How often is paid, in the words of lists and details. */
export const payCycleText = (months: number | string | null | undefined): string => payCycleTexts[Number(months)] ?? '-'

/**
 * `||` and not `??`, since a failed lookup gives '' rather than undefined; an id outside the list,
 * such as 9, also shows the prompt.
 */
export const certificateTypeText = (type: number | string | null | undefined): string =>
  getOptionLabel('idTypeData', type) || '请选择'
