import { clueApi, listClueShares, listPartners, type Clue as ClueView, type ClueForm } from '@/areas/clues/api'
import { ClueStatus, followStatuses, nameIn, Pool, poolNames, REMINDER, type ClueKind } from '@/areas/clues/codes'
import {
  clueMark,
  clueOperations,
  hasRight,
  mayAssignSeveral,
  type ClueOperation,
} from '@/areas/clues/rules/operations'
import { removeFollowUp } from '@/areas/followUps/api'
import { removalMark } from '@/areas/followUps/rules/removal'
import { parseDate } from '@/core/date'
import { maskPhone } from '@/core/phone'
import { requireRight } from '../../checks'
import { answer, fail, ownRecord, type Context } from '../../context'
import { dictionaryEntries } from '../../core/dictionaries'
import { cityNameOf } from '../../core/regions'
import { isSet, newestFirst, page } from '../../queries'
import type { Store } from '../../store'
import { mayManage } from '../accounts/departments'
import { followUpsOf, removeOwnFollowUp, writeFollowUp } from '../followUps/actions'
import { picturesOf } from '../houses/cells'
import { toPictures } from '../houses/pictures'
import { addClue, closeClue, familyOf, heldBy, logOn, remindOf, refuseTwin } from './actions'
import { checkLimit, handOver, idsOf } from './assignment'
import { clueMatches } from './criteria'
import type { Clue } from './model'

const partners = ['南山公寓', '栖岸青年社区', '云朵小筑'].map((name, index) => ({ id: `partner-${index + 1}`, name }))

function toView(store: Store, clue: Clue): ClueView {
  const { demandHouseTypeIds, shares: _shares, phone, socialAccount, ...plain } = clue
  const isPublic = clue.clueType === Pool.public
  return {
    ...plain,
    phone: isPublic ? maskPhone(phone) : phone,
    originPhone: phone,
    socialAccount: isPublic && socialAccount ? `${socialAccount[0]}****` : socialAccount,
    originSocialAccount: socialAccount,
    sourceChannelName: dictionaryEntries('customerSource').find(({ id }) => id === clue.sourceChannelId)?.name,
    cityName: cityNameOf(clue.cityId),
    followStatus: undefined,
    followStatusName: nameIn(followStatuses, clue.followStatus),
    demandHouseTypeList: dictionaryEntries('demandHouseType').filter(({ id }) => demandHouseTypeIds.includes(id)),
    houseList: clue.houseList?.map(({ pictures = [], isFree = 0, ...house }) => ({
      ...house,
      isFree,
      picList: picturesOf(store, pictures),
    })),
  }
}

const entered = [
  'gender',
  'socialAccount',
  'sourceChannelId',
  'urgencyLevel',
  'leasePeriod',
  'comment',
  'maritalStatus',
  'nation',
  'companyName',
  'followStatus',
  'cityId',
  'locationInfo',
  'minMoney',
  'maxMoney',
  'demandLabelList',
] as const

/** What a form may set; the pool and the state change by their own requests. */
function readForm({ store, me }: Context, kind: ClueKind, form: ClueForm) {
  const name = form.name?.trim() || fail('请输入姓名')
  refuseTwin(store, { id: form.id, tenantId: me.enterprise.tenantId, kind, phone: form.phone })
  const houseList = form.houseList?.map(({ picList, picIdList: _ids, ...house }) => ({
    ...house,
    id: store.newId(),
    pictures: toPictures(store, picList),
  }))
  return {
    ...Object.fromEntries(entered.map(key => [key, isSet(form[key]) ? form[key] : undefined])),
    name,
    phone: form.phone,
    seeTime: parseDate(form.seeTime)?.getTime(),
    predictCheckinTime: parseDate(form.predictCheckinTime)?.getTime(),
    demandHouseTypeIds: form.demandHouseTypeList ?? [],
    houseList: kind === 'owner' ? houseList : undefined,
  }
}

const maySee = ({ me }: Context, { kind, clueType, assigneeId }: Clue) =>
  clueType === Pool.public
    ? hasRight(kind, clueType, 'view', me.marks)
    : mayManage(me, 'mk_source_tenant_ck', assigneeId)

/** With an operation, the lead must offer it to the person now. */
function findClue(context: Context, kind: ClueKind, id: string | undefined, operation?: ClueOperation): Clue {
  const clue = ownRecord(context, context.store.clues.get(id), '线索不存在')
  if (clue.kind !== kind) fail('线索不存在', 404)
  if (!maySee(context, clue)) fail('暂无权限，请联系管理员')
  if (operation && !clueOperations(kind, clue, context.me.marks).some(({ type }) => type === operation))
    fail('线索状态已变更或暂无权限，请刷新后重试')
  return clue
}

