/*
 * Answers what the app asks about its configuration and keeps the bottom navigation bar that each
 * employee has chosen. Requests that need a mini program or an official account are refused. The
 * bars are kept in the store by employee id, so saving again replaces the earlier choice.
 */
import {
  addUserAppConfig,
  bindWxMaOpenId,
  bindWxMpOpenId,
  getAppConfig,
  getMiniAppConfig,
  getUserAppConfig,
  miniAppInit,
  updateUserAppConfig,
} from '@/areas/home/api/app'
import { getShortLinkUrl } from '@/areas/marketing/api/promotion'
import { answer, fail } from '../../context'

const noMiniProgram = () => fail('企业尚未开通微信小程序')

export const appHandlers = [
  answer(getAppConfig, () => ({ pluginConfig: {}, extendConfig: {} })),

  // The sample companies have neither a mini program nor an official account.
  answer(getMiniAppConfig, () => []),
  answer(miniAppInit, noMiniProgram),
  answer(bindWxMaOpenId, noMiniProgram),
  answer(getShortLinkUrl, noMiniProgram),
  answer(bindWxMpOpenId, () => fail('企业尚未开通微信公众号')),

  answer(getUserAppConfig, (_query, { store, me }) => store.tabBars.get(me.employee.empId)),
  answer(addUserAppConfig, ({ bottomNavBar }, { store, me }) => {
    // The new id goes back to the caller, who sends it along with a later update.
    const config = { id: store.newId(), bottomNavBar }
    store.tabBars.set(me.employee.empId, config)
    return config.id
  }),
  answer(
    updateUserAppConfig,
    ({ id, bottomNavBar }, { store, me }) => void store.tabBars.set(me.employee.empId, { id, bottomNavBar }),
  ),
]
