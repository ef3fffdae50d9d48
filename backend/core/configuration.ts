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
  type ListPreference,
} from '@/core/api/configuration'
import { answer, type Context } from '../context'
import { customFieldsOf, decisionOf, fieldsOf, makesNumbers } from './companySettings'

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
  answer(configGet, ({ moduleMark, deptId, features }, { store }) => {
    const { subjectList, ...fieldsObj } = fieldsOf(store, moduleMark, deptId, features)
    const customFieldConfigs = customFieldsOf(store, moduleMark, deptId)
    return { fieldsObj, customFieldConfigs, subjectList: subjectList as object[] | undefined }
  }),
  answer(getBizDecision, ({ mark, deptId, empId }, { store }) => decisionOf(store, mark, deptId ?? empId)),
  answer(bizNumberConfigVerifyIsOn, ({ mark, deptId }, { store }) => Number(makesNumbers(store, mark, deptId))),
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