function handlersOf(kind: ClueKind) {
  const [api, family] = [clueApi[kind], familyOf[kind]]
  const log = ({ store, me }: Context, clue: Clue, content: string) =>
    void logOn(store, clue, me.employee.empId, content)
  const poolIn = (asked: unknown) => (Number(asked) === Pool.public ? Pool.public : Pool.private)
  return [
    answer(api.list, (query, context) => {
      const { store, me } = context
      const pool = poolIn(query.clueType)
      requireRight(context, clueMark(kind, pool, 'view')!)
      const found = store.clues
        .by('tenant', me.enterprise.tenantId)
        .filter(
          clue =>
            clue.kind === kind && clue.clueType === pool && maySee(context, clue) && clueMatches(store, query, clue),
        )
      return page(
        newestFirst(found).map(clue => toView(store, clue)),
        query,
      )
    }),
    answer(api.view, ({ id }, context) => toView(context.store, findClue(context, kind, id))),
    answer(api.notes, ({ id }, context) => followUpsOf(context.store, family, findClue(context, kind, id).id)),
    answer(api.add, (form, context) => {
      const clueType = poolIn(form.clueType)
      requireRight(context, clueMark(kind, clueType, 'add')!)
      const fields = readForm(context, kind, { ...form, id: undefined })
      return addClue(context.store, kind, context.me.employee, {
        ...fields,
        clueType,
        clueHouseType: form.clueHouseType,
      }).id
    }),
    answer(
      api.edit,
      (form, context) => void Object.assign(findClue(context, kind, form.id, 'edit'), readForm(context, kind, form)),
    ),
    answer(api.reactivate, (form, context) => {
      const clue = findClue(context, kind, form.id, 'reactivate')
      Object.assign(clue, readForm(context, kind, form), { status: ClueStatus.open, closingReason: undefined })
      log(context, clue, '重新激活')
    }),
    answer(api.close, ({ id, status, closingReason = '', signedBeginTime, signedEndTime }, context) => {
      const isVoiding = status === ClueStatus.void
      if (isVoiding && !closingReason.trim()) fail('请输入作废原因')
      const clue = findClue(context, kind, id, isVoiding ? 'void' : 'close')
      closeClue(context.store, clue, context.me.employee.empId, status, closingReason.trim(), {
        signedBeginTime,
        signedEndTime,
      })
    }),
    answer(api.remove, ({ id }, context) => context.store.clues.remove(findClue(context, kind, id, 'delete'))),
    answer(api.take, ({ id }, context) => {
      const clue = findClue(context, kind, id, 'take')
      Object.assign(clue, heldBy(context.store, context.me.employee), { clueType: Pool.private })
      log(context, clue, `转入${poolNames[kind][Pool.private]}`)
    }),
    answer(api.release, ({ id }, context) => {
      const clue = findClue(context, kind, id, 'release')
      Object.assign(clue, { clueType: Pool.public, assigneeId: undefined })
      log(context, clue, `转入${poolNames[kind][Pool.public]}`)
    }),
    answer(api.checkLimit, (asked, context) => checkLimit(context, kind, asked)),
    answer(api.assign, (asked, context) => {
      if (!asked.id && !mayAssignSeveral(context.me.marks)) fail('暂无权限，请联系管理员')
      for (const id of idsOf(asked)) {
        const clue = findClue(context, kind, id, asked.id ? 'assign' : undefined)
        if (clue.status !== ClueStatus.open) fail('线索状态已变更，请刷新后重试')
        clue.clueType = Pool.private
        log(context, clue, `指派给${handOver(context, clue, asked)}`)
      }
    }),
    answer(api.share, ({ id, partnerIdList }, context) => {
      const { store, me } = context
      const clue = findClue(context, kind, id, 'share')
      const names = partners.filter(partner => partnerIdList?.includes(partner.id)).map(({ name }) => name)
      for (const name of names)
        clue.shares.unshift({ id: store.newId(), name, createrName: me.employee.name, createTime: store.now() })
      log(context, clue, `共享给${names.join('、')}`)
    }),
    answer(api.followUp, (note, context) => {
      const { store, me } = context
      const { content = '', followType, reserveSeeTime, houseId, housePid, fullAddress } = note
      const isReminder = followType === REMINDER
      const clue = findClue(context, kind, note[`${kind}ClueId`], isReminder ? 'remind' : undefined)
      if (reserveSeeTime && reserveSeeTime <= store.now()) fail('提醒时间需大于当前时间，请重新选择！')
      const extras = { followType, reserveSeeTime, houseId, housePid, fullAddress }
      const { id } = writeFollowUp(context, { family, bizId: clue.id, content, fileIds: note.picIdList, extras })
      if (reserveSeeTime) remindOf(store, clue, { id, empId: me.employee.empId, time: reserveSeeTime, content })
    }),
    answer(removeFollowUp[family], ({ id }, context) =>
      removeOwnFollowUp(context, family, id, bizId => removalMark(family, findClue(context, kind, bizId))),
    ),
  ]
}

export const clueHandlers = [
  ...handlersOf('renter'),
  ...handlersOf('owner'),
  answer(listClueShares, ({ id }, context) => findClue(context, 'renter', id).shares),
  answer(listPartners, ({ name = '' }) => partners.filter(partner => partner.name.includes(name))),
]
