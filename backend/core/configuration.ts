import {
  bizNumberConfigVerifyIsOn,
  bizTipsReadAdd,
  checkBizTipsRead,
  configGet,
  getBizDecision,
  getBizListSortConfig,
  getUserPreferenceConfig,
  isSmsConfigEnabledByMark,
  saveBizListSortConfig,
  saveUserPreferenceConfig,
  type Decision,
  type FieldConfiguration,
  type ListPreference,
} from '@/core/api/configuration'
import { answer, type Context } from '../context'
import { dictionaryEntries } from './dictionaries'

const entryId = (name: Parameters<typeof dictionaryEntries>[0], entry: string) =>
  dictionaryEntries(name).find(row => row.name === entry)?.id

const houseFields: FieldConfiguration['fieldsObj'] = {
  decorationType: { required: 1, default: entryId('decoration', '精装') },
  label: { required: 0 },
  userLimit: { required: 1 },
}
const cash = entryId('payMethod', '现金')

/** What the company has set for the forms of a module; forms keep their own rules for the rest. */
const fieldConfigurations: Record<string, FieldConfiguration['fieldsObj']> = {
  'house.whole': houseFields,
  'house.share': houseFields,
  'finance.default': {
    paymentMethod: { required: 1, default: cash },
    collectionPaymentMethod: { required: 1, default: cash },
  },
}

const json = JSON.stringify

/** What the company has decided, by mark; nothing is known of the others. */
const decisions: Record<string, Decision> = {
  VACANT_HOUSE_FOREWARNING_STATUS_MARK: {
    onOff: 1,
    value: json([
      { forewarningName: '正常', vacantDayMin: 0, vacantDayMax: 15 },
      { forewarningName: '预警', vacantDayMin: 16, vacantDayMax: 30 },
      { forewarningName: '严重', vacantDayMin: 31, vacantDayMax: 9999 },
    ]),
  },
  DOOR_LOCK_LOW_BATTERY_WARNING: { onOff: 1, value: '20' },
  RENTER_CONTRACT_EXPIRE_SOON_REMIND: { onOff: 1, value: '30' },
  OWNER_CONTRACT_EXPIRE_SOON_REMIND: { onOff: 1, value: '60' },
  CONTRACT_BREAK_ALLOW_HANDLE_BILL: { onOff: 1, value: json([1, 2, 3]) },
  RENTER_BREAK_IS_ALLOW_EDIT_BILL: { onOff: 1, value: json({ feeAdd: '1', feeDelete: '1' }) },
  RENTER_ADD_IS_ALLOW_EDIT_BILL: { onOff: 1, value: json({ feeAdd: '1', feeDelete: '1' }) },
  RENTER_OWNER_CONTRACT_AUTO_POPUP_SIGN: { onOff: 1, value: json([1, 2]) },
  HOUSE_CHECKIN_QUIT_ALLOW_UPDATE_BILL: { onOff: 1, value: json({ feeAdd: '1', feeDelete: '1' }) },
}

/** Each employee has settings of their own. */
const mine = ({ me }: Context, mark: string) => `${me.employee.empId}/${mark}`

const readPreference =
  (kind: string) =>
  ({ mark }: { mark: string }, context: Context): ListPreference | undefined => {
    const value = context.store.common.settings.get(mine(context, `${kind}/${mark}`))
    return value === undefined ? undefined : { mark, value }
  }
const savePreference =
  (kind: string) =>
  ({ mark, value }: ListPreference, context: Context) =>
    void context.store.common.settings.set(mine(context, `${kind}/${mark}`), value)

export const configurationHandlers = [
  answer(configGet, ({ moduleMark }) => ({
    fieldsObj: fieldConfigurations[moduleMark] ?? {},
    customFieldConfigs: [],
  })),
  answer(getBizDecision, ({ mark }) => decisions[mark]),
  /** Numbers are typed by hand: the company lets none be made. */
  answer(bizNumberConfigVerifyIsOn, () => 0),
  answer(isSmsConfigEnabledByMark, () => ({ isOpen: true })),

  answer(getUserPreferenceConfig, readPreference('preference')),
  answer(saveUserPreferenceConfig, savePreference('preference')),
  answer(getBizListSortConfig, readPreference('sort')),
  answer(saveBizListSortConfig, savePreference('sort')),

  answer(checkBizTipsRead, ({ str }, context) =>
    context.store.common.settings.has(mine(context, `tip/${str}`)) ? 0 : 1,
  ),
  answer(
    bizTipsReadAdd,
    ({ str }, context) => void context.store.common.settings.set(mine(context, `tip/${str}`), 'read'),
  ),
]
