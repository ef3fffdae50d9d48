/*
 * Answers requests about device contracts: previewing and taking up an offer, listing, counting
 * and viewing contracts, and following their payments. Lists and counts start from select, which
 * keeps to the user's company and returns views; status is derived in those views, so filtering by
 * it comes afterwards. Requests for a single contract go through findDeviceContract, which ties
 * the record to the user before its data is used. Only the application adds a contract.
 */
import {
  addDeviceContract,
  countDeviceContracts,
  getDeviceContractUrl,
  listDeviceContracts,
  listStageFees,
  listStages,
  listUsableContracts,
  scanInvitation,
  sumStages,
  viewDeviceContract,
  type DeviceContract,
  type DeviceStagePlan,
} from '@/areas/installations/api'
import { DeviceContractStatus, SignPlatform, StageStatus } from '@/areas/installations/codes'
import { reporterOf } from '@/areas/installations/rules/reports'
import { withRight } from '../../checks'
import { answer, fail, ownRecord, type Context } from '../../context'
import { is, newestFirst, page } from '../../queries'
import type { Store } from '../../store'
import { placeOf } from '../houses/whereabouts'
import { applyForContract, contractPage, termsOf } from './actions'
import type { StoredContract } from './model'
import { contractStatus, reportedRooms } from './state'

/**
 * The id may be undefined so that a caller can pass on the contractId of a stage it didn't find.
 */
export const findDeviceContract = (context: Context, id: string | undefined): StoredContract =>
  ownRecord(context, context.store.deviceContracts.get(id), '设备合同不存在')

/**
 * Looked up by id alone, without ownRecord, since an offer is not bound to the user's company.
 */
const findOffer = ({ store }: Context, id: string) => store.deviceOffers.get(id) ?? fail('邀请不存在或已失效')

/**
 * Status and addresses are worked out at each call, so a contract becomes expired without being
 * written to. The addresses cover only rooms that a report still holds.
 */
function toView(store: Store, contract: StoredContract): DeviceContract {
  const { id, terms, reporterName, reporterPhone, signTime } = contract
  const { reportDeviceList, beginTime, endTime, signPeriod } = terms
  return {
    ...{ id, reporterName, reporterPhone, signTime, reportDeviceList, beginTime, endTime, signPeriod },
    contractStatus: contractStatus(store, contract),
    fullAddressList: reportedRooms(store, contract).map(roomId => placeOf(store, roomId).fullAddress),
  }
}

/**
 * Filtering comes before toView, so rooms are looked up only for contracts that remain. A missing
 * keyword becomes an empty string, which every text includes.
 */
const select = ({ store, me }: Context, { id, fuzzyKeyword = '' }: { id?: string; fuzzyKeyword?: string } = {}) =>
  newestFirst(store.deviceContracts.by('tenant', me.enterprise.tenantId))
    .filter(contract => is(id, contract.id) && reporterOf(contract).includes(fuzzyKeyword))
    .map(contract => toView(store, contract))

/**
 * Looking up the contract first, rather than using contractId directly, puts the ownership check
 * ahead of the stages.
 */
const stagesOf = (context: Context, contractId: string): DeviceStagePlan[] =>
  context.store.deviceStages
    .by('contract', findDeviceContract(context, contractId).id)
    .map(({ id, period, predictTime, totalMoney, fees }) => {
      const occurredMoney = fees.reduce((sum, fee) => sum + fee.occurredMoney, 0)
      // A stage of 18,000 with 9,000 paid is open with 9,000 left; at 18,000 it is settled.
      // Without fees the sum is 0.
      const status = occurredMoney < totalMoney ? StageStatus.open : StageStatus.settled
      return {
        id,
        period,
        predictTime,
        totalMoney,
        occurredMoney,
        status,
        notOccurredMoney: totalMoney - occurredMoney,
      }
    })

