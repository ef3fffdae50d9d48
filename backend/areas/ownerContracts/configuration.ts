import { PayPattern } from '@/areas/billPlan/codes'
import { OWNER_MODULE } from '@/areas/ownerContracts/rules/fields'
import { on, type Configuration } from '../../core/companySettings'

export const configuration: Configuration = {
  decisions: { OWNER_CONTRACT_EXPIRE_SOON_REMIND: on(60) },
  fields: {
    [OWNER_MODULE]: {
      contractMode: {
        contractMode1: { payPattern: { payPatternList: [{ type: PayPattern.daysBefore, default: 5 }] } },
      },
    },
  },
  departments: {
    // The riverside store pays by the half year or the year, and wants to know more of its owners.
    d112: {
      decisions: { OWNER_CONTRACT_TERM_DAYS: on() },
      fields: {
        [OWNER_MODULE]: {
          customerInfo: { personal: { certificateType: { required: 1 } } },
          owner: { paymentType: { required: 1, default: 1, unEditable: 1 } },
          contractMode: {
            contractMode1: {
              depositPeriodType: {
                depositPeriodTypeDiy: 1,
                depositPeriodTypeList_01: [
                  { deposit: 1, periodType: 6, default: 1 },
                  { deposit: 90, periodType: 12 },
                ],
              },
            },
          },
        },
      },
      customFields: {
        [OWNER_MODULE]: [
          {
            mark: 'fitting',
            required: 1,
            default: '精装',
            customFieldConfig: { name: '交房标准', type: 1, optionValue: ['毛坯', '简装', '精装'] },
          },
          { mark: 'keys', customFieldConfig: { name: '钥匙数量', type: 3 } },
        ],
      },
    },
  },
}
