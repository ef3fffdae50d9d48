import { addDays } from '@/areas/billPlan/rules/dates'
import { FeeDirection } from '@/areas/bills/codes'
import { signed, sumOf } from '@/areas/bills/rules/amounts'
import type { ExtensionFee } from '@/areas/fees/flows/extensionFees'
import type { Extension } from '@/areas/tenantContracts/api/changes'
import { ContractModel } from '@/areas/tenantContracts/codes'
import { extensionRefusal, LONGEST_DELAY } from '@/areas/tenantContracts/rules/operations'
import { daysBetween, formatDate, parseDate } from '@/core/date'
import { requireAmount, requireRight } from '../../checks'
import { fail, type Context } from '../../context'
import type { Store } from '../../store'
import { feeSubjects } from '../billPlan/generator'
import { addBill, type NewLine } from '../bills/bills'
import type { Bill } from '../bills/model'
import { recordDelay } from '../contracts/history'
import { findContract } from '../tenantContracts/actions'
import type { TenantContract } from '../tenantContracts/model'
import { extendResidents } from '../tenantContracts/stays'
import { whyNoChange } from './amending'
import { tenantSide } from './sides'

const INCOMPLETE = '请填写完整的其他费用!'
const dayOf = (day: string | undefined) => parseDate(day)?.getTime() ?? fail(INCOMPLETE)

function lineOf(fee: ExtensionFee): NewLine {
  const { id, name } = feeSubjects.find(subject => subject.id === fee.feeSubjectId) ?? fail(INCOMPLETE)
  const [begin, end] = [dayOf(fee.feeBeginTime), dayOf(fee.feeEndTime)]
  return {
    ...{ begin, end, subjectId: id, subjectName: name, comment: fee.detailComment },
    direction: fee.feeDirection === FeeDirection.pay ? FeeDirection.pay : FeeDirection.receive,
    money: requireAmount(fee.amount, `${name}金额`, { min: 0 }),
  }
}

/** One bill for each day on which something is due. */
function billFees(store: Store, contract: TenantContract, fees: ExtensionFee[]): Bill[] {
  const { id: sourceId, tenantId, roomIds, customerId } = contract
  return [...new Set(fees.map(fee => fee.payDate))].flatMap(payDate => {
    const own = fees.filter(fee => fee.payDate === payDate)
    const lines = own.map(lineOf).filter(({ money }) => money)
    if (!lines.length) return []
    return addBill(store, {
      ...{ tenantId, roomIds, customerId, sourceId, lines, source: 'tenantContract', name: '延期费用' },
      begin: Math.min(...lines.map(line => line.begin!)),
      end: Math.max(...lines.map(line => line.end!)),
      due: dayOf(payDate),
      comment: own[0]!.billComment,
    })
  })
}

/** Lets a contract run for some days longer. They cost what the fee lines say, and nothing else. */
export function extend(context: Context, extension: Extension): void {
  const { store, me } = context
  const { delayBeginTime, delayEndTime, feeList = [], extendHouseCheckInList } = extension
  requireRight(context, 'mk_contract_tenant_htyq')
  const contract = findContract(context, extension.contractId)
  const refusal = whyNoChange(context, contract) || extensionRefusal(contract.end, store.now())
  if (refusal) fail(refusal)
  if (!contract.isSigned || contract.modelType === ContractModel.framework) fail('该合同不支持延期')
  if (delayBeginTime !== addDays(formatDate(contract.end), 1)) fail('合同已被修改，请返回后重新打开')
  const end = parseDate(delayEndTime)?.getTime() ?? fail('请先选择延期结束时间')
  const days = daysBetween(contract.end, end)
  if (days < 1) fail('延期结束时间须晚于合同结束日期')
  if (days > LONGEST_DELAY) fail(`延期时间最长为${LONGEST_DELAY}天`)

  const originalEndTime = contract.end
  const newPredictBeginTime = parseDate(contract.details.predictBeginTime)?.getTime()
  tenantSide.takeTerm(store, contract, { newBeginTime: contract.begin, newEndTime: end, newPredictBeginTime })
  contract.end = end
  extendResidents(context, contract, extendHouseCheckInList, '延期')

  const bills = billFees(store, contract, feeList)
  contract.plannedBillIds.push(...bills.map(({ id }) => id))
  const money = sumOf(
    bills.flatMap(({ lines }) => lines),
    line => signed(line.direction, line.money),
  )
  recordDelay(store, { contractId: contract.id, empId: me.employee.empId, originalEndTime, endTime: end, money })
}
