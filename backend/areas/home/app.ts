import {
  addUserAppConfig,
  getAppConfig,
  getMiniAppConfig,
  getUserAppConfig,
  updateUserAppConfig,
} from '@/areas/home/api/app'
import { answer } from '../../context'

export const appHandlers = [
  answer(getAppConfig, () => ({
    pluginConfig: {},
    extendConfig: {},
    appVersion: { versionCode: 523 },
  })),
  answer(getMiniAppConfig, () => []),

  answer(getUserAppConfig, (_query, { store, me }) => store.tabBars.get(me.employee.empId)),
  answer(addUserAppConfig, ({ bottomNavBar }, { store, me }) => {
    const config = { id: store.newId(), bottomNavBar }
    store.tabBars.set(me.employee.empId, config)
    return config.id
  }),
  answer(
    updateUserAppConfig,
    ({ id, bottomNavBar }, { store, me }) => void store.tabBars.set(me.employee.empId, { id, bottomNavBar }),
  ),
]
