/*
 * Fills the store with sample offers, contracts and reports by calling the same actions as the
 * handlers, each with the clock set back. Order matters: a report needs a signed contract, and the
 * reports draw their rooms from one shared list.
 */
import { ReportStatus, SignPlatform, StagePayment } from '@/areas/installations/codes'
import { formatDate } from '@/core/date'
import { at, DAY, HOUR } from '../../clock'
import type { Store } from '../../store'
import { isLettable } from '../houses/rooms'
import { inRoom, MAIN_COMPANY } from '../houses/seed/stage'
import { applyForContract, cancelReport, completeReport, dispatchReport, fileReport, signContract } from './actions'
import type { Offer, StoredContract } from './model'

const [lock, meter] = [
  { name: '智能门锁', num: 1 },
  { name: '智能电表', num: 1 },
]
const offers: [Offer, Offer] = [
  {
    id: 'invite_1',
    certPlatform: SignPlatform.webPage,
    reportDeviceList: [lock, meter],
    price: 58_000,
    stageNum: 12,
    payPattern: 1,
    payType: StagePayment.split,
  },
  {
    id: 'invite_2',
    certPlatform: SignPlatform.plugin,
    reportDeviceList: [lock],
    price: 72_000,
    stageNum: 8,
    payPattern: 3,
    payType: StagePayment.manual,
  },
]

export function seedInstallations(store: Store): void {
  const { people } = inRoom(store, 'h2')
  // Gives the same records with an earlier clock. The extra three hours put even ago(0) in the
  // past.
  const ago = (days: number) => at(store, store.now() - days * DAY - 3 * HOUR)
  for (const offer of offers) store.deviceOffers.add(offer)

  function apply(daysAgo: number, offer: Offer, includeRooms: number): StoredContract {
    const { name: reporterName, phone: reporterPhone } = people.person()
    const form = { reporterName, reporterPhone, includeRooms, reporterCertificateType: 1, reporterCertificateNo: '' }
    return applyForContract(ago(daysAgo), MAIN_COMPANY, offer, form)
  }

  /** Every stage that has fallen due is paid, but of a running contract's latest only half. */
  function sign(daysAgo: number, offer: Offer, includeRooms: number): StoredContract {
    const contract = apply(daysAgo, offer, includeRooms)
    signContract(ago(daysAgo), contract)
    // This compares with the present, not with the day of signing. A monthly contract signed 75
    // days ago has three stages due.
    const due = store.deviceStages.by('contract', contract.id).filter(({ predictTime }) => predictTime <= store.now())
    for (const stage of due) {
      // With those three of 12 due, the third is half paid; once all 12 are due, none is.
      const isPartly = stage === due.at(-1) && due.length < offer.stageNum
      const occurredMoney = isPartly ? Math.round(stage.totalMoney / 2) : stage.totalMoney
      stage.fees.push({
        id: store.newId(),
        paymentType: offer.payType,
        occurredMoney,
        practicalTime: stage.predictTime,
      })
    }
    return contract
  }

  const rooms = store.houses.rooms
    .by('tenant', MAIN_COMPANY)
    .filter(isLettable)
    .map(({ id }) => id)
    .slice(2)
  function report(daysAgo: number, contract: StoredContract, count: number, applyComment = '') {
    // The visit is set 30 days after filing, so a report from 120 days ago has a date 90 days
    // back.
    const visitFinishTime = formatDate(store.now() + (30 - daysAgo) * DAY)
    // splice removes the rooms it takes, so no room lands in two reports. If the list runs short,
    // the report gets fewer.
    return fileReport(ago(daysAgo), contract, {
      ...contract,
      houseIdList: rooms.splice(0, count),
      visitFinishTime,
      applyComment,
    })
  }

  // Twelve months begun 420 days ago are over, so this contract shows as expired.
  sign(420, offers[0], 6)
  // Voided without being signed, so it has no stages.
  apply(200, offers[1], 4).isVoid = true
  const [usedUp, running] = [sign(130, offers[1], 2), sign(75, offers[0], 8)]
  apply(1, offers[0], 5)

  // Takes both rooms the contract allows, leaving none to report.
  const installed = report(120, usedUp, 2)
  dispatchReport(ago(119), installed, '周师傅')
  completeReport(installed)
  cancelReport(ago(39), report(40, running, 1), '业主不同意更换门锁', '陈浩')
  report(20, running, 2).status = ReportStatus.withdraw
  const underWay = report(6, running, 3, '租客白天不在家，请提前联系')
  dispatchReport(ago(5), underWay, '周师傅')
  // The report is already processing, so this is recorded as a hand-over.
  dispatchReport(ago(3), underWay, '吴师傅')
  // With the voided and withdrawn reports giving their rooms back, the running contract now holds
  // 3 + 2 of its 8 rooms.
  report(0, running, 2)
}
