import type { ListingAllowance } from '../api/equity'
import type { Platform } from '../api/promotion'
import { AccountStatus, paidPlatforms, PlatformCode, platformName } from '../codes'

const NO_LIMIT = 999_999

/**
 * Whether the company's coins reach for so many more houses on the platform; without a number, whether it may list there at
 * all. What isn't told doesn't forbid it.
 */
export function allows(allowance: ListingAllowance | undefined, platform: number, count = 0): boolean {
  const name = paidPlatforms[platform]
  if (!name) return true
  const most = allowance?.[`canOnShelvesHouseQuantity${name}`] ?? NO_LIMIT
  return allowance?.[`isAllowPush${name}`] !== 0 && (most === NO_LIMIT || count <= most)
}

const USER_IN_ORDER = 1
const auditTexts: Partial<Record<number, string>> = { 0: '待完善信息', 1: '审核中', 3: '审核驳回' }

/** Why the company can't work with a platform; nothing while its account is open. */
export function accountProblem({ platform, status, userStatus, auditStatus = -1 }: Platform): string | undefined {
  if (status === AccountStatus.open) return undefined
  if (status === AccountStatus.frozen)
    return platform === PlatformCode.xianyu
      ? '您已提交解绑申请，账号已冻结，不可再上架房源到闲鱼平台'
      : `您已提交关闭渠道申请，${platformName(platform)}发房渠道已冻结，不可再上架房源到${platformName(platform)}平台。`
  const notOpened = `${platformName(platform)}发房渠道未开通，请先在电脑端开通`
  if (status !== AccountStatus.notActivated)
    return status === AccountStatus.underReview ? '审核中' : (auditStatus && auditTexts[auditStatus]) || notOpened
  if (typeof userStatus !== 'number') return notOpened
  return (userStatus === USER_IN_ORDER && auditTexts[auditStatus]) || '账号异常'
}
