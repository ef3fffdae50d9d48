/*
 * Holds the table that tells each form for ending a tenancy, an owner's contract or a stay how to
 * load its record, work out and edit its lines, and send the result. Each entry's `view` turns an
 * endpoint's answer into a `QuitView`, and its `save` takes the common `QuitRequest` and reshapes
 * it where the endpoint wants other fields. Most entries spread `tenant` or `stay` and override
 * keys, so a change to a base also reaches those built on it that don't override that key. An
 * override of `undefined` takes an ability away.
 */
import { AuditScene } from '@/areas/approvals/codes'
import { viewCheckIn } from '@/areas/checkIns/api'
import type { WithSubject } from '@/areas/fees/api'
import { addFeeLines, changeFeeLine, type FeeEditor } from '@/areas/fees/flows/editor'
import { checkOutLineEditor, ownerQuitLineEditor, quitLineEditor } from '@/areas/fees/flows/settlementLines'
import { payMethodTag, systemMethods } from '@/areas/fees/rules/payment'
import { HandoverScene } from '@/areas/handover/codes'
import { viewOwnerContract } from '@/areas/ownerContracts/api/record'
import { hasBeenQuit } from '@/areas/ownerContracts/rules/menu'
import { TemplateType } from '@/areas/signing/codes'
import { quitContractRoom } from '@/areas/tenantContracts/api/operations'
import { parseDate } from '@/core/date'
import type { ById } from '@/core/endpoint'
import type { Envelope } from '@/core/request'
import * as api from '../api'
import { Handling, QuitType } from '../codes'
import { fromStayLine, toCheckOut, toStayLine } from '../rules/checkOut'
import { allowedWays, checkOutLineRights, quitLineRights } from '../rules/decisions'
import { settledSide } from '../rules/lineChanges'
import { toOwnerQuit } from '../rules/ownerQuit'
import { quitOfContract, quitOfOwner, quitOfStay, withPayeeNamed, type QuitView } from '../rules/views'
import { ownerPayee, ownerWords, stayPayee, stayWords, tenantPayee, tenantWords } from '../rules/words'
import { settledAlone, settledByContract } from './lookups'
import type { HandoverWay, QuitVariant } from './variant'

/** A record that doesn't repeat its id is the one that was asked for. */
const viewed = <Sent extends ById, Query extends ById>(
  ask: (query: Query) => Promise<Envelope<Sent>>,
  toView: (sent: Sent) => QuitView,
) =>
  async function view(query: Query): Promise<Envelope<QuitView>> {
    // `data` is taken out of the reply, so that an answer without a record is handed on as it came
    // and `toView` is called only with one.
    const { data, ...reply } = await ask(query)
    // `||` and not `??`, as an empty id counts as missing too.
    return data ? { ...reply, data: toView({ ...data, id: data.id || query.id }) } : reply
  }
/** The company's settings say which kind of account is usual where there is no number yet. */
const withOpenAccount = ({ payee, ...view }: QuitView): QuitView => ({
  ...view,
  payee: payee.paymentNo ? payee : { ...payee, paymentType: undefined },
})
/**
 * The payee is named on the raw record first, because `quitOfContract` builds the view from what
 * it is given.
 */
export const viewContractToMove = viewed(api.viewContractForQuit, record => quitOfContract(withPayeeNamed(record)))

/**
 * Works in two rounds: the contract's own answer decides which of the other two questions are
 * needed, and those then run side by side. If either is rejected, so is the whole view, and none
 * is built from half of the facts.
 */
