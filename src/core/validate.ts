// Tests for the rules of forms.

/** Stands under a password field. */
export const passwordTips = '6～16位字符，密码由字母+数字组合'
export const passwordMessage = `密码输入有误，${passwordTips}`

export const isPassword = (text: string): boolean => /^(?=.*[A-Za-z])(?=.*\d)\S{6,16}$/.test(text)

export const isEmail = (text: string): boolean => /^\w+([-+.']\w+)*@\w+([-.]\w+)*\.\w+([-.]\w+)*$/.test(text)
