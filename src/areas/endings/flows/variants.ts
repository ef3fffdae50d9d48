import { AuditScene } from '@/areas/approvals/codes'
import { viewCheckIn } from '@/areas/checkIns/api'
import { addFeeLines, changeFeeLine, type FeeEditor } from '@/areas/fees/flows/editor'
import {
  checkOutLineEditor,
  ownerQuitLineEditor,
  quitLineEditor,
  type QuitLineOptions,
} from '@/areas/fees/flows/settlementLines'
import type { WithSubject } from '@/areas/fees/api'
import type { LineRights } from '@/areas/fees/rules/lineRights'
import type { HolderKind } from '@/areas/handover/screens'
import { viewOwnerContract } from '@/areas/ownerContracts/api/record'
import { hasBeenQuit } from '@/areas/ownerContracts/rules/menu'
import { quitContractRoom } from '@/areas/tenantContracts/api/operations'
import { parseDate } from '@/core/date'
import type { DecisionRule } from '@/core/decision'
import type { ById } from '@/core/endpoint'
import type { Mark } from '@/core/marks'
import { okReply, type Envelope } from '@/core/request'
import * as api from '../api'
import { fromStayLine, toCheckOut, toStayLine } from '../rules/checkOut'
import { checkOutLineRights, quitLineRights } from '../rules/decisions'
import { toOwnerQuit } from '../rules/ownerQuit'
import { quitOfContract, quitOfOwner, quitOfStay, withPayeeNamed, type QuitView } from '../rules/views'
import { ownerWords, stayWords, tenantWords, type QuitWords } from '../rules/words'

/** What tells the forms of an ending apart. */
export interface QuitVariant {
  title: string
  holder: HolderKind
  words: QuitWords
  view: (query: ById) => Promise<Envelope<QuitView>>
  /** Without it the back end works nothing out. */
  feeList?: (query: api.FeeListQuery) => Promise<Envelope<api.FeeList>>
  /** Changes the line at `index`, or adds some. Without it the form has no lines. */
  editLines?: (
    lines: api.QuitLine[],
    index: number | undefined,
    options: QuitLineOptions,
  ) => Promise<api.QuitLine[] | undefined>
  lineRights?: DecisionRule<LineRights>
  save: (request: api.QuitRequest) => Promise<Envelope<api.QuitReply | void>>
  has: readonly (
    | 'handling'
    | 'payee'
    | 'handover'
    | 'cleaning'
    | 'notifiers'
    | 'confirmation'
    | 'invitation'
    | 'billCheck'
    | 'entrusting'
    | 'template'
    | 'application'
  )[]
  /** The reason that it begins with, where that isn't "其他". */
  usualReason?: string
  /** It works on the quit that stands. */
  isStored?: boolean
  /** Only holders of one of these get the form. */
  marks?: readonly Mark[]
}

const viewed = <Sent, Query extends ById>(
  ask: (query: Query) => Promise<Envelope<Sent>>,
  toView: (sent: Sent) => QuitView,
) =>
  async function view(query: Query): Promise<Envelope<QuitView>> {
    const { data, ...reply } = await ask(query)
    return data ? { ...reply, data: toView(data) } : reply
  }
/** The company's settings say which kind of account is usual where there is no number yet. */
const withOpenAccount = ({ payee, ...view }: QuitView): QuitView => ({
  ...view,
  payee: payee.paymentNo ? payee : { ...payee, paymentType: undefined },
})
export const viewContractToMove = viewed(api.viewContractForQuit, record => quitOfContract(withPayeeNamed(record)))

async function viewOwner({ id }: ById): Promise<Envelope<QuitView>> {
  const { data, ...reply } = await viewOwnerContract({ id })
  if (!data) return reply
  const { housePid, auditBizScene } = data.ownerContractViewDTO
  const isQuit = hasBeenQuit(data.ownerContractViewDTO)
  const [quit, house] = await Promise.all([
    isQuit || auditBizScene === AuditScene.ownerQuit ? okReply(api.viewOwnerQuit({ id })) : undefined,
    housePid && !isQuit ? okReply(api.checkOwnerHouse({ id, housePid })) : undefined,
  ])
  const renterCount = house?.data?.isAllow === 0 ? house.data.renterCount : 0
  return { ...reply, data: quitOfOwner(data, quit?.data, renterCount) }
}

export const editWith = <Line extends WithSubject>(editor: FeeEditor<Line>, lines: Line[], index?: number) =>
  index === undefined ? addFeeLines(editor, lines) : changeFeeLine(editor, lines, index)

