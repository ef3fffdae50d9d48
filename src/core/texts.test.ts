/*
 * Runs the core text helpers over tables of input and expected output: money, typed numbers,
 * phones, certificates, stored choices, URLs and JSON. Nearly all are plain functions from input
 * to result, so the rows don't depend on one another. The identity tests share one fixed day,
 * because an age would otherwise change with the clock. The list of certificates is the exception
 * to plain results: there the test also looks at what the call did to its argument.
 */
import { describe, expect, test } from 'vitest'
import { takeCertificateNo, validateCertificateList, validateCertificateNo } from './certificate'
import { parseDate } from './date'
import { hasIdCardForm, isIdCardNo, parseIdCardNo } from './identity'
import { filterRate, formatAmountUnit, formatMoney, formatRent, toFen } from './money'
import { filterDigitInput, limitNumberInput, limitSignedNumberInput } from './number'
import { getOptionLabel } from './options'
import {
  cleanPhone,
  isAccount,
  isGoodPhone,
  isServicePhone,
  isValidPhone,
  joinPhone,
  maskPhone,
  parsePhone,
} from './phone'
import { appendUrlParams, maskNumber, parseJsonSafe } from './text'

// Amounts are whole fen, 100 to the yuan. toFen goes from yuan to fen, and the formatters start
// from fen.
describe('money', () => {
  // 1.005 * 100 is 100.49999999999999 in binary floating point, so plain rounding would give 100
  // and not 101. Empty, missing and unreadable input counts as 0, and toBe would also tell a -0
  // from it.
  test.each([
    ['1.005', 101],
    ['19.9', 1990],
    [-0.07, -7],
    ['', 0],
    [undefined, 0],
    ['abc', 0],
  ])('%s yuan are %i fen', (yuan, fen) => {
    expect(toFen(yuan)).toBe(fen)
  })

  test('writes yuan with two decimals', () => {
    // The arrow passes the amount alone; given directly to map, formatMoney would get the index
    // where its options belong.
    expect([5, 100_000_000, -123_456, undefined].map(fen => formatMoney(fen))).toEqual([
      '0.05',
      '1,000,000.00',
      '-1,234.56',
      '0.00',
    ])
  })

  test('puts the sign before the symbol, and writes a rent plainly', () => {
    // Plain leaves out the thousands separator and the closing zero: -150,050 fen are -1500.5, not
    // -1,500.50.
    expect(formatMoney(-150_050, { symbol: true, plain: true })).toBe('-¥1500.5')
    expect([1, 0].map(fen => formatMoney(fen, { signed: true }))).toEqual(['+0.01', '0.00'])
    // Short drops closing zeros too but keeps the separators, so 51,769,870 fen become 517,698.7.
    expect([51_769_870, 199, 0].map(fen => formatMoney(fen, { short: true }))).toEqual(['517,698.7', '1.99', '0'])
    expect([formatRent(540_000), formatRent(540_000, { symbol: true })]).toEqual(['5400元/月', '¥5400/月'])
  })

  // The plus marks an amount that two decimals can't hold: 1,234,500 fen are 1.2345万, written
  // 1.23万+. It stands there after rounding up as well, as with 1,234.5678万, while an exact 2.00万
  // goes without.
  test.each([
    [undefined, '0元'],
    [99_999, '999.99元'],
    [123_456, '1,234.56元'],
    [-150_000, '-1,500元'],
    [2_000_000, '2.00万'],
    [1_234_500, '1.23万+'],
    [1_234_567_800, '1,234.57万+'],
    [20_000_000_000, '2.00亿'],
  ])('%s fen are %s in small places', (fen, expected) => {
    const { value, unit } = formatAmountUnit(fen)
    expect(value + unit).toBe(expected)
  })

  test('rounds rates', () =>
    expect([33.333, 12.5, 0, undefined].map(filterRate)).toEqual(['33.33%', '12.5%', '0%', '0%']))
})

describe('numbers being typed', () => {
  // A dot at the end and the text 0.0 stay, since more digits may follow. With no min given, 0.5
  // is raised to 1; with min 0 it is kept. Surplus decimals are cut off, and dot: 0 removes the
  // dot itself.
  test.each([
    ['12.345', { min: 0, max: 100 }, '12.34'],
    ['12.', { min: 0 }, '12.'],
    ['0.0', {}, '0.0'],
    ['0.5', {}, '1'],
    ['007', {}, '7'],
    ['00.5', { min: 0 }, '0.5'],
    ['120', { max: 100 }, '100'],
    ['7.', { dot: 0 }, '7'],
    ['x', {}, ''],
  ])('%s becomes %s', (typed, limits, expected) => {
    expect(limitNumberInput(typed, limits)).toBe(expected)
  })

  test('a sign alone stays', () => {
    // Cutting, not rounding, turns -3.456 into -3.45. Text without a number gives 0 here, where
    // limitNumberInput gives an empty string.
    expect(['-', ' -3.456', '-200', 'x'].map(typed => limitSignedNumberInput(typed, { min: -100, max: 100 }))).toEqual([
      '-',
      '-3.45',
      '-100',
      '0',
    ])
  })

  test('keeps digits', () => {
    // Leading zeros go along with the letters. The second argument lets a hyphen through and turns
    // a long dash into one; the fourth is the highest value, so 45 becomes 31.
    expect([filterDigitInput('07a8'), filterDigitInput('0571—88', true), filterDigitInput('45', false, 31)]).toEqual([
      '78',
      '571-88',
      '31',
    ])
  })
})

