import { confirm, notice, openPopup } from '@/components/overlay/dialogs'
import { chooseRecord } from '@/components/pickers/chooseRecord'
import { toast } from '@/core/feedback'
import { okReply } from '@/core/request'
import { getFishPromotionNum, listOffShelf, listPutOn, promotionListPlatform } from '../api/promotion'
import { listablePlatforms, PlatformCode, platformName, Shelving, shelvingName } from '../codes'
import JobProgress from '../components/JobProgress.vue'
import PlatformPopup from '../components/PlatformPopup.vue'

export interface ListedHouse {
  id: string
  fullAddress: string
  lockedType?: number
}

/** The company runs one batch at a time; the progress of a running one is shown instead. */
export async function isFreeToShelve(): Promise<boolean> {
  const job = (await okReply(getFishPromotionNum()))?.data
  if (job && job.lastNum > 0) await openPopup(JobProgress, { job })
  return !!job && job.lastNum <= 0
}

const agreeToXianyu = () =>
  confirm({
    title: '闲鱼上架须知',
    list: ['房源须真实在租，图片、价格与实际一致', '房源出租后请及时下架', '违规房源可能被平台下架或处罚'],
    confirmText: '同意并上架',
  })

/** 1 deletes the listing as well. */
const askTmallRemoval = (address: string) =>
  chooseRecord<0 | 1>({
    title: '从天猫好房下架',
    tips: address,
    confirmText: '确定',
    choices: [
      { value: 0, title: '仅下架' },
      { value: 1, title: '下架并删除' },
    ],
  })

/** Puts one house on outside platforms or takes it off them; `preselected` is a platform's code. */
export async function shelve(house: ListedHouse, way: Shelving, preselected?: number): Promise<void> {
  if (house.lockedType === 1) return void toast('房源处于锁房状态，不可上下架')
  const platforms = (await isFreeToShelve()) && (await okReply(promotionListPlatform()))
  if (!platforms) return
  const offered = (platforms.data ?? [])
    .map(({ platform }) => platform)
    .filter(code => listablePlatforms.includes(code))
  const choice = await openPopup(PlatformPopup, { way, offered, preselected })
  if (!choice) return

  const { platformList, isFishReal } = choice
  const order = { houseIdList: [house.id], platformList }
  let request
  if (way === Shelving.on) {
    if (platformList.includes(PlatformCode.xianyu) && !(await agreeToXianyu())) return
    request = listPutOn({ ...order, isFishReal })
  } else if (platformList.length === 1 && platformList[0] === PlatformCode.tmall) {
    const isOffDelete = await askTmallRemoval(house.fullAddress)
    if (typeof isOffDelete !== 'number') return
    request = listOffShelf({ ...order, isOffDelete })
  } else request = listOffShelf(order)
  if (!(await okReply(request))) return
  const names = platformList.map(platformName).join('、')
  void notice({ title: `${shelvingName(way)}已提交`, tips: `${names}正在处理，结果将显示在上下架记录中` })
}
