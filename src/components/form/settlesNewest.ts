import { mention } from '@/core/feedback'
import { showRecordAgain } from '@/core/navigation'
import { isInDoubt } from '@/core/request'
import { notice } from '../overlay/dialogs'

/** Fees or bills that were worked out for a form, and are asked for once more before it is saved. */
export interface WorkedOut {
  /** Undefined when nobody knows. Otherwise the newest ones are shown by then. */
  areNewest(): Promise<boolean | undefined>
}

/** Whether they may be saved as they stand. False: they have changed meanwhile, and the user looks at them first. */
export async function settlesNewest(shown: WorkedOut): Promise<boolean | undefined> {
  const areNewest = await shown.areNewest()
  if (areNewest === false) mention('费用有变化，请核对后再提交')
  if (areNewest !== undefined) return areNewest
  // They can't be worked out any more: the forms below begin with what has changed, and that may be this very save.
  showRecordAgain()
  if (isInDoubt()) void notice({ title: '上次提交可能已经成功', tips: '提交后没有收到回复，请返回核对记录' })
  return undefined
}
