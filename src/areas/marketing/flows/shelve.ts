import { LockType } from '@/areas/houses/codes'
import { confirm, notice, openPopup } from '@/components/overlay/dialogs'
import { chooseRecord } from '@/components/pickers/chooseRecord'
import { toast, withLoading } from '@/core/feedback'
import { showAgain } from '@/core/navigation'
import { okReply, type Envelope } from '@/core/request'
import { getEarnestConfig, preListValidNimcoin } from '../api/equity'
import {
  getFishPromotionNum,
  listOffShelf,
  listPutOn,
  markFishReal,
  oneKeyMarkFishReal,
  oneKeyPutOff,
  oneKeyPutOn,
  preOneKeyMarkFishReal,
  preOneKeyValidNimcoin,
  promotionListPlatform,
  type PromotionQuery,
} from '../api/promotion'
import { listablePlatforms, paidPlatforms, PlatformCode, platformName, Shelving, shelvingName } from '../codes'
import JobProgress from '../components/JobProgress.vue'
import PlatformPopup from '../components/PlatformPopup.vue'
import { allows } from '../rules/platforms'

export interface ListedHouse {
  id: string
  fullAddress: string
  lockedType?: number
}

/** Houses by their ids, or every house of a query. */
export type Houses = { count: number; address?: string } & ({ houseIdList: string[] } | { query: PromotionQuery })

/** Covers the screen: on a slow line, a second tap would bring each question once more. */
const ask = <Data>(request: Promise<Envelope<Data>>) => withLoading(okReply(request))

/** The company runs one batch at a time; the progress of a running one is shown instead. */
async function isFreeToShelve(): Promise<boolean> {
  const reply = await ask(getFishPromotionNum())
  const job = reply?.data
  const isRunning = !!job && job.lastNum > 0
  if (isRunning) {
    await openPopup(JobProgress, { job })
    showAgain()
  }
  return !!reply && !isRunning
}

function isEmpty({ count }: Houses): boolean {
  if (!count) toast('请选择房源!')
  return !count
}

const agreeToXianyu = () =>
  confirm({
    title: '闲鱼上架须知',
    list: ['房源须真实在租，图片、价格与实际一致', '房源出租后请及时下架', '违规房源可能被平台下架或处罚'],
    confirmText: '同意并上架',
  })

/** 1 deletes the listing as well. */
const askTmallRemoval = (address: string | undefined) =>
  chooseRecord<0 | 1>({
    title: '从天猫好房下架',
    tips: address,
    confirmText: '确定',
    choices: [
      { value: 0, title: '仅下架' },
      { value: 1, title: '下架并删除' },
    ],
  })

function askAllowance(houses: Houses, isOneHouse: boolean) {
  if ('query' in houses) return preOneKeyValidNimcoin(houses.query)
  return preListValidNimcoin(isOneHouse ? {} : { houseIdList: houses.houseIdList })
}

interface Offer {
  /** A single platform isn't asked for where it is about a single house. */
  offered: number[]
  preselected?: number
  marksReal?: boolean
}

/** Answers whether the request went out. */
export async function shelveHouses(
  houses: Houses,
  way: Shelving,
  { offered, preselected, marksReal = false }: Offer,
): Promise<boolean> {
  if (isEmpty(houses)) return false
  if (!(await isFreeToShelve())) return false
  const isOn = way === Shelving.on
  const isBrief = offered.length === 1 && houses.count === 1
  const costsCoins = isOn && offered.some(code => paidPlatforms[code])
  const allowance = costsCoins ? await ask(askAllowance(houses, isBrief)) : {}
  if (!allowance) return false
  // Asked about no house in particular, a gateway may not count how many there can be.
  const count = isBrief ? undefined : houses.count
  const unaffordable = costsCoins ? offered.filter(code => !allows(allowance.data, code, count)) : []
  if (offered.length === 1 && unaffordable.length) {
    await notice({ title: '推广币余额不足', tips: `暂不可上架到${platformName(offered[0]!)}，请先在电脑端充值` })
    return false
  }
  // A single house's button says enough, but for Xianyu's mark of a real house.
  const needsAsking = !isBrief || (isOn && offered[0] === PlatformCode.xianyu)
  // Whoever works down the cards one by one has nothing to close.
  const submit = (choice: PlatformChoice) => send(houses, way, choice, isBrief)
  if (!needsAsking) return submit({ platformList: offered, isFishReal: 0 })
  const isSent = await openPopup(PlatformPopup, {
    ...{ way, offered, unaffordable, marksReal, submit },
    preselected: offered.find(code => code === preselected),
  })
  return !!isSent
}

