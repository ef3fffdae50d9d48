import { enquiryApi, type Enquiry as EnquiryView } from '@/areas/clues/api'
import { clueKindOf, EnquiryStatus, Pool, PriceUnit, SCATTERED, type EnquiryKind } from '@/areas/clues/codes'
import { viewingMarks } from '@/areas/clues/marks'
import { enquiryOperations, type EnquiryOperation } from '@/areas/clues/rules/operations'
import type { Mark } from '@/core/marks'
import { getOptionLabel } from '@/core/options'
import { withRight } from '../../checks'
import { answer, fail, ownRecord, type Context } from '../../context'
import { entryId } from '../../core/dictionaries'
import { newestFirst, page } from '../../queries'
import type { Store } from '../../store'
import { picturesOf } from '../houses/cells'
import { addClue, refuseTwin } from './actions'
import { handOver, idsOf } from './assignment'
import { enquiryMatches } from './criteria'
import type { Enquiry } from './model'

const toView = (store: Store, enquiry: Enquiry): EnquiryView => ({
  ...enquiry,
  orientationName: getOptionLabel('orientationData', enquiry.orientation),
  roomPicList: picturesOf(store, enquiry.pictures ?? []),
})

function find(context: Context, kind: EnquiryKind, id: string, operation?: EnquiryOperation): Enquiry {
  const enquiry = ownRecord(context, context.store.enquiries.get(id), '记录不存在')
  if (enquiry.kind !== kind) fail('记录不存在', 404)
  if (operation && !enquiryOperations(kind, enquiry, context.me.marks).some(({ type }) => type === operation))
    fail('状态已变更或暂无权限，请刷新后重试')
  return enquiry
}

function turnIntoClue({ store, me }: Context, enquiry: Enquiry, clueType: Pool): void {
  const { tenantId, name, phone, gender, seeTime, fullAddress, cityId, cityName, pictures } = enquiry
  const { room, livingRoom, kitchen, toilet, area, price } = enquiry
  const kind = clueKindOf[enquiry.kind]
  refuseTwin(store, { tenantId, kind, phone })
  const place = { cityId, cityName, address: fullAddress }
  const terms = { room, livingRoom, kitchen, toilet, area, price, unit: PriceUnit.yuan }
  const house = { id: store.newId(), ...place, ...terms, pictures }
  const about =
    enquiry.kind === 'online'
      ? { seeTime, locationInfo: fullAddress }
      : { clueHouseType: SCATTERED, houseList: [house] }
  const sourceChannelId = entryId('customerSource', '网络获取')
  addClue(store, kind, me.employee, {
    clueType,
    name,
    phone,
    gender,
    sourceChannelId,
    ...about,
  })
  enquiry.status = EnquiryStatus.handled
}

function handlersOf(kind: EnquiryKind) {
  const api = enquiryApi[kind]
  return [
    answer(api.list, (query, { store, me }) => {
      const found = store.enquiries
        .by('tenant', me.enterprise.tenantId)
        .filter(enquiry => enquiry.kind === kind && enquiryMatches(query, enquiry))
      return page(
        newestFirst(found).map(enquiry => toView(store, enquiry)),
        query,
      )
    }),
    answer(api.view, ({ id }, context) => toView(context.store, find(context, kind, id))),
    answer(api.toPublic, ({ id }, context) => turnIntoClue(context, find(context, kind, id, 'toPublic'), Pool.public)),
    answer(api.toPrivate, ({ id }, context) =>
      turnIntoClue(context, find(context, kind, id, 'toPrivate'), Pool.private),
    ),
    answer(api.cancel, ({ id, reason }, context) => {
      Object.assign(find(context, kind, id, 'cancel'), { status: EnquiryStatus.cancelled, cancelReason: reason })
    }),
    answer(api.assign, (asked, context) => {
      for (const id of idsOf(asked)) handOver(context, find(context, kind, id, 'assign'), asked)
    }),
  ]
}

const clueMarks: Mark[] = ['mk_source_tenant_ck', 'mk_source_tenant_gk_ck']

export const enquiryHandlers = [
  ...withRight([...clueMarks, ...viewingMarks], handlersOf('online')),
  ...withRight(clueMarks, handlersOf('delegate')),
]