const editStayLines: QuitVariant['editLines'] = async (lines, index, { operate }) =>
  (await editWith(checkOutLineEditor({ operate, nocheck: true }), lines.map(toStayLine), index))?.map(fromStayLine)

const tenant: QuitVariant = {
  title: '退租并结账',
  holder: 'tenantContract',
  words: tenantWords,
  view: viewed(api.viewContractForQuit, record => quitOfContract(record)),
  feeList: api.getQuitFeeList,
  editLines: (lines, index, options) => editWith(quitLineEditor(options), lines, index),
  lineRights: quitLineRights,
  save: api.saveQuit,
  has: [
    'handling',
    'payee',
    'handover',
    'cleaning',
    'notifiers',
    'confirmation',
    'template',
    'invitation',
    'entrusting',
    'application',
  ],
}

const stay: QuitVariant = {
  title: '办理退房',
  holder: 'checkIn',
  words: stayWords,
  view: viewed(viewCheckIn, quitOfStay),
  async feeList({ id, quiteDate, propertyDelivery }) {
    const reply = await api.getCheckOutFeeList({ id, quiteDate: parseDate(quiteDate)!.getTime(), propertyDelivery })
    const { data } = reply
    const detailList = data?.detailList.map(line => ({ ...fromStayLine(line), isOccur: 0 })) ?? []
    return { ...reply, data: data && { ...data, detailList, ownerDetailList: [] } }
  },
  editLines: editStayLines,
  lineRights: checkOutLineRights,
  save: request => api.saveCheckOut(toCheckOut(request)),
  has: ['handling', 'payee', 'handover', 'confirmation', 'template', 'invitation', 'application'],
}

export const quitVariants = {
  tenant,
  settleLater: {
    title: '先退租，后续结账',
    holder: 'tenantContract',
    // No money goes out with it, so a wrong number on record holds nobody up.
    words: { ...tenantWords, payee: { ...tenantWords.payee, takesAnyNumber: true } },
    usualReason: '工作地点变更',
    view: viewed(api.viewContractForQuit, record => withOpenAccount(quitOfContract(record))),
    save: ({ templateId: _template, predictTime: _payDay, extraScene: _application, ...request }) =>
      api.saveQuitWithoutSettlement({ ...request, isSettlement: 0 }),
    has: ['payee', 'notifiers', 'confirmation', 'billCheck'],
  },
  checkout: {
    ...tenant,
    title: '退租结账',
    view: viewed(api.viewContractForQuit, record =>
      quitOfContract({ ...record, breakDateAllowEqual: record.unEditable }),
    ),
    save: api.saveQuitCheckout,
    has: ['handling', 'payee', 'handover', 'cleaning', 'confirmation', 'template', 'entrusting'],
    isStored: true,
  },
  /** In a room change or a sublet; its net is dealt with on the last step. */
  move: { ...tenant, has: ['payee', 'handover', 'cleaning'] },
  room: {
    ...tenant,
    title: '房间退租',
    view: viewed(api.viewRoomForQuit, record => quitOfContract(record, true)),
    // The owner's share is settled with the contract.
    async feeList(query) {
      const { data, ...reply } = await api.getRoomQuitFeeList(query)
      return { ...reply, data: data && { ...data, ownerDetailList: [] } }
    },
    // A room's quit that is corrected counts as submitted anew.
    save: ({ actualQuitBill: _actual, originalQuitBill: _original, ...request }) =>
      quitContractRoom({
        ...request,
        resubmit: request.resubmit ?? request.isEdit,
        templateId: request.templateId ?? '',
      }),
    has: ['payee', 'handover', 'confirmation', 'template', 'billCheck', 'application'],
  },
  owner: {
    title: '业主退租',
    holder: 'ownerContract',
    words: ownerWords,
    view: viewOwner,
    feeList: api.getOwnerQuitFeeList,
    editLines: (lines, index, { quiteDate }) => editWith(ownerQuitLineEditor(quiteDate), lines, index),
    save: request => api.saveOwnerQuit(toOwnerQuit(request)),
    has: ['handling', 'payee', 'handover', 'confirmation', 'template', 'invitation'],
  },
  stay: { ...stay, marks: ['mk_house_chec_in_tf', 'mk_room_quit_apply_bltf'] },
  stayChange: { ...stay, title: '办理换房', has: ['handover'] },
} satisfies Record<string, QuitVariant>