export const contractHandlers = [
  answer(scanInvitation, ({ id }, context) => {
    const offer = findOffer(context, id)
    // Nothing is stored by this preview, so applying on a later day gives later dates.
    return { ...offer, ...termsOf(context.store, offer) }
  }),
  ...withRight('mk_smartdevice_reportingInstallation_tjbzsq', [
    // The terms are the offer's own, whatever the request says of them.
    answer(addDeviceContract, (form, context) => {
      const { store, me } = context
      const offer = findOffer(context, form.inviteId)
      // The contract is stored before anyone signs, because the link needs its id; until then it
      // is listed as signing.
      const link = contractPage.link(store, { id: applyForContract(store, me.enterprise.tenantId, offer, form).id })
      // The plugin gets just the last path segment, so a link ending in /abc yields abc. This
      // relies on the link ending with its ticket.
      return offer.certPlatform === SignPlatform.plugin
        ? { appTicket: link.split('/').at(-1) }
        : { beSignedDocUrl: link }
    }),
  ]),
  ...withRight(
    ['mk_smartdevice_reportingInstallation_tjbzsq', 'mk_smartdevice_reportingInstallation_cxtj'],
    [
      answer(listUsableContracts, (_query, context) =>
        select(context)
          .filter(one => one.contractStatus === DeviceContractStatus.inRent)
          .map(({ id, reporterName, reporterPhone, signTime, reportDeviceList }) => {
            // The view lacks includeRooms, so the stored contract is fetched again. includeRooms
            // is the full allowance, not what is left: 8 with 3 reported leaves 5.
            const contract = findDeviceContract(context, id)
            const rooms = {
              includeRooms: contract.includeRooms,
              reportedRooms: reportedRooms(context.store, contract).length,
            }
            return { id, reporterName, reporterPhone, signTime, reportDeviceList, ...rooms }
          }),
      ),
    ],
  ),
  ...withRight('mk_smartdevice_reportingInstallation_cksbht', [
    answer(listDeviceContracts, (query, context) =>
      page(
        select(context, query).filter(one => is(query.contractStatus, one.contractStatus)),
        query,
      ),
    ),
    answer(countDeviceContracts, (query, context) => {
      // The keyword applies here but contractStatus doesn't, so choosing a status in the list
      // leaves the counts as they are.
      const contracts = select(context, query)
      const count = (status: DeviceContractStatus) => contracts.filter(one => one.contractStatus === status).length
      const { signing, inRent, expired, obsoleted } = DeviceContractStatus
      return {
        signingQuantity: count(signing),
        inRentQuantity: count(inRent),
        expiredQuantity: count(expired),
        obsoletedQuantity: count(obsoleted),
      }
    }),
    answer(viewDeviceContract, ({ id }, context) => toView(context.store, findDeviceContract(context, id))),
    answer(getDeviceContractUrl, ({ id }, context) =>
      findDeviceContract(context, id).isVoid ? '' : contractPage.link(context.store, { id }),
    ),
    answer(listStages, ({ contractId, ...query }, context) => page(stagesOf(context, contractId), query)),
    answer(sumStages, ({ contractId }, context) => {
      // These sums cover the whole contract, whereas listStages returns a page.
      const stages = stagesOf(context, contractId)
      const sum = (field: 'totalMoney' | 'occurredMoney' | 'notOccurredMoney') =>
        stages.reduce((total, stage) => total + stage[field], 0)
      return {
        originMoneyTotal: sum('totalMoney'),
        occurredMoneyTotal: sum('occurredMoney'),
        notOccurredMoneyTotal: sum('notOccurredMoney'),
      }
    }),
    answer(listStageFees, ({ planId, ...query }, context) => {
      const stage = context.store.deviceStages.get(planId)
      // A stage has no tenant of its own, so ownership is checked through its contract. An unknown
      // planId passes undefined and must fail here, which is what allows the assertion below.
      findDeviceContract(context, stage?.contractId)
      return page(stage!.fees, query)
    }),
  ]),
]
