/** What a reply without data comes to: nothing failed, there is nothing. */
export const NO_DATA = '暂无数据'

/** Whether asking again can't help: nothing is there, or the user has no right to see it. */
export const isFinal = (reason: string): boolean =>
  reason === NO_DATA || (reason.includes('权限') && !reason.includes('重试'))