async function viewOwner({ id }: ById): Promise<Envelope<QuitView>> {
  const { data, ...reply } = await viewOwnerContract({ id })
  if (!data) return reply
  const { housePid, auditBizScene } = data.ownerContractViewDTO
  // A quit that still awaits its approval isn't counted here, hence the second test on the scene
  // below. In that case both questions may be asked, while a contract that has been quit skips the
  // one about the house.
  const isQuit = hasBeenQuit(data.ownerContractViewDTO)
  // Without these, a quit that stands would begin anew, and tenants who still live there be overlooked.
  const [quit, house] = await Promise.all([
    isQuit || auditBizScene === AuditScene.ownerQuit ? api.viewOwnerQuit({ id }, { silent: true }) : undefined,
    housePid && !isQuit ? api.checkOwnerHouse({ id, housePid }, { silent: true }) : undefined,
  ])
  // Only an explicit 0 lets the count through. With `isAllow` 1 and `renterCount` 3 the view gets
  // 0, as it does where the house wasn't asked about.
  const renterCount = house?.data?.isAllow === 0 ? house.data.renterCount : 0
  return { ...reply, data: quitOfOwner(data, quit?.data, renterCount) }
}

/**
 * The index is compared with `undefined` because 0 is the first line: a test for truthiness would
 * add a line instead of changing that one.
 */
export const editWith = <Line extends WithSubject>(editor: FeeEditor<Line>, lines: Line[], index?: number) =>
  index === undefined ? addFeeLines(editor, lines) : changeFeeLine(editor, lines, index)

/**
 * The editor works on a stay's lines, so they are converted on the way in and back on the way out.
 * An `undefined` result passes through `?.` unconverted.
 */
const editStayLines: QuitVariant['editLines'] = async (lines, index, { operate }) =>
  (await editWith(checkOutLineEditor({ operate }), lines.map(toStayLine), index))?.map(fromStayLine)

const methodAndDay = ['paymentMethod', 'practicalTime'] as const
/**
 * Without `as const` these would widen to `string[]`, and the lists that spread them would no
 * longer fit `Part`.
 */
const usualParts = ['type', 'dayOfType', 'payDay', 'files'] as const

/** A contract's handover is made anew for its quit. */
const contractHandover: HandoverWay = {
  // A first quit starts from the move-in record with `isRealTimeDate` 1. Once a quit has saved a
  // record, the move-out one is asked for with 0. `houseId` is sent for a single room only.
  toQuery: ({ id, houseId, isRoom }, quiteDate, isNew) => ({
    ...{ bizId: id, houseId: isRoom ? houseId : undefined, quiteDate },
    ...{ scene: isNew ? HandoverScene.moveIn : HandoverScene.moveOut, isRealTimeDate: isNew ? 1 : 0 },
  }),
  editor: 'quit',
  isOfDay: true,
  isCharged: true,
}

/**
 * Base of five entries in the table below. A key added here appears in all of them unless they
 * override it.
 */
const tenant: QuitVariant = {
  title: '退租并结账',
  holder: 'tenantContract',
  words: tenantWords,
  settings: 'contract.cancelByMaintainer',
  // The fallback applies only where the settings name no default; an empty text would be kept.
  usualMethods: ({ paymentMethod }) => [paymentMethod?.default ?? '支付宝'],
  reasons: 'quitReason',
  usualReason: '其他',
  view: viewed(api.viewContractForQuit, record => quitOfContract(record)),
  feeList: api.getQuitFeeList,
  settled: settledByContract,
  editLines: (lines, index, options) => editWith(quitLineEditor(options), lines, index),
  lineRights: quitLineRights,
  allowedWays,
  handover: contractHandover,
  payee: () => tenantPayee,
  hasPayeeRow: true,
  paymentRows: methodAndDay,
  droppedMethods: systemMethods,
  templates: { type: TemplateType.tenantQuit },
  tellsConfirmation: true,
  save: api.saveQuit,
  has: [
    ...usualParts,
    'handling',
    'branch',
    'cleaning',
    'notifiers',
    'confirmation',
    'invitation',
    'refundCheck',
    'occupantsCheck',
    'entrusting',
    'application',
  ],
}

