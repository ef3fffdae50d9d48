// Appeals against charged consultations. The platforms are simulated: they decide after two days.
import {
  addEquityAppeal,
  cancelEquityAppeal,
  listEquityAppeals,
  listFangDeductions,
  preAddEquityAppeal,
  viewEquityAppeal,
  type AppealForm,
  type EquityAppeal,
} from '@/areas/marketing/api/equity'
import {
  AppealOutcome,
  AppealPlatform,
  AppealSource,
  AppealStatus,
  ChangeType,
  EquityType,
  PlatformCode,
} from '@/areas/marketing/codes'
import { formatDate } from '@/core/date'
import { withRight } from '../../checks'
import { addDays, DAY, today } from '../../clock'
import { answer, fail, ownRecord, type Context } from '../../context'
import { filesByIds } from '../../core/files'
import { flag, is, isAmong, isWithinDays, newestFirst, page } from '../../queries'
import type { Store } from '../../store'
import { book, entriesOf, type EquityEntry } from './equity'

/**
 * Keeps the picture ids; toView looks up the files when an appeal is shown.
 */
export interface Appeal extends Omit<EquityAppeal, 'fileList'> {
  tenantId: string
  picIdList: string[]
}

/**
 * Counted from the moment of filing, not in calendar days: filed on the 3rd at 10:00, an appeal is
 * due on the 5th at 10:00.
 */
const TIME_TO_DECIDE = 2 * DAY
/** The platforms refund what traders and competitors have cost. */
const refundedReasons = ['11', '12', '21', '24']

/**
 * Copies tenant, platform, account and amount from the charge, so the form can't contradict what
 * was booked. The charge must have a subAccount, and whether it is still open to appeal is for the
 * caller to check, as addEquityAppeal does through openCharges.
 */
export const fileAppeal = (
  store: Store,
  charge: EquityEntry,
  form: Pick<AppealForm, 'reasonType' | 'description' | 'picIdList'> & { occurDate?: string },
): Appeal =>
  store.equityAppeals.add({
    ...form,
    id: store.newId(),
    tenantId: charge.tenantId,
    platform: charge.platform === PlatformCode.xianyu ? AppealPlatform.xianyu : AppealPlatform.fang,
    targetAccount: charge.subAccount!,
    occurDate: form.occurDate ?? formatDate(charge.time),
    deductId: charge.id,
    amount: charge.amount,
    status: AppealStatus.running,
    sourceType: AppealSource.own,
    createTime: store.now(),
  })

/**
 * Settles what has fallen due since the last run. It can run any number of times, because a
 * decided appeal is no longer running.
 */
export function decideDueAppeals(store: Store): void {
  for (const appeal of store.equityAppeals.all()) {
    const time = appeal.createTime + TIME_TO_DECIDE
    // Skipping appeals that are handled or cancelled is what keeps a refund from being booked
    // twice.
    if (appeal.status !== AppealStatus.running || time > store.now()) continue
    const isRefunded = refundedReasons.includes(appeal.reasonType)
    Object.assign(appeal, {
      status: AppealStatus.handled,
      handleResult: isRefunded ? AppealOutcome.refunded : AppealOutcome.rejected,
    })
    // The refund is a copy of the charge turned into income, so it has the same amount, platform
    // and account; book gives it a new id. It is dated when the decision fell due, not when this
    // code happens to run, which keeps the history in order after a long pause.
    if (isRefunded)
      book(
        store,
        { ...store.equityEntries.get(appeal.deductId)!, changeType: ChangeType.income, summary: '申诉退款' },
        time,
      )
  }
}

/** The charged consultations on a platform that nobody has appealed. */
function openCharges(context: Context, platform: number, query = {}): EquityEntry[] {
  const appeals = context.store.equityAppeals.by('tenant', context.me.enterprise.tenantId)
  // The fixed types come after the query's fields and so override them. Listing fees are coin
  // expenses too, but they carry no subAccount and are filtered out by that. A cancelled appeal
  // doesn't block its charge, which can then be appealed again.
  return entriesOf(context, { ...query, equityType: EquityType.coins, changeType: ChangeType.expense }).filter(
    entry =>
      entry.platform === platform &&
      entry.subAccount &&
      !appeals.some(({ deductId, status }) => deductId === entry.id && status !== AppealStatus.cancelled),
  )
}

/**
 * entriesOf puts the newest first, so a member with several open charges gets the latest one. An
 * empty name finds nothing, as open charges have a subAccount.
 */
const xianyuCharge = (context: Context, member = '') =>
  openCharges(context, PlatformCode.xianyu).find(({ subAccount }) => subAccount === member.trim())
/**
 * Covers today and the six days before: on the 10th, charges from the 4th onwards.
 */
const fangCharges = (context: Context, query = {}) =>
  openCharges(context, PlatformCode.fang, query).filter(({ time }) => time >= addDays(today(context.store), -6))
const findAppeal = (context: Context, id: string) =>
  ownRecord(context, context.store.equityAppeals.get(id), '申诉不存在')
const toView = (store: Store, appeal: Appeal): EquityAppeal => ({
  ...appeal,
  fileList: filesByIds(store, appeal.picIdList),
})

export const appealHandlers = withRight('mk_extension_declareRecord', [
  answer(listEquityAppeals, (query, { store, me }) => {
    // A missing keyword becomes an empty string, which every account name includes.
    const found = store.equityAppeals
      .by('tenant', me.enterprise.tenantId)
      .filter(
        appeal =>
          (['id', 'status', 'handleResult', 'platform', 'sourceType'] as const).every(key =>
            is(query[key], appeal[key]),
          ) &&
          isAmong(query.reasonTypeList, appeal.reasonType) &&
          appeal.targetAccount.includes(query.fuzzyKeyword ?? '') &&
          isWithinDays(appeal.occurDate, query.occurDateBegin, query.occurDateEnd) &&
          isWithinDays(appeal.createTime, query.createTimeBegin, query.createTimeEnd),
      )
    return page(
      newestFirst(found).map(appeal => toView(store, appeal)),
      query,
    )
  }),
  answer(viewEquityAppeal, ({ id }, context) => toView(context.store, findAppeal(context, id))),
  answer(listFangDeductions, (query, context) => page(fangCharges(context, query), query)),
  answer(preAddEquityAppeal, ({ targetAccount }, context) => flag(xianyuCharge(context, targetAccount))),
  answer(
    addEquityAppeal,
    ({ platform, reasonType, targetAccount, occurDate, deductId, description, picIdList }, context) => {
      const isXianyu = platform === AppealPlatform.xianyu
      // A Xianyu charge is found by the member's name, a Fang charge by its id. Both searches run
      // over the company's own open charges, so an id that is foreign, too old or already appealed
      // finds nothing and the request fails.
      const charge = isXianyu
        ? xianyuCharge(context, targetAccount)
        : fangCharges(context).find(({ id }) => id === deductId)
      // The date from the form is passed on for Xianyu alone; otherwise fileAppeal takes the day
      // of the charge.
      fileAppeal(context.store, charge ?? fail('没有可申诉的扣费记录'), {
        reasonType,
        description,
        picIdList,
        ...(isXianyu && { occurDate }),
      })
    },
  ),
  answer(cancelEquityAppeal, ({ id }, context) => {
    const appeal = findAppeal(context, id)
    // A decided appeal may already have its refund booked, so it can't be withdrawn any more.
    if (appeal.status !== AppealStatus.running) fail('申诉已处理，不可取消')
    appeal.status = AppealStatus.cancelled
  }),
])
