import { mention } from '@/core/feedback'

/** Fees or bills that were worked out for a form, and are asked for once more before it is saved. */
export interface WorkedOut {
  /** Undefined when nobody knows. Otherwise the newest ones are shown by then. */
  areNewest(): Promise<boolean | undefined>
}

/** Whether they may be saved as they stand. False: they have changed meanwhile, and the user looks at them first. */
export async function settlesNewest(shown: WorkedOut): Promise<boolean | undefined> {
  const areNewest = await shown.areNewest()
  if (areNewest === false) mention('费用有变化，请核对后再提交')
  return areNewest
}
