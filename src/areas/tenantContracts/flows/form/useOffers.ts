import { listPayPeriodOtherFee } from '@/areas/houses/api/houses'
import { filledOf, update } from '@/core/copy'
import { toast } from '@/core/feedback'
import { isShown } from '@/core/fieldConfig'
import { isServiceFailure } from '@/core/request'
import { listLeaseDiscountOptions } from '../../api/drafting'
import { listHousesByIds } from '../../api/houses'
import type { ContractHouse } from '../../api/record'
import type { FormState } from './state'

const silent = { silent: true } as const
const NOTHING = { data: undefined, msg: '' }
/** A refusal is an answer: the rent goes without it. */
const unlessLost = <Reply>(request: Promise<Reply>) => request.catch(() => undefined)

/** What houses and department offer the rent for. */
export function useOffers({ form, config, fields, latest, house, answers }: FormState) {
  /** Of a contract about several houses, a view may tell no more than which they are, and of its one house not the least rent. */
  function askUnknown() {
    const isUntold = ({ actualPrice, basePrice }: ContractHouse) =>
      actualPrice === undefined || (!!house.value && basePrice === undefined)
    const houseIdList = form.houses.filter(isUntold).map(({ houseId }) => houseId)
    const size = houseIdList.length
    return size ? unlessLost(listHousesByIds({ houseIdList, current: 1, size }, silent)) : NOTHING
  }

  async function askDiscounts() {
    // The department's settings say whether it grants any.
    await config.loaded()
    const query = { storeId: form.deptId, contractType: form.modelType }
    return isShown(fields.value.discount) && form.deptId ? unlessLost(listLeaseDiscountOptions(query, silent)) : NOTHING
  }

  /** The connection was lost before all of it came. */
  let isIncomplete = false

  /** The houses' prices and rent schemes, and the department's settings and discounts. */
  async function loadOffers() {
    const questions = Promise.all([
      house.value ? unlessLost(listPayPeriodOtherFee({ id: house.value.houseId }, silent)) : NOTHING,
      askDiscounts(),
      askUnknown(),
    ])
    await latest.run('offers', questions, offers => {
      const [ofHouse, ofDepartment, found] = offers
      for (const house of form.houses) {
        const listed = found?.data?.records.find(({ houseId }) => houseId === house.houseId)
        // What the form knows of it stays.
        update(house, listed, filledOf(house))
      }
      update(answers, { schemes: ofHouse?.data ?? [], discounts: ofDepartment?.data })
      isIncomplete = offers.some(reply => !reply)
      const broken = offers.find(reply => reply && isServiceFailure(reply))
      if (broken) toast(broken.msg || '加载失败，请稍后再试')
    })
  }

  /** Asks again for what was lost: before a choice among it. False while it hasn't come. */
  async function completeOffers(): Promise<boolean> {
    if (!isIncomplete) return true
    await loadOffers()
    if (isIncomplete) return false
    toast('已取得房源的价格方案，请核对租金和费用', 3000)
    return true
  }

  return {
    loadOffers,
    completeOffers,
    /** Before a save: false where the rent was worked out without some of it, and has to be looked at again. */
    async hadOffers(): Promise<boolean> {
      const wasComplete = !isIncomplete
      return (await completeOffers()) && wasComplete
    },
  }
}