describe('phone numbers', () => {
  // The code +86 is assumed when none is given and is left out of the kept value, while another
  // code stays in front with a hyphen. Text holding two numbers is passed on whole.
  test.each([
    ['13800000001', '+86', '13800000001', '13800000001'],
    ['+86-13800000001', '+86', '13800000001', '13800000001'],
    ['+8613800000001', '+86', '13800000001', '13800000001'],
    ['138 0000 0001', '+86', '13800000001', '13800000001'],
    ['8613800000001', '+86', '13800000001', '13800000001'],
    ['0571-88888888 13800000001', '+86', '0571-88888888 13800000001', '0571-88888888 13800000001'],
    ['+852-51234567', '+852', '51234567', '+852-51234567'],
    ['+85251234567', '+852', '51234567', '+852-51234567'],
    ['0571-88888888', '+86', '0571-88888888', '0571-88888888'],
    ['', '+86', '', ''],
  ])('%s is split and kept', (value, areaCode, localPhone, kept) => {
    expect(parsePhone(value)).toEqual({ areaCode, localPhone, value: kept })
    // Joining the parts and parsing them again must end at the same kept value, so a stored number
    // doesn't change by being opened and saved.
    expect(parsePhone(joinPhone(areaCode, localPhone)).value).toBe(kept)
  })

  test('tells a number that can be called', () => {
    const valid = ['13800000001', '013800000001', '+852-51234567']
    const invalid = ['12800000001', '1380000000', '+852-512345678', '+852-5123', '0571-88888888', '', undefined]
    // Filtering for the wrong answers and expecting an empty list makes a failure name the numbers
    // concerned.
    expect(valid.filter(value => !isValidPhone(value))).toEqual([])
    expect(invalid.filter(value => isValidPhone(value))).toEqual([])
    expect(invalid.filter(value => isGoodPhone(value))).toEqual([])
    // A pattern given by the caller takes the place of the usual one, which refuses numbers
    // beginning with 128.
    expect(isValidPhone('12800000001', /^1\d{10}$/)).toBe(true)
    // An account is held to a stricter form: the leading 0 that can be dialled is refused.
    expect(['13800000001', '013800000001', '+852-51234567'].map(isAccount)).toEqual([true, false, true])
    const services = ['0571-88888888', '057188888888', '01088888888', '4008001234', '10086', '95598', '13800000001']
    expect(services.filter(value => !isServicePhone(value))).toEqual([])
    expect(['0571888', '1380000000', '88888888', ''].filter(isServicePhone)).toEqual([])
  })

  test('cleans what is typed', () => {
    expect(cleanPhone('138 0000-0001x', { maxLength: 11 })).toBe('13800000001')
    expect(cleanPhone('0138', { trimLeadingZero: true })).toBe('138')
    // A landline keeps its leading 0 and all 12 digits, in spite of both the trimming and the
    // limit of 11.
    expect(cleanPhone('0571-88888888', { trimLeadingZero: true, maxLength: 11 })).toBe('057188888888')
    // Invisible direction marks surround this number and no-break spaces divide it. The country
    // code has to go before the limit of 11 applies, or the last digits would be lost.
    const fromAddressBook = '\u202d+86\u00a0138\u00a00000\u00a00001\u202c'
    for (const pasted of ['+86 138 0000 0001', '008613800000001', '8613800000001', fromAddressBook])
      expect(cleanPhone(pasted, { maxLength: 11 })).toBe('13800000001')
    expect(cleanPhone('0571-88', { keepSeparators: true })).toBe('0571-88')
    expect(cleanPhone('+44 20-7946 0958', { keepSeparators: true })).toBe('+4420-79460958')
  })

  test('masks', () => {
    // A number that is masked already comes back unchanged, and so does one of five characters,
    // while six still get two stars in the middle.
    expect(['13812345678', '+852-51234567', '138****5678', '123456', '12345'].map(maskPhone)).toEqual([
      '138****5678',
      '+852-****4567',
      '138****5678',
      '12**56',
      '12345',
    ])
  })
})

// The type decides how much stays visible: 1 leaves six and four characters, 2 leaves three and
// four, 3 leaves two and three. It may come as a number or as text. A type that isn't known hides
// everything.
test.each([
  ['110101199003074514', 1, '110101********4514'],
  ['13812345678', 2, '138****5678'],
  ['13812345678', '3', '13******678'],
  ['zhangsan@example.com', 'email', 'zh****an@example.com'],
  ['ab@example.com', 'email', 'a**b@example.com'],
  ['-', 1, '-'],
  ['secret', 'x', '******'],
])('hides %s by type %s', (value, type, expected) => {
  expect(maskNumber(value, type)).toBe(expected)
})

