import { expect, test } from 'vitest'
import {
  coverScreen,
  endLoadings,
  leaveToast,
  liftCovers,
  loadings,
  mention,
  noteAct,
  toast,
  toastText,
} from './feedback'

test('a text goes along to the next screen only while the user has done nothing since', () => {
  toast('保存成功')
  leaveToast()
  expect(toastText.value).toBe('保存成功')
  toast('验证码错误')
  noteAct()
  expect(toastText.value).toBe('验证码错误')
  leaveToast()
  expect(toastText.value).toBe('')
})

test('what merely follows from an act is told where nothing else is told of that', () => {
  toast('月租金已更新')
  mention('付款周期已更新')
  expect(toastText.value).toBe('月租金已更新')
  noteAct()
  mention('付款周期已更新')
  expect(toastText.value).toBe('付款周期已更新')
  toast('')
})

test('what covers the screen makes way for a question, and comes back only for work that still lasts', () => {
  const [finish] = [coverScreen('一'), coverScreen('二')]
  const coverAgain = liftCovers()
  coverScreen('三')
  expect(loadings).toEqual([])
  finish!()
  coverAgain()
  expect(loadings.map(({ text }) => text)).toEqual(['二', '三'])
  // The session ends under the question, and takes the question with it.
  const coverOnceMore = liftCovers()
  endLoadings()
  coverOnceMore()
  expect(loadings).toEqual([])
})
