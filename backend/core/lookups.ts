import { create } from 'qrcode'
import {
  bankInfoOcr,
  checkSensitiveWords,
  enterpriseLicenseOcr,
  generateQrCode,
  getBankBranchByName,
  getBankName,
  getBankNameCode,
  identityCardOcr,
  searchBankBranches,
  verifyIdCardNo,
  type IdCardCheck,
} from '@/core/api/lookups'
import { parseIdCardNo } from '@/core/identity'
import { answer, fail } from '../context'
import { provinces } from './places'

/** The first digits of a card tell its bank. */
const banks: [digits: string, name: string, code: string][] = [
  ['622202', '中国工商银行', 'ICBC'],
  ['621700', '中国建设银行', 'CCB'],
  ['622848', '中国农业银行', 'ABC'],
  ['621661', '中国银行', 'BOC'],
  ['622260', '交通银行', 'COMM'],
  ['622588', '招商银行', 'CMB'],
  ['621098', '中国邮政储蓄银行', 'PSBC'],
  ['622908', '兴业银行', 'CIB'],
  ['622690', '中信银行', 'CITIC'],
]
const findBank = (cardNo: string) => banks.find(([digits]) => cardNo.replace(/\s/g, '').startsWith(digits))
export const nameOfBank = (cardNo = '') => findBank(cardNo)?.[1] ?? ''

const branchPlaces = `杭州分行营业部 杭州西湖支行 杭州文三路支行 杭州滨江支行 杭州软件园支行 杭州城北支行
  上海徐汇支行 上海浦东软件园支行 成都高新支行 南京鼓楼支行`.split(/\s+/)
const branches = banks.flatMap(([, bank], bankIndex) =>
  branchPlaces.map((place, index) => ({
    branchName: bank + place,
    branchNumber: `${102 + bankIndex}331${String(2010 + index * 37).padStart(6, '0')}`,
  })),
)
const MOST_BRANCHES = 50

/** Identity numbers begin with their province's code; the codes stand in the order of the provinces. */
const provinceCodes =
  '11 12 13 14 15 21 22 23 31 32 33 34 35 36 37 41 42 43 44 45 46 50 51 52 53 54 61 62 63 64 65'.split(' ')

function checkIdCardNo(number: string): IdCardCheck | { isTrue: 0 } {
  const identity = parseIdCardNo(number)
  if (!identity) return { isTrue: 0 }
  const province = Object.keys(provinces)[provinceCodes.indexOf(number.slice(0, 2))] ?? ''
  const isCapital = number.slice(2, 4) === '01'
  const city = isCapital ? (provinces[province]?.split(/\s+/)[0] ?? '') : ''
  return { isTrue: 1, gender: identity.gender, nation: '中国', province, city, birthday: identity.birthday }
}

export const sensitiveWords = ['高利贷', '赌博', '代开发票', '群租', '假证']

function drawQrCode(content: string): string {
  const { size, data } = create(content || fail('请输入内容')).modules
  const dots = [...data].map((isDark, index) => (isDark ? `M${index % size} ${Math.floor(index / size)}h1v1h-1z` : ''))
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${size} ${size}"><path d="${dots.join('')}"/></svg>`
  return `data:image/svg+xml,${encodeURIComponent(svg)}`
}

export const lookupHandlers = [
  answer(getBankName, ({ no }) => nameOfBank(no)),
  answer(getBankNameCode, ({ bankCardNo }) => {
    const [, bankName = '', bankCode = ''] = findBank(bankCardNo) ?? []
    return { bankName, bankCode }
  }),
  answer(searchBankBranches, ({ str }) =>
    branches
      .filter(({ branchName }) => str.split(/\s+/).every(word => branchName.includes(word)))
      .slice(0, MOST_BRANCHES),
  ),
  answer(getBankBranchByName, ({ name, bankName }) => {
    const found = branches.find(({ branchName }) => name && branchName.includes(name) && branchName.endsWith(bankName))
    return { data: found && { name: found.branchName, union_number: found.branchNumber } }
  }),
  answer(verifyIdCardNo, ({ str }) => checkIdCardNo(str)),
  answer(checkSensitiveWords, ({ str }) => {
    const sensitiveWordList = sensitiveWords.filter(word => str.includes(word))
    return { isFound: sensitiveWordList.length > 0 ? 1 : 0, sensitiveWordList }
  }),

  // Every picture is read as the same sample.
  answer(generateQrCode, ({ content }) => drawQrCode(content)),
  answer(identityCardOcr, () => ({
    name: '沈佳宜',
    idNo: '330102199205083045',
    addr: '浙江省杭州市上城区望江街道清江路188号',
  })),
  answer(enterpriseLicenseOcr, () => ({
    enterpriseName: '杭州云帆科技有限公司',
    legalPerson: '沈佳宜',
    regNum: '91330108MA2H1X6Q7B',
  })),
  answer(bankInfoOcr, () => ({ cardNum: '6222021202011234567', bankName: '中国工商银行' })),
]
