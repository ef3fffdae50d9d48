import { contractChanges as endpoints } from '@/areas/ownerContracts/api/changes'
import { amendFramework, extendContract } from '@/areas/tenantContracts/api/changes'
import type { Area } from '../../area'
import { requireRight, withRight } from '../../checks'
import { answer } from '../../context'
import { requireRightToTick } from '../billPlan/actions'
import { hasMoneyMoved } from '../ownerContracts/state'
import { refuseOver } from '../tenantContracts/succession'
import { amend } from './amending'
import { checkBillReset, readBillReset, resetBills, viewBillReset } from './billReset'
import { extend } from './extension'
import { amendFrameworkTerms } from './framework'
import { reductionHandlers } from './reduction'
import { ownerSide, tenantSide, type Side } from './sides'

function handlersOf(side: Side) {
  const { rights, find } = side
  const api = endpoints[side.kind]
  return [
    answer(api.addChange, (change, context) =>
      amend(context, side, find(context, change.ownerContractId ?? change.renterContractId), change),
    ),
    answer(api.checkResettable, ({ id }, context) => {
      requireRight(context, rights.reset)
      const contract = find(context, id)
      refuseOver(contract)
      return !hasMoneyMoved(context.store, contract.id)
    }),
    ...withRight(
      [rights.reset, rights.change],
      [
        answer(api.checkBillReset, ({ id }, context) => checkBillReset(context, side, find(context, id))),
        answer(api.viewBillReset, ({ id }, context) => viewBillReset(context, side, find(context, id))),
        answer(
          api.previewBillReset,
          (terms, context) => readBillReset(context, side, find(context, terms.contractId), terms).plan,
        ),
        answer(api.saveBillReset, (terms, context) => {
          requireRightToTick(context, terms.billInfoList, side.direction)
          resetBills(context, side, find(context, terms.id), terms)
        }),
      ],
    ),
  ]
}

const tenantHandlers = [
  answer(extendContract, (extension, context) => extend(context, extension)),
  answer(amendFramework, (amendment, context) => amendFrameworkTerms(context, amendment)),
]

/** Amendments and bill resets, of contracts with owners and with tenants alike; extensions and reductions of the latter. */
export const contractChanges: Area = {
  handlers: [handlersOf(ownerSide), handlersOf(tenantSide), tenantHandlers, reductionHandlers],
}
