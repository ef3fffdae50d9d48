import { PayPattern } from '@/areas/billPlan/codes'
import { AmountRule, PayCycle } from '@/areas/fees/codes'
import { CONTRACT_NUMBER, ContractModel, PriceFloor } from '@/areas/tenantContracts/codes'
import { moduleMarkOf } from '@/areas/tenantContracts/rules/fields'
import { off, on, type Configuration } from '../../core/companySettings'
import { feeSubjects } from '../billPlan/generator'

const single = moduleMarkOf(ContractModel.oneHouse)
const management = feeSubjects.find(({ name }) => name === '管理费')!

export const configuration: Configuration = {
  decisions: {
    RENTER_CONTRACT_EXPIRE_SOON_REMIND: on(30),
    RENTER_CONTRACT_AUTO_POPUP_CODE: on(),
    CONTRACT_BREAK_ALLOW_HANDLE_BILL: on([1, 2, 3]),
    RENTER_BREAK_IS_ALLOW_EDIT_BILL: on({ feeAdd: '1', feeDelete: '1' }),
    RENTER_ADD_IS_ALLOW_EDIT_BILL: on({ feeAdd: '1', feeDelete: '1' }),
    RENTER_OWNER_CONTRACT_AUTO_POPUP_SIGN: on([1, 2]),
  },
  autoNumbers: { [CONTRACT_NUMBER]: true },
  fields: {
    [single]: { payPattern: { payPatternList: [{ type: PayPattern.daysBefore, default: 5 }] } },
  },
  departments: {
    // The riverside store asks more of its tenants, and leaves its staff less room.
    d112: {
      autoNumbers: { [CONTRACT_NUMBER]: false },
      decisions: {
        RENTER_CONTRACT_RENTAL_PRICE_LIMIT: on(PriceFloor.basePrice),
        RENTER_EXTEND_IS_ALLOW_EDIT_LESSEE: off,
        FINANCE_BILL_ALLOW_RENTER_ONSELF_APPLY_INVOICE: on({ type: 1 }),
      },
      fields: {
        [single]: {
          _mode: { renterAccount: { isPopup: 0 }, personalTalentInfo: { isShow: 0 } },
          customerInfo: { personal: { certificateType: { required: 1 } } },
          emergencyInfo: { required: 1 },
          customerResource: { required: 1 },
          predictBeginTime: { isShow: 1 },
          periodDate: { periods: [2], beforeDays: 30 },
          payPattern: {
            payPatternList: [{ checked: 0 }, { type: PayPattern.dayOfMonth, default: 5 }],
          },
          depositPeriodType: {
            depositPeriodTypeDiy: 1,
            depositPeriodTypeList_01: [
              { deposit: 1, periodType: 3, default: 1 },
              { deposit: 2, periodType: 1 },
            ],
          },
          otherExpenses: [
            {
              feeSubjectId: management.id,
              feeSubjectName: management.name,
              type: AmountRule.fixed,
              price: 80,
              periodMonth: PayCycle.withRent,
            },
          ],
          deliveryConfig: { required: 1, electMeter: { required: 1 }, waterMeter: { required: 1 } },
        },
      },
      customFields: {
        [single]: [
          {
            mark: 'purpose',
            required: 1,
            default: '自住',
            customFieldConfig: { name: '租赁用途', type: 1, optionValue: ['自住', '员工宿舍', '陪读'] },
          },
          { mark: 'pets', customFieldConfig: { name: '饲养宠物', type: 2, optionValue: ['猫', '狗', '其他'] } },
          { mark: 'plate', customFieldConfig: { name: '车牌号', type: 6 } },
        ],
      },
    },
  },
}
