import { toast } from '@/core/feedback'

/** As it stood when its row got the focus, which only one row has. */
let former = ''

export const enterBank = (bank = ''): void => void (former = bank)

/** Whether the branch has to go, since another bank was typed. The same one's name may also have been completed. */
export function leavesBranch(bank = '', branch = ''): boolean {
  const isOther = !!branch && !!former && !bank.includes(former)
  if (isOther) toast('所属银行已变更，请重新填写支行')
  return isOther
}
