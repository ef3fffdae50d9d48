import { listPayPeriodOtherFee } from '@/areas/houses/api/houses'
import { update } from '@/core/copy'
import { toast } from '@/core/feedback'
import { isShown } from '@/core/fieldConfig'
import type { Fen } from '@/core/money'
import { isServiceFailure, okReply } from '@/core/request'
import { listLeaseDiscountOptions } from '../../api/drafting'
import { listHousesByIds } from '../../api/houses'
import type { FormState } from './state'

/** What houses and department offer the rent for. `follow` is told the rent from before it was looked at again. */
export function useOffers(
  { form, fields, latest, house, answers }: FormState,
  follow: (before: Fen | undefined) => void,
) {
  /** Of a contract about several houses, a view may tell no more than which they are. */
  function askUnknown() {
    const houseIdList = form.houses.flatMap(house => (house.actualPrice === undefined ? house.houseId : []))
    const size = houseIdList.length
    return size ? okReply(listHousesByIds({ houseIdList, current: 1, size })) : undefined
  }

  /** The connection was lost before the house's rent schemes came. */
  let lacksSchemes = false

  /** The houses' prices and rent schemes, and the department's discounts. */
  async function loadOffers() {
    const hasDiscounts = isShown(fields.value.discount) && form.deptId
    const questions = Promise.all([
      house.value && listPayPeriodOtherFee({ id: house.value.houseId }, { silent: true }).catch(() => undefined),
      hasDiscounts
        ? okReply(listLeaseDiscountOptions({ storeId: form.deptId, contractType: form.modelType }))
        : undefined,
      askUnknown(),
    ])
    await latest.run('offers', questions, ([ofHouse, ofDepartment, found]) => {
      for (const house of form.houses)
        update(
          house,
          found?.data?.records.find(({ houseId }) => houseId === house.houseId),
        )
      update(answers, { schemes: ofHouse?.data ?? [], discounts: ofDepartment?.data })
      lacksSchemes = !!house.value && !ofHouse
      if (ofHouse && isServiceFailure(ofHouse)) toast(ofHouse.msg || '加载失败，请稍后再试')
    })
  }

  /** Before a save: false where the rent was worked out without the house's schemes, and has to be looked at again. */
  async function hasSchemes(): Promise<boolean> {
    if (!lacksSchemes) return true
    const { price } = form
    await loadOffers()
    if (lacksSchemes) return false
    follow(price)
    toast('已取得房源的价格方案，请核对租金和费用', 3000)
    return false
  }

  return { loadOffers, hasSchemes }
}