interface PlatformChoice {
  platformList: number[]
  isFishReal: 0 | 1
}

async function send(
  houses: Houses,
  way: Shelving,
  { platformList, isFishReal }: PlatformChoice,
  isBrief = false,
): Promise<boolean> {
  const isOn = way === Shelving.on
  if (isOn && platformList.includes(PlatformCode.xianyu) && !(await agreeToXianyu())) return false
  const asksRemoval = !isOn && platformList.length === 1 && platformList[0] === PlatformCode.tmall
  const isOffDelete = asksRemoval ? await askTmallRemoval(houses.address) : undefined
  if (asksRemoval && typeof isOffDelete !== 'number') return false

  let request
  if ('query' in houses) {
    const order = { ...houses.query, selectedPlatform: platformList }
    request = isOn
      ? oneKeyPutOn({ ...order, isFishReal })
      : oneKeyPutOff(isOffDelete ? { ...order, isOffDelete } : order)
  } else {
    const order = { houseIdList: houses.houseIdList, platformList }
    request = isOn
      ? listPutOn({ ...order, isFishReal })
      : listOffShelf(typeof isOffDelete === 'number' ? { ...order, isOffDelete } : order)
  }
  if (!(await ask(request))) return false
  const names = platformList.map(platformName).join('、')
  const title = `${shelvingName(way)}已提交`
  if (isBrief) toast(title, 2000)
  else void notice({ title, tips: `${names}正在处理，结果将显示在上下架记录中` })
  return true
}

interface HouseOffer {
  /** The platform of the history that is shown. The app may not offer it otherwise. */
  preselected?: number
  /** Only platforms for which the company has coins can be chosen. */
  needsCoins?: boolean
}

/** Puts one house on outside platforms or takes it off them. */
export async function shelve(
  house: ListedHouse,
  way: Shelving,
  { preselected, needsCoins }: HouseOffer = {},
): Promise<void> {
  if (house.lockedType === LockType.openEnded) return void toast('房源处于锁房状态，不可上下架')
  if (!(await isFreeToShelve())) return
  const [platforms, allowance] = await Promise.all([
    ask(promotionListPlatform()),
    needsCoins ? ask(preListValidNimcoin({ platform: null })) : undefined,
  ])
  if (!platforms || (needsCoins && !allowance)) return
  const offered = (platforms.data ?? [])
    .map(({ platform }) => platform)
    .filter(code => listablePlatforms.includes(code))
  const unaffordable = way === Shelving.on ? offered.filter(code => !allows(allowance?.data, code)) : []
  await openPopup(PlatformPopup, {
    ...{ way, offered, unaffordable, marksReal: false },
    // Whoever can't list on Xianyu now chooses afresh.
    preselected: allowance?.data?.isAllowPushFish === 0 ? undefined : preselected,
    submit: choice => send({ houseIdList: [house.id], count: 1, address: house.fullAddress }, way, choice),
  })
}

/** Vouches for houses on Xianyu with the company's deposit. */
export async function markAsReal(houses: Houses): Promise<boolean> {
  if (isEmpty(houses)) return false
  const whole = 'query' in houses ? { ...houses.query, selectedPlatform: [PlatformCode.xianyu] } : undefined
  if (!(await isFreeToShelve()) || !(await ask(whole ? preOneKeyMarkFishReal(whole) : preListValidNimcoin({}))))
    return false
  const idList = 'houseIdList' in houses ? houses.houseIdList : []
  const isMarked = await confirm({
    title: `将${houses.count}套房源标记为真实房源`,
    tips: (await ask(getEarnestConfig()))?.data?.useRules,
    submit: async () => !!(await okReply(whole ? oneKeyMarkFishReal(whole) : markFishReal({ idList }))),
  })
  if (isMarked) toast('标记成功')
  return isMarked
}
