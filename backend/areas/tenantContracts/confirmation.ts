import { getRenterContractCode } from '@/areas/signing/api'
import {
  getContractConfirmCode,
  inviteToConfirmContract,
  remindFaceVerification,
} from '@/areas/tenantContracts/api/operations'
import { requireRight } from '../../checks'
import { answer, fail } from '../../context'
import type { Store } from '../../store'
import { outsidePage } from '../outside/pages'
import { contactOf, customerOf } from '../people/customers'
import { phoneFor } from '../people/phones'
import { contractPaper } from '../signing/contractFacts'
import { findContract } from './actions'
import type { TenantContract } from './model'
import { quitLink } from '../endings/state'

const CONFIRMED = '当前合同已确认，无需再次邀请'

/** The tenant of a paper contract says that what was entered is what they signed. */
const confirmationPage = outsidePage('contractConfirmation', (store, { id }: { id: string }) => {
  const contract = store.tenantContracts.get(id) ?? fail('合同不存在', 404)
  function run() {
    Object.assign(contract, { awaitsConfirmation: false, confirmedAt: store.now() })
    return '确认成功'
  }
  return {
    title: '确认合同信息',
    facts: contractPaper(store, contract, '承租方', contract.roomIds).facts,
    closed: contract.ended ? '合同已失效' : contract.confirmedAt ? '合同已确认' : undefined,
    actions: { confirm: { label: '确认无误', run } },
  }
})

const confirmationLink = (store: Store, { id, confirmedAt, ended }: TenantContract) =>
  confirmedAt || ended ? undefined : confirmationPage.link(store, { id })

export const confirmationHandlers = [
  answer(getContractConfirmCode, ({ contractId }, context) => {
    const { store, me } = context
    requireRight(context, 'mk_contract_tenant_yqqr')
    const contract = findContract(context, contractId)
    const { type, name, phone, managerName, managerPhone } = customerOf(store, contract)
    return {
      confirmUrl: quitLink(store, store.endings.get(contractId)) ?? confirmationLink(store, contract),
      customerType: type,
      signerName: name,
      signerPhone: phoneFor(me, 'tenant', phone),
      managerName,
      managerPhone: phoneFor(me, 'tenant', managerPhone),
    }
  }),

  answer(getRenterContractCode, ({ id }, context) => {
    requireRight(context, 'mk_contract_tenant_yqqr')
    return confirmationLink(context.store, findContract(context, id)) ?? fail(CONFIRMED)
  }),

  answer(inviteToConfirmContract, ({ id }, context) => {
    const { store } = context
    requireRight(context, 'mk_contract_tenant_yqqr')
    const contract = findContract(context, id)
    const link = confirmationLink(store, contract) ?? fail(CONFIRMED)
    contract.awaitsConfirmation = true
    store.send({ to: contactOf(customerOf(store, contract)).phone, text: `请确认您的租赁合同信息：${link}` })
  }),

  answer(remindFaceVerification, ({ contractId, togetherId }, context) => {
    const { store } = context
    requireRight(context, 'mk_contract_tenant_zkht_txrlyz')
    const contract = findContract(context, contractId)
    const { phone } = togetherId
      ? (contract.signer.togetherList?.find(({ id }) => id === togetherId) ?? fail('同住人不存在'))
      : contactOf(customerOf(store, contract))
    store.send({ to: phone, text: '请在租客端完成人脸验证' })
  }),
]
