/*
 * Serves what has been recorded about a contract: follow-ups, resets, changes, delays and the
 * comparison with earlier terms. Handlers that exist for each party are built once per party,
 * while the others work out the party from the contract's id. Either way the contract must pass
 * contractToSee before its records are read. Resets, changes and delays are stored oldest first
 * and turned round for display.
 */
import { addDays } from '@/areas/billPlan/rules/dates'
import {
  contractChangeList,
  contractDelayFeeRecordList,
  contractDiffView,
  contractFollowUpAdd,
  contractFollowUpList,
  contractResetList,
  viewBillResetRecord,
  type ContractDiff,
  type DiffValues,
  type PastBill,
} from '@/areas/contracts/api'
import { diffFields } from '@/areas/contracts/rules/differences'
import { formatDate } from '@/core/date'
import { parties } from '@/areas/contracts/rules/parties'
import { answer, fail, type Context } from '../../context'
import { filesByIds } from '../../core/files'
import { page } from '../../queries'
import type { Store } from '../../store'
import { followUpsOf, writeFollowUp } from '../followUps/actions'
import { staffOf } from '../houses/staff'
import { phoneFor } from '../people/phones'
import { bothParties, contractToSee, kinds, partyOfContract } from './kinds'
import type { Reset } from './model'

/**
 * For lists whose queries carry no paging: everything is on the one page.
 */
const whole = <Row>(records: Row[]) => ({ records, total: records.length, pages: 1 })

const toEntry = (
  store: Store,
  {
    id,
    createTime,
    empId,
    comment,
    fileIds,
  }: Pick<Reset, 'id' | 'createTime' | 'empId' | 'comment'> & { fileIds?: string[] },
) => ({ id, createTime, comment, createrName: staffOf(store, empId).name, fileList: filesByIds(store, fileIds) })

/** Nothing, an empty text and 0 all say the same. */
const said = (value: unknown) => (typeof value === 'object' && value ? JSON.stringify(value) : String(value || ''))

/** A contract that was reset is compared with what it said before, any other with the one that it follows. */
function compare(context: Context, id: string): ContractDiff {
  const { store, me } = context
  const party = partyOfContract(context, id)
  const kind = kinds[party]
  const contract = contractToSee(context, party, id)
  const predecessor = kind.table(store).get(kind.predecessorOf(contract))
  // The latest reset that kept earlier values wins, and resets without them are passed over. Only
  // if there is none does the predecessor count, and with neither the answer is simply no
  // differences.
  const before =
    store.contractResets.by('contract', id).findLast(reset => reset.valuesBefore)?.valuesBefore ??
    (predecessor && kind.valuesOf(store, predecessor))
  if (!before) return { diffNum: 0 }
  const now = kind.valuesOf(store, contract)
  // Keys that are shown together form a row, and one differing key is enough to keep the whole
  // row.
  const rows = diffFields.map(({ keys }) => keys).filter(keys => keys.some(key => said(now[key]) !== said(before[key])))
  // These two are sent along even when they are equal, and aren't counted as differences.
  const keys = [...rows.flat(), 'signerCustomerType', 'contractDeposit']
  // Phones pass through phoneFor only here, after the comparison, so rows are chosen by the full
  // numbers.
  const [fresh, old] = [now, before].map((values): DiffValues =>
    Object.fromEntries(
      keys.map(key => [key, key.endsWith('Phone') ? phoneFor(me, party, said(values[key])) : values[key]]),
    ),
  )
  // The count is of rows, not keys. If a row of keys a and b differs and so does a row of c alone,
  // diffNum is 2 and the columns are 'a@b' and 'c'.
  return {
    ...(party === 'owner'
      ? { contractType: '2', ocDiffNew: fresh, ocDiffOld: old }
      : { contractType: '1', rcDiffNew: fresh, rcDiffOld: old }),
    diffNum: rows.length,
    diffColumnList: rows.map(row => row.join('@')),
  }
}

export const recordHandlers = [
  ...bothParties.flatMap(party => [
    answer(contractFollowUpList[party], ({ contractId, ...query }, context) =>
      page(followUpsOf(context.store, parties[party].followUps, contractToSee(context, party, contractId).id), query),
    ),
    answer(contractFollowUpAdd[party], ({ id, content, picIdList: fileIds }, context) => {
      // The id is taken from the contract found, so nothing is written for one that the person may
      // not see.
      const bizId = contractToSee(context, party, id).id
      writeFollowUp(context, { family: parties[party].followUps, bizId, content, fileIds })
    }),
    answer(contractResetList[party], ({ contractId }, context) => {
      const resets = context.store.contractResets.by('contract', contractToSee(context, party, contractId).id)
      return whole(resets.toReversed().map(reset => toEntry(context.store, reset)))
    }),
    answer(contractChangeList[party], ({ renterContractId, ownerContractId }, context) => {
      // The query names the contract by one of two fields, depending on the party.
      const { id } = contractToSee(context, party, renterContractId ?? ownerContractId)
      const changes = context.store.contractChanges.by('contract', id).toReversed()
      return whole(
        changes.map(({ changeType, fields, ...change }) => ({
          ...toEntry(context.store, change),
          changeType,
          content: JSON.stringify(fields),
        })),
      )
    }),
  ]),

  answer(contractDelayFeeRecordList, ({ renterContractId: id, ...query }, context) => {
    // Called for its refusal alone; the contract itself isn't needed.
    contractToSee(context, partyOfContract(context, id), id)
    // The former end was still a day of the lease, so a delay begins the day after: an end on the
    // 30th of June gives the 1st of July.
    const delays = context.store.contractDelays.by('contract', id).toReversed()
    return page(
      delays.map(({ originalEndTime, endTime, money, ...delay }) => ({
        ...toEntry(context.store, delay),
        delayBeginTime: addDays(formatDate(originalEndTime), 1),
        delayEndTime: formatDate(endTime),
        money,
      })),
      query,
    )
  }),

  answer(viewBillResetRecord, ({ bizId, recordId }, context) => {
    const party = partyOfContract(context, bizId)
    const resets = context.store.contractResets.by('contract', contractToSee(context, party, bizId).id)
    // Sought among this contract's resets only, so the id of another contract's reset is answered
    // with 404.
    const reset = resets.find(({ id }) => id === recordId) ?? fail('重置记录不存在', 404)
    // The bills were stored with full payer phones, so these go through phoneFor for whoever is
    // looking now.
    const shown = (bill: PastBill) => ({ ...bill, payerPhone: phoneFor(context.me, party, bill.payerPhone ?? '') })
    return {
      snapshot: { beforeBillList: reset.beforeBillList.map(shown), afterBillList: reset.afterBillList.map(shown) },
    }
  }),

  answer(contractDiffView, ({ id }, context) => compare(context, id)),
]
