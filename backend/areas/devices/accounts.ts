import {
  editAccount,
  listAccounts,
  listDeviceAuthAccounts,
  listEnabledDeviceBrands,
  viewAccount,
  type AccountView,
} from '@/areas/devices/api/accounts'
import { clearContractDeviceAccount, getContractDeviceAccount } from '@/areas/devices/api/contractAccount'
import { accountName, accountVendors, isSecret, MASK, secretSlots } from '@/areas/devices/rules/accounts'
import { Brand } from '@/areas/devices/rules/brands'
import { requireRight, withRight } from '../../checks'
import { answer, fail, ownRecord, type Context } from '../../context'
import { cityNameOf } from '../../core/regions'
import { flag, is, newestFirst, page } from '../../queries'
import type { Store } from '../../store'
import { findContract } from '../tenantContracts/actions'
import { runningAccount } from '../tenantContracts/totalAccount'
import type { VendorAccount } from './model'

export const findVendorAccount = (context: Context, id: string | undefined): VendorAccount =>
  ownRecord(context, context.store.vendorAccounts.get(id), '设备账号不存在或已解绑')

export function addVendorAccount(store: Store, account: Omit<VendorAccount, 'createTime'>): VendorAccount {
  const masks = secretSlots.filter(slot => account[slot] && isSecret(account.brand, slot)).map(slot => [slot, MASK])
  return store.vendorAccounts.add({ ...account, ...Object.fromEntries(masks), createTime: store.now() })
}

const viewOf = (account: VendorAccount): AccountView => ({
  ...account,
  brandName: accountVendors.get(account.brand)?.name ?? '',
  instanceCityName: cityNameOf(account.instanceCityId),
  bindTime: account.createTime,
  ...(account.brand === Brand.tkaio && { thirdPartyAppId: account.thirdPartyAccountId }),
  ...(account.brand === Brand.zhifang && {
    deviceTypeName: '门锁、电表',
    thirdPartyAppId: account.thirdPartyAccountId,
    thirdPartyAppSecret: MASK,
  }),
})

/** Whoever binds devices chooses among the accounts. */
const SEE_ACCOUNTS = [
  'mk_smartDevices_account_bdzh',
  'mk_smartDevices_account_xgzhsm',
  'mk_smartDevices_account_jbzh',
  'mk_smartDevices_electric_ck',
] as const

export const accountHandlers = [
  answer(listDeviceAuthAccounts, (_query, { store, me }) => [
    ...store.vendorAccounts.by('tenant', me.enterprise.tenantId),
  ]),
  ...withRight(SEE_ACCOUNTS, [
    answer(listAccounts, ({ id, brand, fuzzyKeyword = '', ...query }, { store, me }) => {
      const accounts = store.vendorAccounts
        .by('tenant', me.enterprise.tenantId)
        .filter(account => account.brand === Number(brand) && is(id, account.id))
        .filter(account => `${accountName(account)} ${account.comment}`.includes(fuzzyKeyword))
      return page(newestFirst(accounts).map(viewOf), query)
    }),
    answer(viewAccount, ({ id }, context) => viewOf(findVendorAccount(context, id))),
  ]),
  answer(editAccount, ({ id, comment = '' }, context) => {
    requireRight(context, 'mk_smartDevices_account_xgzhsm')
    findVendorAccount(context, id).comment = comment.length > 50 ? fail('账号说明不能超过50字') : comment
  }),
  answer(listEnabledDeviceBrands, () => Object.values(Brand).map(value => ({ value }))),

  answer(getContractDeviceAccount, ({ id }, context) => {
    requireRight(context, 'mk_contract_tenant_ck')
    const contract = findContract(context, id)
    const account = context.store.contractAccounts.get(contract.id)
    return (
      account && {
        // One that is switched off shows until it is empty.
        deviceAccountSetting: Number(!!(runningAccount(context.store, contract) || account.electric || account.water)),
        enterpriseElectricAccount: account.electric,
        enterpriseWaterAccount: account.water,
        isEnableElectricAccount: flag(runningAccount(context.store, contract)),
        uniqueIdent: account.id,
      }
    )
  }),
  answer(clearContractDeviceAccount, ({ contractId, clearElectricAccount, clearWaterAccount }, context) => {
    requireRight(context, 'mk_contract_tenant_sdzzhql')
    const account = context.store.contractAccounts.get(findContract(context, contractId).id)
    if (!account) fail('该合同未开通水电总账户')
    const { store, me } = context
    for (const kind of ['electric', 'water'] as const) {
      if (!(kind === 'water' ? clearWaterAccount : clearElectricAccount)) continue
      store.accountFlows.add({
        ...{ id: store.newId(), contractId, kind, type: 'clearing', amount: account[kind] },
        ...{ createTime: store.now(), createName: me.employee.name, comment: '' },
      })
      account[kind] = 0
    }
  }),
]
