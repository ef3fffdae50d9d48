/*
 * Plain data for the settings of houses: field rules for whole and shared houses, a department's
 * additions put together by spreading smaller objects, and the bands of vacant days behind the
 * warnings. Both kinds of house point at one houseFields object, so a change to it reaches both.
 */
import { on, type Configuration } from '../../core/companySettings'
import { entryId } from '../../core/dictionaries'

const houseFields = {
  decorationType: { required: 1, default: entryId('decoration', '精装') },
  label: { required: 0 },
  userLimit: { required: 1 },
}

const written = {
  title: { autoGen: 1 },
  promotionDesc: { autoGen: 1 },
  tag: { list: [entryId('houseTag', '拎包入住')] },
}
/**
 * Merged beside the generated texts for a whole house; in a shared house those texts go under
 * subRoom instead.
 */
const strict = {
  houseBizMode: { isShow: 1, list: [1, 2] },
  unit: { required: 1 },
  commission: { required: 1, default: { settlementMethod: 2, percent: 50 } },
}

export const configuration: Configuration = {
  // The operations centre asks more of a new house, numbers its rooms and has its texts written.
  departments: {
    d110: {
      fields: {
        'house.whole': { ...strict, ...written },
        'house.share': { ...strict, subRoom: { ...written, roomName: { genWay: 2 } } },
      },
    },
  },
  fields: { 'house.whole': houseFields, 'house.share': houseFields },
  decisions: {
    VACANT_HOUSE_FOREWARNING_STATUS_MARK: on([
      { forewarningName: '正常', vacantDayMin: 0, vacantDayMax: 15 },
      { forewarningName: '预警', vacantDayMin: 16, vacantDayMax: 30 },
      { forewarningName: '严重', vacantDayMin: 31, vacantDayMax: 9999 },
    ]),
  },
}
