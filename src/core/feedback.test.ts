import { expect, test } from 'vitest'
import { leaveToast, noteAct, toast, toastText } from './feedback'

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
