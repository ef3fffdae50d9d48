/*
 * Gathers the settings of work orders into one constant: rules and defaults for the form fields,
 * on/off decisions, and a block for department d112 that gives some of the same keys other values.
 * The ids of default entries and of the cleaning fee are looked up while the module loads, so the
 * dictionaries have to be filled before it.
 */
import { Undertaker } from '@/areas/workOrders/codes'
import { VisitWindow } from '@/areas/workOrders/rules/visits'
import { off, on, type Configuration } from '../../core/companySettings'
import { entryId, feeSubjectGroups } from '../../core/dictionaries'

/**
 * The `!` makes the tag a precondition: without a subject tagged HOUSE_CLEANING_FEE, reading
 * `cleaningFee.id` below throws while the module loads.
 */
const cleaningFee = feeSubjectGroups.flatMap(group => group.metaList).find(({ tag }) => tag === 'HOUSE_CLEANING_FEE')!

/** Work is accepted, and suppliers are settled with then. */
const accepted = on(1)

/**
 * A key can stand at both levels: CLEAN_ACCEPTANCE is `accepted` at the top, but has `onOff: 0`
 * under d112. The cleaning slots leave 12 to 14 uncovered, and just the one from 18 to 20 has an
 * `upperLimit`, of 1.
 */
export const orderConfiguration: Configuration = {
  fields: {
    'workorder.repair': {
      channelSourceId: { required: 1, default: entryId('repairSource', '员工录入') },
      promotionDesc: { required: 1 },
      visitDateNew: { required: 1, type: VisitWindow.withinDays, value2: '15' },
    },
    'workorder.clean': {
      channelSourceId: { required: 1, default: entryId('cleaningSource', '员工录入') },
      cleanType: { required: 1, default: entryId('cleaningKind', '日常保洁') },
      visitDateNew: { required: 1, type: VisitWindow.withinDays, value2: '30' },
      visitTimeNew: {
        required: 1,
        list: [
          { minValue: 8, maxValue: 12, restriction: 0 },
          { minValue: 14, maxValue: 18, restriction: 0 },
          { minValue: 18, maxValue: 20, restriction: 1, upperLimit: 1 },
        ],
      },
    },
    'workorder.complaint': { channelSourceId: { required: 1, default: entryId('complaintSource', '员工录入') } },
  },
  decisions: {
    REPAIR_ACCEPTANCE: accepted,
    CLEAN_ACCEPTANCE: accepted,
    DISTRIBUTION_ACCEPTANCE: accepted,
    UNIVERSAL_ACCEPTANCE: accepted,
    REPAIR_MUST_RELATED: off,
  },
  departments: {
    d112: {
      fields: {
        'workorder.clean': { visitDateNew: { reservationPeriod: [1, 2, 3, 4, 5] } },
        'workorder.repair/subject': { completePicIdList: { default: 1 } },
        'workorder.clean/subject': {
          isMergeRecentBill: { default: 1, unEditable: 1 },
          subjectList: [
            {
              feeSubjectId: cleaningFee.id,
              feeSubjectName: cleaningFee.name,
              feeSubjectIdUnEditable: 1,
              undertaker: Undertaker.company,
              money: 80,
            },
          ],
        },
      },
      decisions: { REPAIR_MUST_RELATED: on(), CLEAN_MUST_RELATED: on(), CLEAN_ACCEPTANCE: { onOff: 0, value: '1' } },
    },
  },
}
