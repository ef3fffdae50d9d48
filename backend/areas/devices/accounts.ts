import { listDeviceAuthAccounts, listEnabledDeviceBrands } from '@/areas/devices/api/accounts'
import { clearContractDeviceAccount, getContractDeviceAccount } from '@/areas/devices/api/contractAccount'
import { Brand } from '@/areas/devices/rules/brands'
import { requireRight } from '../../checks'
import { answer, fail, ownRecord, type Context } from '../../context'
import { findContract } from '../tenantContracts/actions'
import type { VendorAccount } from './model'

export const findVendorAccount = (context: Context, id: string | undefined): VendorAccount =>
  ownRecord(context, context.store.vendorAccounts.get(id), '设备账号不存在或已解绑')

export const accountHandlers = [
  answer(listDeviceAuthAccounts, (_query, { store, me }) =>
    store.vendorAccounts
      .by('tenant', me.enterprise.tenantId)
      .map(({ id, brand, thirdPartyAccountId, comment }) => ({ id, brand, thirdPartyAccountId, comment })),
  ),
  answer(listEnabledDeviceBrands, () => Object.values(Brand).map(value => ({ value }))),

  answer(getContractDeviceAccount, ({ id }, context) => {
    requireRight(context, 'mk_contract_tenant_ck')
    const account = context.store.contractAccounts.get(findContract(context, id).id)
    return (
      account && {
        deviceAccountSetting: 1,
        enterpriseElectricAccount: account.electric,
        enterpriseWaterAccount: account.water,
        isEnableElectricAccount: 1,
        uniqueIdent: account.id,
      }
    )
  }),
  answer(clearContractDeviceAccount, ({ contractId, clearElectricAccount, clearWaterAccount }, context) => {
    requireRight(context, 'mk_contract_tenant_sdzzhql')
    const account = context.store.contractAccounts.get(findContract(context, contractId).id)
    if (!account) fail('该合同未开通水电总账户')
    if (clearElectricAccount) account.electric = 0
    if (clearWaterAccount) account.water = 0
  }),
]