const stayHandover: HandoverWay = {
  // Neither the day nor `isNew` is looked at: the move-in record is asked for even after a quit
  // has been saved, which fits a record that is never written back.
  toQuery: ({ id }) => ({ bizId: id, scene: HandoverScene.moveIn }),
  editor: 'checkIn',
  isCharged: true,
  isCopy: 'always',
}

/**
 * Base of `stayApplied` and `stayChange`. The form speaks of a quit throughout, so what goes to or
 * comes from the check-in's endpoints is translated here.
 */
const stay: QuitVariant = {
  title: '办理退房',
  holder: 'checkIn',
  words: stayWords,
  usualMethods: () => [payMethodTag.cash],
  reasons: 'checkOutReason',
  usualReason: '其他',
  view: viewed(({ id }: ById) => viewCheckIn({ id }), quitOfStay),
  async feeList({ id, quiteDate, propertyDelivery }) {
    // The endpoint wants milliseconds. `quiteDate` must be a day that parses, as the result is
    // used without a check.
    const reply = await api.getCheckOutFeeList({ id, quiteDate: parseDate(quiteDate)!.getTime(), propertyDelivery })
    const { data } = reply
    // `isOccur` comes after the spread, so it is 0 whatever the converted line holds.
    const detailList = data?.detailList.map(line => ({ ...fromStayLine(line), isOccur: 0 })) ?? []
    // An answer without data stays without it. Otherwise the owner's list is filled in empty
    // beside the converted one.
    return { ...reply, data: data && { ...data, detailList, ownerDetailList: [] } }
  },
  settled: settledAlone,
  editLines: editStayLines,
  lineRights: checkOutLineRights,
  handover: stayHandover,
  // Three cases: `offline` has no payee, `apply` keeps the strict layout, and anything else, an
  // undefined handling included, accepts any phone and number.
  payee: handling =>
    handling === Handling.offline
      ? undefined
      : { ...stayPayee, ...(handling !== Handling.apply && { takesAnyPhone: true, takesAnyNumber: true }) },
  droppedMethods: [...systemMethods, payMethodTag.related],
  templates: { type: TemplateType.checkOut, isCertified: 0 },
  save: request => api.saveCheckOut(toCheckOut(request)),
  has: ['type', 'handling', 'files', 'confirmation', 'invitation', 'application'],
  marks: ['mk_house_chec_in_tf', 'mk_room_quit_apply_bltf'],
}

/**
 * `satisfies` checks each entry against `QuitVariant` but keeps the exact keys, so a misspelt
 * variant name fails to compile.
 */
