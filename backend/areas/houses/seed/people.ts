/*
 * Invents customers and stores them, both private persons and companies. `createPeople` ties the
 * store, the tenant and the source of chance together, and what it returns adds one customer per
 * call. Phone numbers and company names depend on how many customers the store already holds, so
 * the order of calls shapes the result.
 */
import { Sex } from '@/areas/people/codes'
import type { Store } from '../../../store'
import { addCustomer, type NewCustomer } from '../../people/customers'
import type { Customer } from '../../people/model'
import type { Chance } from './chance'

/**
 * Spreading the string gives one surname per character, so a surname of two characters can't be
 * added to it.
 */
const surnames = [
  ...'王李张刘陈杨黄赵吴周徐孙马朱胡郭何林罗高梁郑谢宋唐许韩冯邓曹彭曾萧田董袁潘于蒋蔡余杜叶程苏魏吕丁任沈姚卢姜崔钟谭陆汪范金石廖贾夏韦付方白邹孟熊秦邱江尹薛闫段雷侯龙史陶黎贺顾毛郝龚邵万钱严覃武戴莫孔向汤',
]
const men = '子轩 浩然 宇航 俊熙 志强 建国 伟 磊 明远 嘉豪 天佑 文博 思远 鹏飞 泽宇 一鸣 晓东 振华 海涛 立新'.split(' ')
const women = '欣怡 梓涵 雨桐 佳琪 诗涵 思琪 雅婷 静怡 晓燕 丽娜 婷婷 梦瑶 若曦 慧敏 艺涵 可馨 淑芬 春梅 月 语嫣'.split(
  ' ',
)
const companies = ['云帆科技', '锐思电子', '启明教育', '和润餐饮', '恒信物流', '星辰传媒', '安达医疗', '新禾农业']
const towns = ['杭州', '宁波', '上海', '苏州', '南京', '绍兴', '嘉兴', '湖州']

export const inventName = (chance: Chance, gender: 1 | 2): string =>
  chance.pick(surnames) + chance.pick(gender === Sex.male ? men : women)

/** Invented people, each with a phone number of their own. */
export function createPeople(store: Store, tenantId: string, chance: Chance) {
  // The last eight digits come from the number of customers: with none stored they are 10007919,
  // and each further customer adds 7919. They stay distinct up to about 11,000 customers, after
  // which the sum has nine digits and the slice cuts it.
  const phone = () =>
    `1${chance.pick(['35', '36', '58', '77', '86', '92'])}${String(10_000_000 + (store.customers.size + 1) * 7919).slice(0, 8)}`

  return {
    person(more: Partial<NewCustomer> = {}): Customer {
      const gender = chance.pick([1, 2] as const)
      const name = inventName(chance, gender)
      const twoDigits = (last: number) => String(chance.between(1, last)).padStart(2, '0')
      // Days stop at 28 so that the date exists in every month, February included.
      const birthday = `${chance.between(1968, 2003)}${twoDigits(12)}${twoDigits(28)}`
      // Six digits of region, eight of birthday, two drawn and one for the sex make 17. The last
      // is odd for men and even for women, as in real resident identity numbers.
      const certificateNo = withCheckCharacter(
        `330106${birthday}${String(chance.between(10, 99))}${chance.between(0, 4) * 2 + (gender === Sex.male ? 1 : 0)}`,
      )
      // `more` comes last, so a caller can fix any of the drawn values.
      return addCustomer(store, { tenantId, name, phone: phone(), gender, certificateNo, ...more })
    },
    company(): Customer {
      const manager = chance.pick(surnames) + chance.pick(women)
      const trade = chance.pick(companies)
      // Counts companies of the whole store, not only those of this tenant.
      const known = store.customers.all().filter(({ type }) => type === 2)
      // A trade that is already taken moves on to the next town: the first 云帆科技 is in 杭州, the
      // second in 宁波. After eight the towns start again.
      const namesakes = known.filter(({ name }) => name.includes(trade)).length
      return addCustomer(store, {
        tenantId,
        type: 2,
        name: `${towns[namesakes % towns.length]}${trade}有限公司`,
        phone: phone(),
        certificateType: 5,
        certificateNo: `91330108MA2H${1000 + known.length}7B`,
        managerName: manager,
        managerPhone: phone(),
      })
    },
  }
}

export type People = ReturnType<typeof createPeople>

/**
 * One weight for each of the 17 digits, in order, as the standard for resident identity numbers
 * sets them.
 */
const WEIGHTS = [7, 9, 10, 5, 8, 4, 2, 1, 6, 3, 7, 9, 10, 5, 8, 4, 2]

/**
 * The weighted sum modulo 11 picks the character by its position: a remainder of 0 gives `1`, and
 * 2 gives `X`. Expects exactly the 17 digits before it; with fewer, the sum is NaN and no
 * character is found.
 */
const withCheckCharacter = (digits: string) =>
  digits + '10X98765432'[WEIGHTS.reduce((sum, weight, index) => sum + weight * Number(digits[index]), 0) % 11]
