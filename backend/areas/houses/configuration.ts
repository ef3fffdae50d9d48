import { on, type Configuration } from '../../core/companySettings'
import { entryId } from '../../core/dictionaries'

const houseFields = {
  decorationType: { required: 1, default: entryId('decoration', '精装') },
  label: { required: 0 },
  userLimit: { required: 1 },
}

export const configuration: Configuration = {
  fields: { 'house.whole': houseFields, 'house.share': houseFields },
  decisions: {
    VACANT_HOUSE_FOREWARNING_STATUS_MARK: on([
      { forewarningName: '正常', vacantDayMin: 0, vacantDayMax: 15 },
      { forewarningName: '预警', vacantDayMin: 16, vacantDayMax: 30 },
      { forewarningName: '严重', vacantDayMin: 31, vacantDayMax: 9999 },
    ]),
  },
}