export const quitVariants = {
  tenant,
  settleLater: {
    ...tenant,
    title: '先退租，后续结账',
    usualReason: '工作地点变更',
    view: viewed(api.viewContractForQuit, record => withOpenAccount(quitOfContract(record))),
    ...{ feeList: undefined, settled: undefined, editLines: undefined, lineRights: undefined, handover: undefined },
    // No money goes out with it, so a wrong number on record holds nobody up.
    payee: () => ({ ...tenantPayee, takesAnyNumber: true }),
    templates: undefined,
    // The three renamed fields are unpacked only to keep them out of `request`. `isSettlement`
    // comes last, so nothing in the request can replace it.
    save: ({ templateId: _template, predictTime: _payDay, extraScene: _application, ...request }) =>
      api.saveQuitWithoutSettlement({ ...request, isSettlement: 0 }),
    has: [...usualParts, 'branch', 'notifiers', 'confirmation', 'billCheck', 'occupantsCheck'],
  },
  checkout: {
    ...tenant,
    title: '退租结账',
    view: viewed(api.viewContractForQuit, record =>
      quitOfContract({ ...record, breakDateAllowEqual: record.unEditable }),
    ),
    save: api.saveQuitCheckout,
    hasLeft: true,
    has: [
      ...usualParts,
      'handling',
      'branch',
      'cleaning',
      'confirmation',
      'refundCheck',
      'occupantsCheck',
      'entrusting',
    ],
  },
  /** Its net is dealt with on the last step, as in a sublet. Nobody is asked to confirm it, and nothing is paid out by it. */
  roomChange: {
    ...tenant,
    title: '办理换房',
    settled: undefined,
    handover: {
      ...contractHandover,
      // `isNew` is passed as true whatever the caller says, so a room change always asks for the
      // move-in record, also when its quit has saved one before.
      toQuery: (view, quiteDate) => contractHandover.toQuery(view, quiteDate, true),
      isCopy: 'saved',
    },
    isLaterStep: true,
    has: [...usualParts, 'cleaning', 'occupantsCheck'],
  },
  sublet: {
    ...tenant,
    title: '办理转租',
    startsAs: QuitType.sublet,
    has: ['payDay', 'files', 'branch', 'cleaning', 'notifiers', 'confirmation', 'occupantsCheck'],
  },
  room: {
    ...tenant,
    title: '房间退租',
    view: viewed(
      ({ id }: ById) => api.viewRoomForQuit({ id }),
      record => quitOfContract(record, true),
    ),
    // The owner's share is settled with the contract.
    async feeList(query) {
      const { data, ...reply } = await api.getRoomQuitFeeList(query)
      return { ...reply, data: data && { ...data, ownerDetailList: [] } }
    },
    // No worked-out lines are passed, so `changesIn` has to compare with the lines present when
    // the form opens. Without a stored quit the side has no lines and its `net` is undefined.
    settled: async ({ stored }) => ({ own: settledSide(stored?.billDetails) }),
    handover: { ...contractHandover, isOfDay: false, isOfRoom: true },
    // A room's quit that is corrected counts as submitted anew.
    save: ({ actualQuitBill: _actual, originalQuitBill: _original, ...request }) =>
      quitContractRoom({
        ...request,
        resubmit: request.resubmit ?? request.isEdit,
        templateId: request.templateId ?? '',
      }),
    has: [...usualParts, 'branch', 'confirmation', 'billCheck', 'refundCheck', 'occupantsCheck', 'application'],
  },
  owner: {
    title: '业主退租',
    holder: 'ownerContract',
    words: ownerWords,
    settings: 'contract.ownerQuit',
    usualMethods: () => [payMethodTag.cash],
    reasons: 'quitReason',
    view: viewOwner,
    feeList: api.getOwnerQuitFeeList,
    settled: settledAlone,
    // Of the options only the leaving day matters to this editor.
    editLines: (lines, index, { quiteDate }) => editWith(ownerQuitLineEditor(quiteDate), lines, index),
    allowedWays,
    handover: {
      // Always the move-out record, whether or not a quit has saved one. `isCharged` isn't set, so
      // missing items add nothing to the settlement.
      toQuery: ({ id }) => ({ bizId: id, scene: HandoverScene.moveOut }),
      editor: 'quit',
      typesAll: true,
      keepsBrands: true,
    },
    payee: () => ownerPayee,
    paymentRows: methodAndDay,
    droppedMethods: systemMethods,
    templates: { type: TemplateType.ownerQuit, isCertified: 0 },
    save: request => api.saveOwnerQuit(toOwnerQuit(request)),
    endsOnLastDay: true,
    has: ['type', 'dayOfType', 'payDay', 'handling', 'confirmation', 'invitation'],
  },
  stay,
  /** Carries out the occupant's application, which may name an earlier day. */
  stayApplied: {
    ...stay,
    // Cash is proposed if it is on offer, otherwise the first of the list. The shorter
    // `droppedMethods` below replaces the one in `stay`, which also names `related`.
    usualMethods: () => [payMethodTag.cash, 'first'],
    droppedMethods: systemMethods,
    handover: { ...stayHandover, typesAll: true },
  },
  stayChange: {
    ...stay,
    ...{ title: '办理换房', marks: undefined, payee: undefined, isLaterStep: true, has: ['type', 'files'] },
  },
} satisfies Record<string, QuitVariant>
