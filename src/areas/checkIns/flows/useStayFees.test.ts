import { expect, it } from 'vitest'
import { reactive, ref } from 'vue'
import type { HouseFee } from '@/areas/houses/rules/prices'
import { useStayFees, type FeeChanges } from './useStayFees'

it('charges a fee that stays beside one that is gone, and whose change holds', () => {
  const [gone, stays] = [8800, 3000].map(
    price => ({ feeSubjectId: 'water', type: 1, price, periodMonth: 1 }) as HouseFee,
  )
  const ofHouse = ref([gone!, stays!])
  const stay = {
    ...{ beginTime: '2027-03-01', endTime: '2027-08-31', contractId: '' },
    ...{ periodMonth: 1, settlementMonth: 1, price: 0 },
  }
  const fees = useStayFees(reactive({ fees: undefined as FeeChanges | undefined }), {
    stay: () => stay,
    own: () => ({ ...stay, otherFeeList: [] }),
    ofHouse: () => ofHouse.value,
  })
  fees.change(fees.lines.value.map(fee => (fee.feeAmount === 8800 ? { ...fee, feeAmount: 5000 } : fee)))
  ofHouse.value = [stays!]
  fees.decide(fees.open.value[0]!, true)
  expect(fees.lines.value.map(({ feeAmount }) => feeAmount)).toEqual([3000, 5000])
})
