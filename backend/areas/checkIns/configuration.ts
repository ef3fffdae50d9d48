/*
 * Declares the settings for check-ins and stays: rules and defaults for form fields, decisions,
 * and a department's own additions. It is plain data built once on loading, with codes and fee
 * subjects drawn from the modules that define them.
 */
import { CHECK_IN_MODULE, Settlement, STAY_MODULE } from '@/areas/checkIns/rules/fields'
import { on, type Configuration } from '../../core/companySettings'
import { feeSubjects } from '../billPlan/generator'

const required = { required: 1 }
/**
 * Found by name, and the `!` trusts that it exists: if the subject were renamed, reading
 * `service.id` below would throw while this module loads.
 */
const service = feeSubjects.find(({ name }) => name === '服务费')!

/**
 * Entries under `departments` have the same shape as the top level, `fields` by module and
 * `decisions` by name.
 */
export const configuration: Configuration = {
  fields: {
    [CHECK_IN_MODULE]: { moveInfo: { moveFee: { type: 1, date: 1, mounth: 1, day: 3 } } },
    [STAY_MODULE]: {
      customerInfo: {
        personal: { gender: { default: 1 }, certificateType: { required: 1, default: 1 } },
        enterprise: { certificateNo: required, businessLicensePng: required },
      },
      settlementMode: { default: Settlement.automatic },
      settlementMonth: { default: 1 },
    },
  },
  decisions: { HOUSE_CHECKIN_QUIT_ALLOW_UPDATE_BILL: on({ feeAdd: '1', feeDelete: '1' }) },
  departments: {
    // 滨江门店 asks more of whoever moves in.
    d112: {
      fields: {
        [CHECK_IN_MODULE]: {
          checkInInfo: { idType: required, idNo: required, frontIdCard: required },
          checkInMoreInfo: { profession: required, emergencyInfo1: required },
          togetherInfo: { phone: required, idType: required },
          moveInfo: { leavRoomDate: required },
          convention: { required: 1, default: 'tpl-convention' },
          otherExpenses: [{ feeSubjectId: service.id, feeSubjectName: service.name, periodMonth: 1, feeAmount: 60 }],
        },
      },
      decisions: { VACANT_CHECKIN_SMART_DEVICE_OPEN_TIME: on() },
    },
  },
}