describe('identity numbers', () => {
  const today = parseDate('2024-05-20')!
  test('reads birthday, gender and age by the calendar', () => {
    // On 20 May 2024 the birthday of 31 December is still ahead, so 2024 - 1949 = 75 counts as 74.
    // The 17th digit, an even 2, gives the gender.
    expect(parseIdCardNo('11010519491231002X', today)).toEqual({ birthday: '1949-12-31', gender: 2, age: 74 })
    // The age goes up on the birthday itself, and a small x serves as check character too.
    expect(parseIdCardNo('11010519491231002x', parseDate('2024-12-31')!)?.age).toBe(75)
  })

  test.each([
    ['110105194912310021', false, 'the check character is wrong'],
    ['110105199002300026', false, 'there is no 30 February'],
    ['110105490100002', false, 'there is no day 0'],
    ['110105491231002', true, 'an older number of 15 digits'],
    [undefined, false, 'nothing was typed'],
  ])('%s: %s, %s', (number, expected, _reason) => {
    expect(isIdCardNo(number)).toBe(expected)
    // This holds for the valid row as well: a number of 15 digits is accepted, but no birthday or
    // age is read from it.
    expect(parseIdCardNo(number, today)).toBeUndefined()
  })

  test('are known by their form alone where nobody computes the check character', () => {
    const rightForm = ['110105194912310021', '11010519491231002x', '11010549123100X']
    // In turn: month 13, day 32, a year in the 1700s, a space in place of a digit, and nothing at
    // all.
    const wrongForm = ['110105194913310021', '110105194912320021', '110105174912310021', '1101051949 2310021', '']
    expect([...rightForm, ...wrongForm].filter(hasIdCardForm)).toEqual(rightForm)
  })

  // An empty result means no problem. Spaces don't count for kind 1, so the first row has 18
  // characters. The text for kind 2 is longer than 18 and still passes.
  test.each<[string, number, string, string]>([
    ['1101 0519 4912 3100 2X', 1, '', ''],
    ['1101051949123100211', 1, '委托人证件号码', '委托人证件号码不能超过18位'],
    ['91330100-ma27', 5, '', '统一社会信用代码仅支持输入字母和数字'],
    ['passport with many characters', 2, '', ''],
  ])('%s of kind %i', (number, type, label, problem) => {
    expect(validateCertificateNo(number, type, label)).toBe(problem)
  })

  // What was there before matters. A digit typed in front of a full number is refused, as cutting
  // would push out the last one. A number that was too long already may get shorter step by step,
  // from 20 to 19. The limit of 10 bears on kind 2, where spaces count.
  test.each([
    ['110101 19900307 4477', '', 1, '110101199003074477'],
    ['1'.repeat(22), '', 1, '1'.repeat(18)],
    ['9110101199003074477', '110101199003074477', 1, '110101199003074477'],
    ['1'.repeat(19), '1'.repeat(20), 1, '1'.repeat(19)],
    ['E 1234567890', '', 2, 'E 12345678'],
    ['E 1234567890', 'E 12345678901', 2, 'E 1234567890'],
  ])('keeps of the input %s, after %s, of kind %i: %s', (text, before, type, kept) => {
    expect(takeCertificateNo(text, before, type, 10)).toBe(kept)
  })

  test('a list is normalised up to the first problem', () => {
    const people = [
      { certificateNo: ' 9133 ', certificationType: 5 },
      { certificateNo: '1'.repeat(19), certificationType: 1 },
    ]
    expect(validateCertificateList(people, '同住人证件号码')).toBe('同住人证件号码不能超过18位')
    // The trimmed number is written back into the caller's own entry, although the next entry
    // fails.
    expect(people[0]?.certificateNo).toBe('9133')
  })
})

test('names stored choices', () => {
  // 0 is a stored choice with a name of its own and must not be taken for a missing value.
  expect([0, ''].map(value => getOptionLabel('marriageData', value))).toEqual(['未婚', ''])
  expect(['101', 5].map(value => getOptionLabel('checkIntPayData', value))).toEqual(['首期付', ''])
})

// A query that is already there decides the place, whatever the flag says: rows four and five show
// both cases. The flag counts only for an address with a hash and no query.
test.each([
  ['a?x=1', { y: 2 }, true, 'a?x=1&y=2'],
  ['a#/p', 'y=2', true, 'a#/p?y=2'],
  ['a#/p', 'y=2', false, 'a?y=2#/p'],
  ['a#/p?x=1', 'y=2', false, 'a#/p?x=1&y=2'],
  ['a?x=1#/p', 'y=2', true, 'a?x=1&y=2#/p'],
  ['a', '', true, 'a'],
])('%s with %o', (url, params, intoHash, expected) => {
  expect(appendUrlParams(url, params, intoHash)).toBe(expected)
})

test('unreadable JSON gives the fallback', () => {
  expect(parseJsonSafe('{"type":2}', {})).toEqual({ type: 2 })
  // The texts null and "" are valid JSON, yet they give the fallback like broken text does.
  for (const text of ['{', '', 'null', '""', undefined]) expect(parseJsonSafe(text, 'none')).toBe('none')
})
